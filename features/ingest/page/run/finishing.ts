// What is made of the notes of a source once they stand: the map of its author, its entry in the library,
// cards and links. Each step is kept in the checkpoint, so that a run that was cut off is finished later.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import { onNewestText } from '#vault/page/change-note.ts';
import type { VaultStructure } from '#vault/page/structure.ts';
import type { FinishingStep, IngestWriteOutcome } from '../../common/checkpoint.ts';
import type { CreatedNote } from '../../common/progress.ts';
import { writeAuthorMap } from './author-map.ts';
import type { RunContext } from './context.ts';
import { type AutoAtomizeDeps, autoAtomizeAfterIngest, type FollowUpStep } from './follow-up.ts';
import { createIngestWriteGate } from './gate.ts';
import { logSource, writePlainSheet, writeSourceSheet } from './library-entry.ts';
import { keepCheckpoint } from './write.ts';

export interface FinishingInput {
  text: string;
  coverPng?: Uint8Array | undefined;
  auto?: AutoAtomizeDeps | undefined;
}

export interface Finished {
  mocPath: string | null;
  /** Something is still to be made of the notes. */
  isUnfinished: boolean;
  atomize?: { deckId: string; cards: number; tensions: number };
}

/** Never rejects: the notes are sound without any of it. */
export async function finishSource(
  outcome: IngestWriteOutcome,
  context: RunContext,
  { text, coverPng, auto }: FinishingInput,
  structure: VaultStructure,
): Promise<Finished> {
  const { checkpoint, failed, unwritten } = outcome;
  const { notes, finished } = checkpoint;
  const { author, places, reach, stopped, enter } = context;
  let mocPath: string | null = null;
  let isMapped = true;
  if (!finished) {
    await writeSheet(() => writePlainSheet(context)); // by an earlier version, which kept no steps
    return { mocPath, isUnfinished: false };
  }

  const followUps: readonly FollowUpStep[] = [
    ...(auto ? (['cards', 'links'] as const) : []),
    ...(auto?.scanTensions ? (['tensions'] as const) : []),
  ];
  const notesFor = (step: FinishingStep): CreatedNote[] =>
    notes
      .slice(finished[step])
      .flatMap(({ receipt, now = receipt?.path, planned }) =>
        now ? [{ path: now, title: planned.title }] : [],
      );
  const hasCards = finished.cards !== undefined;
  const isDue = (step: FinishingStep) => !stopped() && (finished[step] ?? 0) < notes.length;
  const keep = async (step: FinishingStep, isWhole = true) => {
    finished[step] = isWhole ? notes.length : (finished[step] ?? 0);
    const gate = createIngestWriteGate(context.vaultRoot, places.folder); // also after a stop: it is paid for
    await keepCheckpoint(checkpoint, gate).catch((error) =>
      console.warn(`[ingest] step "${step}" not kept:`, error),
    );
  };

  if (author && isDue('map')) {
    enter('moc');
    const map = await writeAuthorMap(outcome.notesCreated, context);
    mocPath = map.path;
    if (map.isKept) outcome.keptMap = places.authorMap;
    isMapped = map.isWhole;
    if (map.isWhole && unwritten === 0 && !stopped()) await keep('map');
  }
  if (isDue('log')) {
    enter('biblio');
    await logSource(context, notesFor('log').length, structure);
    await keep('log');
  }
  if ((finished.sheet ?? 0) > 0) await writeSheet(() => writePlainSheet(context));
  else if (isDue('sheet')) {
    const isWhole = await writeSheet(() => writeSourceSheet(context, { text, coverPng }));
    if (isWhole) await keep('sheet');
  }
  // Links change the notes: they wait for those that a model is to write, and for the map. But only once.
  const isHeld = (unwritten > 0 || !isMapped) && finished.links === undefined;
  if (isHeld && !stopped()) await keep('links', false);
  const atomize = auto && failed === 0 && !isHeld && !stopped() && (await followUp(auto));
  const steps: readonly FinishingStep[] = [
    ...(finished.sheet ? [] : (['sheet'] as const)),
    ...(author ? (['map'] as const) : []),
    ...followUps,
  ];
  const isUnfinished = steps.some((step) => notesFor(step).length > 0);
  return { mocPath, isUnfinished, ...(atomize && { atomize }) };

  async function writeSheet<Result>(write: () => Promise<Result>): Promise<Result | undefined> {
    try {
      return await write();
    } catch (error) {
      console.warn('[ingest] dépôt Bibliothèque ignoré (notes saines):', error);
      if (!stopped()) outcome.notices.push('source-index-failed');
      return undefined;
    }
  }

  async function followUp(auto: AutoAtomizeDeps): Promise<Finished['atomize']> {
    const deckId = `gen:${places.folder}`;
    if (!followUps.some(isDue)) return { deckId, cards: 0, tensions: 0 };
    if (reach.isLost()) return undefined;
    let phase = 'auto-atomize';
    enter(phase);
    const vault = getOrvane()?.vault;
    try {
      const { cards, tensions } = await autoAtomizeAfterIngest({
        notesCreated: outcome.notesCreated,
        author: author ?? places.folderName,
        source: context.label,
        deckId,
        deckTitle: context.label,
        harness: context.harness,
        auto,
        lang: context.lang,
        notesFor: (step) => (isDue(step) ? notesFor(step) : []),
        onStep: keep,
        addsCards: hasCards,
        stop: reach.stop,
        readNote: async (path) => vault?.readSafe?.(path),
        // The receipt keeps what was planned: the next run compares with it.
        changeNote: (path, change) =>
          onNewestText(async () => {
            await context.guard();
            const text = await context.gate.readExisting(path);
            const changed = text === null ? null : change(text);
            if (text !== null && changed !== null && changed !== text) {
              await context.gate.update(path, changed, text);
            }
          }),
        async queryIndex(query, limit) {
          const hits = (await vault?.queryContext?.(query, limit)) ?? [];
          return hits.map(({ path, content }) => ({ path, snippet: content }));
        },
        onProgress(next, message, current, total) {
          if (next !== phase) enter((phase = next));
          context.tell(next, { message, current, total, notesCreated: outcome.notesCreated });
        },
      });
      return { deckId, cards, tensions };
    } catch (error) {
      console.warn('[ingest] auto-atomize step failed (notes safe):', error);
      return undefined;
    }
  }
}
