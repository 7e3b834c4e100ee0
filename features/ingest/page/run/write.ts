// Writes the notes that a run has planned, one after the other, and keeps in its checkpoint what stands:
// so that whatever ends it, the rest can be written later.

import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { withoutStamp } from '#vault/common/registry/provenance-stamp.ts';
import {
  type CheckpointNote,
  checkpointText,
  extendCheckpoint,
  type IngestCheckpoint,
  type IngestWriteOutcome,
  newCheckpoint,
  outcomeOf,
  type Receipt,
  type SourceReading,
  unwrittenNotes,
} from '../../common/checkpoint.ts';
import { buildIngestIndex } from '../../common/index-note.ts';
import { addToNotion } from '../../common/notion.ts';
import { isSafeNotePath } from '../../common/other-sources.ts';
import { nameLinks, rewritePlannedLinks } from '../../common/planned-links.ts';
import { rewrittenNote } from '../../common/rewritten-note.ts';
import { hasSameWords } from '../../common/words-of-note.ts';
import type { IngestWriteGate } from './gate.ts';
import { SAVE_SHARE } from './now-and-then.ts';
import { ProposalsUnavailableError, publishOtherSources } from './proposals.ts';
import { isSameNote } from './vault-notes.ts';

/** Told anew by each call. */
const TRANSIENT_NOTICES = [
  ...['checkpoint-failed', 'index-failed', 'links-conflict', 'stopped'],
  ...['proposals-failed', 'proposals-review', 'existing-unavailable', 'additions-failed'],
];
const MOST_INDEXES = 100;

/** Made since this page was loaded: only for these concepts proposals may still be added. */
const own = new WeakMap<IngestCheckpoint, ReadonlySet<string>>();

export function startCheckpoint(run: Parameters<typeof newCheckpoint>[0]): IngestCheckpoint {
  const checkpoint = newCheckpoint(run);
  own.set(checkpoint, new Set(checkpoint.notes.map(({ conceptId }) => conceptId)));
  return checkpoint;
}

export function continueCheckpoint(
  checkpoint: IngestCheckpoint,
  reading: SourceReading,
): IngestCheckpoint {
  const extended = extendCheckpoint(checkpoint, reading);
  const fresh = extended.notes.slice(checkpoint.notes.length).map(({ conceptId }) => conceptId);
  const rewritten = reading.rewritten?.keys() ?? [];
  own.set(extended, new Set([...(own.get(checkpoint) ?? []), ...fresh, ...rewritten]));
  return extended;
}

/** Keeps what was done before or after the notes are written. Rejects for a state that is gone. */
export async function keepCheckpoint(
  checkpoint: IngestCheckpoint,
  gate: IngestWriteGate,
): Promise<void> {
  const stored = await gate.read(checkpoint.checkpointPath);
  const text = checkpointText(checkpoint);
  if (stored !== null) await gate.update(checkpoint.checkpointPath, text, stored);
  else if (checkpoint.notes.length === 0) await gate.create(checkpoint.checkpointPath, text);
  else throw new Error('INGEST_CHECKPOINT_INVALID');
}

export interface WriteOptions {
  /** Writes also the notes that the user has deleted since. */
  again?: boolean;
}

/** Never rejects: what could not be written is in the outcome. The checkpoint itself stays as it is. */
export async function writeFromCheckpoint(
  checkpoint: IngestCheckpoint,
  gate: IngestWriteGate,
  { again = false }: WriteOptions = {},
): Promise<IngestWriteOutcome> {
  const state = structuredClone(checkpoint);
  const { notes } = state;
  let trusted = own.get(checkpoint);
  state.notices = state.notices.filter((notice) => !TRANSIENT_NOTICES.includes(notice));
  const tell = (notice: string) => {
    if (!state.notices.includes(notice)) state.notices.push(notice);
  };

  let cause: string | undefined;
  let stored: string | null = null;
  let isSaving = true;
  let savedAt = 0;
  let saveTime = 0;
  /** Without its state no note is written: nobody would know of it. */
  async function save(): Promise<void> {
    if (!isSaving) return;
    const text = checkpointText(state);
    if (stored !== null && withoutStamp(stored) === withoutStamp(text)) return;
    const start = performance.now();
    try {
      if (stored === null) await gate.create(state.checkpointPath, text);
      else await gate.update(state.checkpointPath, text, stored);
      stored = text;
    } catch (error) {
      console.warn('[ingest] checkpoint not saved:', error);
      cause ??= ipcErrorMessage(error);
      tell('checkpoint-failed');
      isSaving = false;
    }
    savedAt = performance.now();
    saveTime = savedAt - start;
  }
  /** The state of a long book has megabytes: what is written in between is recognised by its text. */
  async function saveNowAndThen(): Promise<void> {
    if (performance.now() - savedAt >= SAVE_SHARE * saveTime) await save();
  }
  const goesOn = () => isSaving && !gate.stopped();

  await findWritten();
  if (gate.stopped()) tell('stopped');
  else {
    try {
      stored = await gate.read(state.checkpointPath);
      await save();
    } catch {
      tell('checkpoint-failed');
      isSaving = false;
    }
  }

  await findExisting();
  await publish();
  const created = await writeNotes();
  await addIdeas();
  await joinLinks();
  if (goesOn()) await writeIndex(created.size > 0);
  await save();
  if (trusted) own.set(state, trusted);
  const outcome = outcomeOf(state);
  return cause === undefined || gate.stopped() ? outcome : { ...outcome, cause };

  /** A receipt counts as long as its note is somewhere. */
  async function findWritten(): Promise<void> {
    const written = notes.filter((note) => note.receipt);
    const places = await gate.locate(written.map(({ receipt }) => receipt!)).catch(() => null);
    for (const [at, note] of written.entries()) {
      const place = places ? places[at]! : note.receipt!.path;
      delete note.now;
      if (place === note.receipt!.path) continue;
      note.now = place;
      if (place !== null || !again) continue;
      for (const key of ['now', 'receipt', 'issue', 'addition'] as const) delete note[key];
      note.state = 'pending';
    }
    await findChanged();
  }

  /** Somebody may have made something of the bare ideas in a note: then it stays as it is. */
  async function findChanged(): Promise<void> {
    for (const note of unwrittenNotes(state)) {
      const { conceptId, receipt, now = receipt?.path } = note;
      const text = receipt && now && (await gate.readExisting(now).catch(() => null));
      if (typeof text !== 'string' || asLeft(note, text) !== undefined) continue;
      state.unwritten = state.unwritten!.filter((id) => id !== conceptId);
    }
  }

  async function findExisting(): Promise<void> {
    for (const { existing } of notes) {
      if (!existing || gate.stopped()) continue;
      const text = isSafeNotePath(existing.path)
        ? await gate.readExisting(existing.path).catch(() => null)
        : null;
      existing.available = text !== null;
      if (text === null) tell('existing-unavailable');
    }
  }

  async function publish(): Promise<void> {
    const unwritten = unwrittenNotes(state); // a proposal would hold bare ideas
    const waiting = notes.filter(
      (note) => note.existing && !note.proposalPublished && !unwritten.includes(note),
    );
    const isOwn = ({ conceptId }: CheckpointNote) => trusted?.has(conceptId) ?? false;
    for (const mayAppend of [false, true]) {
      const some = waiting.filter((note) => isOwn(note) === mayAppend);
      if (some.length === 0 || !goesOn()) continue;
      try {
        const { madeFrom = [] } = state;
        const proposals = some.map(({ proposal }) => ({ ...proposal!, madeFrom }));
        const ids = await publishOtherSources(gate, proposals, mayAppend);
        for (const note of some) {
          note.proposalPublished = ids.has(note.proposal!.id);
          if (!note.proposalPublished) tell('proposals-review');
        }
      } catch (error) {
        const isRetryable = error instanceof ProposalsUnavailableError && error.retryable;
        if (!isRetryable) trusted = undefined;
        tell(mayAppend && isRetryable ? 'proposals-failed' : 'proposals-review');
      }
      await save();
    }
  }

  async function writeNotes(): Promise<Set<CheckpointNote>> {
    const created = new Set<CheckpointNote>();
    const total = notes.filter(({ existing }) => !existing).length;
    const tellProgress = () => gate.progress(outcomeOf(state).notesCreated, total);
    // Links to notes that may never stand would lead nowhere.
    const unwritten = notes.map(({ receipt: _receipt, ...note }) => note);
    if (goesOn() && notes.some(isMissing)) tellProgress();
    for (const note of notes.filter(isMissing)) {
      if (!isSaving) break;
      if (gate.stopped()) {
        tell('stopped');
        break;
      }
      const { path, content } = note.planned;
      try {
        note.receipt = await createOrAdopt(
          path,
          nameLinks(rewritePlannedLinks(content, unwritten)),
        );
        note.state = 'created';
        delete note.issue;
        created.add(note);
      } catch (error) {
        console.warn(`[ingest] note not written: ${path}`, error);
        cause ??= ipcErrorMessage(error);
        note.state = 'failed';
        note.issue = 'write-failed';
      }
      tellProgress();
      await saveNowAndThen();
    }
    await save();
    return created;
  }

  /** A run that was cut off may have written the note, and not that it did: whatever became of it since. */
  async function createOrAdopt(path: string, text: string): Promise<Receipt> {
    try {
      return await gate.create(path, text);
    } catch (error) {
      const stored = await gate.read(path).catch(() => null);
      if (stored === null || !isSameNote(stored, text)) throw error;
      return { path, content: text };
    }
  }

  /** What was read after a note was written goes into the note, whatever the user made of it. */
  async function addIdeas(): Promise<void> {
    for (const note of notes) {
      const { addition, receipt, planned, now = receipt?.path } = note;
      if (addition === undefined || !receipt || !now || !goesOn()) continue;
      try {
        const text = await gate.readExisting(now);
        // A run that was cut off may have added it, and not that it did.
        if (text !== null && !text.includes(addition)) {
          await gate.update(now, addToNotion(text, addition), text);
        }
        note.receipt = { ...receipt, content: linkedText(planned.content, notes) };
        delete note.addition;
        await saveNowAndThen();
      } catch (error) {
        console.warn(`[ingest] nothing added to ${now}`, error);
        tell('additions-failed');
      }
    }
  }

  /** Now that all of them stand, they may lead to each other: also when a run was cut off before. */
  async function joinLinks(): Promise<void> {
    for (const note of notes) {
      const { receipt, planned, addition, now, isRenewed = false } = note;
      const isLeft = now === null || (now !== undefined && !isRenewed);
      if (!receipt || addition !== undefined || isLeft || !goesOn()) continue;
      if (!isRenewed && isLinked(note, receipt.content)) continue;
      const text = linkedText(planned.content, notes);
      try {
        const isWritten = await writeOver(note, now ?? receipt.path, text);
        if (!isWritten && !isRenewed) note.issue = 'links-conflict';
        if (!isWritten && !isRenewed) tell('links-conflict');
        note.receipt = { ...receipt, content: text }; // also for a note that is somebody's by now
        delete note.isRenewed;
        if (isRenewed) await saveNowAndThen();
      } catch (error) {
        console.warn(`[ingest] links not written: ${receipt.path}`, error);
        tell('links-conflict');
      }
    }
  }

  /** False for a note that somebody has changed, which stays as it is. */
  async function writeOver(note: CheckpointNote, path: string, text: string): Promise<boolean> {
    const there = await gate.readExisting(path);
    const before = there === null ? undefined : asLeft(note, there);
    if (there === null || before === undefined) return false;
    const next = rewrittenNote(text, { before, now: there, lang: state.plan.lang });
    if (withoutStamp(next) !== withoutStamp(there)) await gate.update(path, next, there);
    return true;
  }

  /** The text that a run left in the note, if nobody changed it since. One that was cut off kept no word of it. */
  function asLeft({ receipt, planned }: CheckpointNote, there: string): string | undefined {
    const left = [notes, asWritten()].map((all) => linkedText(planned.content, all));
    return [receipt!.content, ...left].find((text) => hasSameWords(text, there));
  }

  /** Over the index that is there only while it is as a run left it: the user may have worked in it. */
  async function writeIndex(hasNews: boolean): Promise<void> {
    const { indexReceipt } = state;
    const known = indexReceipt && (await gate.read(indexReceipt.path).catch(() => ''));
    if (known === null) delete state.indexReceipt;
    if (notes.every(({ receipt, existing, now }) => now === null || !(receipt ?? existing))) return;
    const text = buildIngestIndex(state);
    const listed = indexReceipt && withoutStamp(indexReceipt.content);
    const isCurrent = [text, buildIngestIndex({ ...state, notes: asWritten() })].includes(listed!);
    if (known && isCurrent && !hasNews) return;
    try {
      if (known && hasSameWords(indexReceipt.content, known)) {
        const { content: before, path } = indexReceipt;
        const next = rewrittenNote(text, { before, now: known, lang: state.plan.lang });
        if (withoutStamp(next) !== withoutStamp(known)) await gate.update(path, next, known);
        state.indexReceipt = { ...indexReceipt, content: text };
        return;
      }
      const base = state.indexPath.replace(/(?: \(\d+\))?\.md$/, '');
      for (let number = 1; number <= MOST_INDEXES; number++) {
        const path = `${base}${number === 1 ? '' : ` (${number})`}.md`;
        const there = await gate.read(path);
        // A run that was cut off may have written it, and not that it did.
        const isOurs = there !== null && withoutStamp(there) === text;
        if (there !== null && !isOurs) continue;
        state.indexReceipt = isOurs ? { path, content: there } : await gate.create(path, text);
        state.indexPath = state.indexReceipt.path;
        return;
      }
      throw new Error('INGEST_INDEX_COLLISION_LIMIT');
    } catch (error) {
      console.warn('[ingest] index not written:', error);
      tell('index-failed');
    }
  }

  function isLinked({ planned }: CheckpointNote, text: string): boolean {
    const forms = [notes, asWritten()].map((all) => linkedText(planned.content, all));
    return forms.includes(withoutStamp(text));
  }

  /** As if no note had been moved since: links in the vault follow by themselves. */
  function asWritten(): CheckpointNote[] {
    return notes.map(({ now: _now, ...note }) => note);
  }

  function isMissing({ receipt, existing }: CheckpointNote): boolean {
    return !receipt && !existing;
  }
}

function linkedText(content: string, notes: readonly CheckpointNote[]): string {
  return nameLinks(rewritePlannedLinks(content, notes));
}
