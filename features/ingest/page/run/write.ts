// Writes the notes that a run has planned, one after the other, and keeps in its checkpoint what stands:
// so that whatever ends it, the rest can be written later.

import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { withoutStamp } from '#vault/common/registry/provenance-stamp.ts';
import {
  type CheckpointNote,
  checkpointText,
  type IngestCheckpoint,
  type IngestWriteOutcome,
  newCheckpoint,
  outcomeOf,
  type Receipt,
} from '../../common/checkpoint.ts';
import { buildIngestIndex } from '../../common/index-note.ts';
import { isSafeNotePath } from '../../common/other-sources.ts';
import { nameLinks, rewritePlannedLinks } from '../../common/planned-links.ts';
import type { IngestWriteGate } from './gate.ts';
import { ProposalsUnavailableError, publishOtherSources } from './proposals.ts';

/** Told anew by each call. */
const TRANSIENT_NOTICES = [
  ...['checkpoint-failed', 'index-failed', 'links-conflict', 'stopped'],
  ...['proposals-failed', 'proposals-review', 'existing-unavailable'],
];
const MOST_INDEXES = 100;

/** Made since this page was loaded: only these may still add proposals. */
const own = new WeakSet<IngestCheckpoint>();

export function startCheckpoint(run: Parameters<typeof newCheckpoint>[0]): IngestCheckpoint {
  const checkpoint = newCheckpoint(run);
  own.add(checkpoint);
  return checkpoint;
}

/** Never rejects: what could not be written is in the outcome. The checkpoint itself stays as it is. */
export async function writeFromCheckpoint(
  checkpoint: IngestCheckpoint,
  gate: IngestWriteGate,
): Promise<IngestWriteOutcome> {
  const state = structuredClone(checkpoint);
  const { notes } = state;
  let isTrusted = own.has(checkpoint);
  state.notices = state.notices.filter((notice) => !TRANSIENT_NOTICES.includes(notice));
  const tell = (notice: string) => {
    if (!state.notices.includes(notice)) state.notices.push(notice);
  };

  let cause: string | undefined;
  let stored: string | null = null;
  let isSaving = true;
  /** Without its state no note is written: nobody would know of it. */
  async function save(): Promise<void> {
    if (!isSaving) return;
    const text = checkpointText(state);
    if (stored !== null && withoutStamp(stored) === withoutStamp(text)) return;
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
  }
  const goesOn = () => isSaving && !gate.stopped();

  const hadMissing = notes.some(isMissing);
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
  await joinLinks(created);
  if (goesOn()) await writeIndex();
  await save();
  if (isTrusted) own.add(state);
  const outcome = outcomeOf(state);
  return cause === undefined || gate.stopped() ? outcome : { ...outcome, cause };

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
    const waiting = notes.filter((note) => note.existing && !note.proposalPublished);
    if (waiting.length === 0 || !goesOn()) return;
    try {
      const proposals = waiting.map(({ proposal }) => proposal!);
      const ids = await publishOtherSources(gate, proposals, isTrusted);
      for (const note of waiting) {
        note.proposalPublished = ids.has(note.proposal!.id);
        if (!note.proposalPublished) tell('proposals-review');
      }
    } catch (error) {
      isTrusted &&= error instanceof ProposalsUnavailableError && error.retryable;
      tell(isTrusted ? 'proposals-failed' : 'proposals-review');
    }
    await save();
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
      await save();
    }
    return created;
  }

  /** A run that was cut off may have written the note, and not that it did. */
  async function createOrAdopt(path: string, text: string): Promise<Receipt> {
    try {
      return await gate.create(path, text);
    } catch (error) {
      const stored = await gate.read(path).catch(() => null);
      if (stored === null || withoutStamp(stored) !== withoutStamp(text)) throw error;
      return { path, content: stored };
    }
  }

  /** Now that all of them stand, they may lead to each other: also when a run was cut off right here. */
  async function joinLinks(created: ReadonlySet<CheckpointNote>): Promise<void> {
    for (const note of notes) {
      const { receipt, planned, issue } = note;
      if (!receipt || !goesOn()) continue;
      if (!created.has(note) && (hadMissing || issue)) {
        if (hadMissing && planned.links.length > 0) tell('links-review');
        continue;
      }
      const text = nameLinks(rewritePlannedLinks(planned.content, notes));
      if (text === withoutStamp(receipt.content)) continue;
      try {
        note.receipt = await gate.update(receipt.path, text, receipt.content);
      } catch {
        const stored = await gate.read(receipt.path).catch(() => null);
        if (stored !== null && withoutStamp(stored) === text) {
          note.receipt = { ...receipt, content: stored };
          continue;
        }
        note.issue = 'links-conflict';
        tell('links-conflict');
      }
    }
  }

  /** Never over an index that is there: the user may have worked in it. */
  async function writeIndex(): Promise<void> {
    const text = buildIngestIndex(state);
    const { indexReceipt } = state;
    if (indexReceipt && withoutStamp(indexReceipt.content) === text) return;
    try {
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

  function isMissing({ receipt, existing }: CheckpointNote): boolean {
    return !receipt && !existing;
  }
}
