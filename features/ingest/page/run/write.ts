// Writes the notes that a run has planned, one after the other, and keeps in its checkpoint what stands:
// so that whatever ends it, the rest can be written later.

import { withoutStamp } from '#vault/common/registry/provenance-stamp.ts';
import {
  type CheckpointNote,
  checkpointText,
  extendCheckpoint,
  type IngestCheckpoint,
  type IngestWriteOutcome,
  newCheckpoint,
  type Receipt,
  type SourceReading,
  takeOverNotes,
  unwrittenNotes,
} from '../../common/checkpoint.ts';
import { buildIngestIndex } from '../../common/index-note.ts';
import { addToNotion } from '../../common/notion.ts';
import { isSafeNotePath } from '../../common/other-sources.ts';
import { asWritten, linkedText } from '../../common/planned-links.ts';
import { rewrittenNote } from '../../common/rewritten-note.ts';
import { hasSameWords } from '../../common/words-of-note.ts';
import {
  leftToSomebody,
  withAddition,
  withExisting,
  withFailed,
  withIndex,
  withJoined,
  withoutIndex,
  withPlaces,
  withProposal,
  withWritten,
} from '../../common/written-state.ts';
import type { IngestWriteGate } from './gate.ts';
import { createKeptState, type KeptState } from './kept-state.ts';
import { ProposalsUnavailableError, publishOtherSources } from './proposals.ts';
import { isSameNote } from './vault-notes.ts';

const MOST_INDEXES = 100;

/** Made since this page was loaded: only for these concepts proposals may still be added. */
const own = new WeakMap<IngestCheckpoint, ReadonlySet<string>>();

/** `former`: of the same text before it was corrected. */
export function startCheckpoint(
  run: Parameters<typeof newCheckpoint>[0],
  former?: IngestCheckpoint,
): IngestCheckpoint {
  const fresh = newCheckpoint(run);
  const checkpoint = former ? takeOverNotes(fresh, former) : fresh;
  own.set(checkpoint, new Set(checkpoint.notes.map(({ conceptId }) => conceptId)));
  return checkpoint;
}

export function continueCheckpoint(
  checkpoint: IngestCheckpoint,
  reading: SourceReading,
  former?: IngestCheckpoint,
): IngestCheckpoint {
  const more = extendCheckpoint(checkpoint, reading);
  const extended = former ? takeOverNotes(more, former) : more;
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
  const kept = createKeptState(checkpoint, gate);
  await findWritten(kept, gate, again);
  await findChanged(kept, gate);
  if (gate.stopped()) kept.tell('stopped');
  else await kept.open();
  await findExisting(kept, gate);
  const trusted = await publish(kept, gate, own.get(checkpoint));
  const hasNews = await writeNotes(kept, gate);
  await addIdeas(kept, gate);
  await joinLinks(kept, gate);
  if (kept.goesOn()) await writeIndex(kept, gate, hasNews);
  await kept.save();
  if (trusted) own.set(kept.get(), trusted);
  return kept.outcome();
}

/** Only with the notes that stand, and that nobody changed since. */
export async function withoutChanged(
  checkpoint: IngestCheckpoint,
  gate: IngestWriteGate,
): Promise<IngestCheckpoint> {
  const kept = createKeptState(checkpoint, gate);
  await findWritten(kept, gate, false);
  const { notes } = kept.get();
  const isOurs = await Promise.all(
    notes.map(async (note) => {
      const { receipt, now = receipt?.path } = note;
      const text = now ? await gate.readExisting(now).catch(() => null) : null;
      return text !== null && textLeftIn(text, note, notes) !== undefined;
    }),
  );
  return { ...kept.get(), notes: notes.filter((_, at) => isOurs[at]) };
}

async function findWritten(kept: KeptState, gate: IngestWriteGate, again: boolean): Promise<void> {
  const receipts = kept.get().notes.flatMap(({ receipt }) => receipt ?? []);
  const places = await gate.locate(receipts).catch(() => receipts.map(({ path }) => path));
  kept.change(withPlaces, new Map(receipts.map((receipt, at) => [receipt, places[at]!])), again);
}

/** Somebody may have made something of the bare ideas in a note: then it stays as it is. */
async function findChanged(kept: KeptState, gate: IngestWriteGate): Promise<void> {
  for (const note of unwrittenNotes(kept.get())) {
    const { conceptId, receipt, now = receipt?.path } = note;
    const text = now ? await gate.readExisting(now).catch(() => null) : null;
    const isChanged = text !== null && textLeftIn(text, note, kept.get().notes) === undefined;
    if (isChanged) kept.change(leftToSomebody, conceptId);
  }
}

async function findExisting(kept: KeptState, gate: IngestWriteGate): Promise<void> {
  for (const { conceptId, existing } of kept.get().notes) {
    if (!existing || gate.stopped()) continue;
    const text = isSafeNotePath(existing.path)
      ? await gate.readExisting(existing.path).catch(() => null)
      : null;
    kept.change(withExisting, conceptId, text !== null);
  }
}

/** Answers for which concepts proposals may still be added. */
async function publish(
  kept: KeptState,
  gate: IngestWriteGate,
  trusted: ReadonlySet<string> | undefined,
): Promise<ReadonlySet<string> | undefined> {
  const { notes, madeFrom = [] } = kept.get();
  const unwritten = unwrittenNotes(kept.get()); // a proposal would hold bare ideas
  const waiting = notes.filter(
    (note) => note.existing && !note.proposalPublished && !unwritten.includes(note),
  );
  const isOwn = ({ conceptId }: CheckpointNote) => trusted?.has(conceptId) ?? false;
  const [known, fresh] = [waiting.filter((note) => !isOwn(note)), waiting.filter(isOwn)];
  let isTrusted = true;
  for (const [some, mayAppend] of [
    [known, false],
    [fresh, true],
  ] as const) {
    if (some.length === 0 || !kept.goesOn()) continue;
    try {
      const proposals = some.map(({ proposal }) => ({ ...proposal!, madeFrom }));
      const ids = await publishOtherSources(gate, proposals, mayAppend);
      for (const { conceptId, proposal } of some) {
        kept.change(withProposal, conceptId, ids.has(proposal!.id));
      }
    } catch (error) {
      const isRetryable = error instanceof ProposalsUnavailableError && error.retryable;
      if (!isRetryable) isTrusted = false;
      kept.tell(mayAppend && isRetryable ? 'proposals-failed' : 'proposals-review');
    }
    await kept.save();
  }
  return isTrusted ? trusted : undefined;
}

/** True when any of them is new. */
async function writeNotes(kept: KeptState, gate: IngestWriteGate): Promise<boolean> {
  const { notes } = kept.get();
  const total = notes.filter(({ existing }) => !existing).length;
  const tellProgress = () => gate.progress(kept.outcome().notesCreated, total);
  // Links to notes that may never stand would lead nowhere.
  const unwritten = notes.map(({ receipt: _receipt, ...note }) => note);
  const missing = notes.filter(({ receipt, existing }) => !receipt && !existing);
  let hasNews = false;
  if (kept.goesOn() && missing.length > 0) tellProgress();
  for (const { conceptId, planned } of missing) {
    if (!kept.isKept()) break;
    if (gate.stopped()) {
      kept.tell('stopped');
      break;
    }
    try {
      const text = linkedText(planned.content, unwritten);
      kept.change(withWritten, conceptId, await createOrAdopt(gate, planned.path, text));
      hasNews = true;
    } catch (error) {
      console.warn(`[ingest] note not written: ${planned.path}`, error);
      kept.blame(error);
      kept.change(withFailed, conceptId);
    }
    tellProgress();
    await kept.saveNowAndThen();
  }
  await kept.save();
  return hasNews;
}

/** A run that was cut off may have written the note, and not that it did: whatever became of it since. */
async function createOrAdopt(gate: IngestWriteGate, path: string, text: string): Promise<Receipt> {
  try {
    return await gate.create(path, text);
  } catch (error) {
    const stored = await gate.read(path).catch(() => null);
    if (stored === null || !isSameNote(stored, text)) throw error;
    return { path, content: text };
  }
}

/** What was read after a note was written goes into the note, whatever the user made of it. */
async function addIdeas(kept: KeptState, gate: IngestWriteGate): Promise<void> {
  for (const { conceptId, addition, receipt, now = receipt?.path } of kept.get().notes) {
    if (addition === undefined || !now || !kept.goesOn()) continue;
    try {
      const text = await gate.readExisting(now);
      // A run that was cut off may have added it, and not that it did.
      if (text !== null && !text.includes(addition)) {
        await gate.update(now, addToNotion(text, addition), text);
      }
      kept.change(withAddition, conceptId);
      await kept.saveNowAndThen();
    } catch (error) {
      console.warn(`[ingest] nothing added to ${now}`, error);
      kept.tell('additions-failed');
    }
  }
}

/** Now that all of them stand, they may lead to each other: also when a run was cut off before. */
async function joinLinks(kept: KeptState, gate: IngestWriteGate): Promise<void> {
  for (const note of kept.get().notes) {
    const { conceptId, receipt, planned, addition, now, isRenewed = false } = note;
    const isLeft = now === null || (now !== undefined && !isRenewed);
    if (!receipt || addition !== undefined || isLeft || !kept.goesOn()) continue;
    const { notes, plan } = kept.get();
    const isLinked = linkedForms(planned.content, notes).includes(withoutStamp(receipt.content));
    if (isLinked && !isRenewed) continue;
    const path = now ?? receipt.path;
    try {
      const there = await gate.readExisting(path);
      const before = there === null ? undefined : textLeftIn(there, note, notes);
      if (there !== null && before !== undefined) {
        const text = linkedText(planned.content, notes);
        await writeOver(gate, path, text, { before, now: there, lang: plan.lang });
      }
      kept.change(withJoined, conceptId, before !== undefined);
      if (isRenewed) await kept.saveNowAndThen();
    } catch (error) {
      console.warn(`[ingest] links not written: ${path}`, error);
      kept.tell('links-conflict');
    }
  }
}

/** Over the index that is there only while it is as a run left it: the user may have worked in it. */
async function writeIndex(kept: KeptState, gate: IngestWriteGate, hasNews: boolean): Promise<void> {
  const state = kept.get();
  const { indexReceipt, notes, plan } = state;
  const there = indexReceipt && (await gate.read(indexReceipt.path).catch(() => ''));
  if (there === null) kept.change(withoutIndex);
  if (notes.every(({ receipt, existing, now }) => now === null || !(receipt ?? existing))) return;
  const text = buildIngestIndex(state);
  const listed = indexReceipt && withoutStamp(indexReceipt.content);
  const isCurrent =
    listed === text || listed === buildIngestIndex({ ...state, notes: asWritten(notes) });
  if (there && isCurrent && !hasNews) return;
  try {
    if (there && hasSameWords(indexReceipt.content, there)) {
      const { content: before, path } = indexReceipt;
      await writeOver(gate, path, text, { before, now: there, lang: plan.lang });
      kept.change(withIndex, { ...indexReceipt, content: text });
    } else kept.change(withIndex, await createIndex(gate, state.indexPath, text));
  } catch (error) {
    console.warn('[ingest] index not written:', error);
    kept.tell('index-failed');
  }
}

/** Under the first name that is free. */
async function createIndex(
  gate: IngestWriteGate,
  indexPath: string,
  text: string,
): Promise<Receipt> {
  const base = indexPath.replace(/(?: \(\d+\))?\.md$/, '');
  for (let number = 1; number <= MOST_INDEXES; number++) {
    const path = `${base}${number === 1 ? '' : ` (${number})`}.md`;
    const there = await gate.read(path);
    if (there === null) return gate.create(path, text);
    // A run that was cut off may have written it, and not that it did.
    if (withoutStamp(there) === text) return { path, content: there };
  }
  throw new Error('INGEST_INDEX_COLLISION_LIMIT');
}

async function writeOver(
  gate: IngestWriteGate,
  path: string,
  text: string,
  found: Parameters<typeof rewrittenNote>[1],
): Promise<void> {
  const next = rewrittenNote(text, found);
  if (withoutStamp(next) !== withoutStamp(found.now)) await gate.update(path, next, found.now);
}

/** What a run left in a note, if nobody changed it since. One that was cut off did not say what it wrote. */
function textLeftIn(
  there: string,
  { receipt, planned }: CheckpointNote,
  notes: readonly CheckpointNote[],
): string | undefined {
  if (hasSameWords(receipt!.content, there)) return receipt!.content;
  return linkedForms(planned.content, notes).find((text) => hasSameWords(text, there));
}

/** Its links lead where the notes are, or still where they were written. */
function linkedForms(content: string, notes: readonly CheckpointNote[]): string[] {
  return [notes, asWritten(notes)].map((all) => linkedText(content, all));
}
