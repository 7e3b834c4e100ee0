// What is made of the notes of a source once they stand: the map of its author, its entry in the library,
// cards and links. Each step is kept in the checkpoint, so that a run that was cut off is finished later.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { VaultStructure } from '#vault/page/structure.ts';
import type { FinishingStep, IngestWriteOutcome } from '../../common/checkpoint.ts';
import type { CreatedNote } from '../../common/progress.ts';
import { writeAuthorMap } from './author-map.ts';
import type { RunContext } from './context.ts';
import { type AutoAtomizeDeps, autoAtomizeAfterIngest } from './follow-up.ts';
import { logSource, writePlainSheet, writeSourceSheet } from './library-entry.ts';
import { keepCheckpoint } from './write.ts';

export interface FinishingInput {
  text: string;
  coverPng?: Uint8Array | undefined;
  auto?: AutoAtomizeDeps | undefined;
}

export interface Finished {
  mocPath: string | null;
  atomize?: { deckId: string; cards: number; tensions: number };
}

/** Never rejects: the notes are sound without any of it. */
export async function finishSource(
  outcome: IngestWriteOutcome,
  context: RunContext,
  { text, coverPng, auto }: FinishingInput,
  structure: VaultStructure,
): Promise<Finished> {
  const { checkpoint, failed } = outcome;
  const { notes, finished } = checkpoint;
  const { author, places, reach, stopped, enter } = context;
  let mocPath: string | null = null;
  if (!finished) {
    await writeSheet(() => writePlainSheet(context)); // by an earlier version, which kept no steps
    return { mocPath };
  }

  const notesFor = (step: FinishingStep): CreatedNote[] =>
    notes
      .slice(finished[step])
      .flatMap(({ receipt, now = receipt?.path, planned }) =>
        now ? [{ path: now, title: planned.title }] : [],
      );
  const hasCards = (finished.cards ?? 0) > 0;
  const isDue = (step: FinishingStep) => !stopped() && (finished[step] ?? 0) < notes.length;
  const keep = async (step: FinishingStep) => {
    finished[step] = notes.length;
    await keepCheckpoint(checkpoint, context.gate).catch((error) =>
      console.warn(`[ingest] step "${step}" not kept:`, error),
    );
  };

  if (author && isDue('map')) {
    enter('moc');
    mocPath = await writeAuthorMap(outcome.notesCreated, context);
    if (!stopped() && !reach.isLost()) await keep('map');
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
  if (!auto || failed > 0 || stopped()) return { mocPath };
  const atomize = await followUp(auto);
  return { mocPath, ...(atomize && { atomize }) };

  async function writeSheet<Result>(write: () => Promise<Result>): Promise<Result | undefined> {
    try {
      return await write();
    } catch (error) {
      console.warn('[ingest] dépôt Bibliothèque ignoré (notes saines):', error);
      outcome.notices.push('source-index-failed');
      return undefined;
    }
  }

  async function followUp(auto: AutoAtomizeDeps): Promise<Finished['atomize']> {
    const deckId = `gen:${places.folder}`;
    const steps = [
      'cards',
      'links',
      ...(auto.scanTensions ? (['tensions'] as const) : []),
    ] as const;
    if (!steps.some(isDue)) return { deckId, cards: 0, tensions: 0 };
    if (reach.isLost()) return undefined;
    let phase = 'auto-atomize';
    enter(phase);
    const vault = getOrvane()?.vault;
    const read = new Map<string, string>();
    try {
      const { cards, tensions } = await autoAtomizeAfterIngest({
        notesCreated: outcome.notesCreated,
        author: author ?? places.folderName,
        source: context.label,
        deckId,
        deckTitle: author ?? places.folderName,
        harness: context.harness,
        auto,
        lang: context.lang,
        notesFor: (step) => (isDue(step) ? notesFor(step) : []),
        onStep: keep,
        addsCards: hasCards,
        async readNote(path) {
          const text = await vault?.readSafe?.(path);
          if (text) read.set(path, text);
          return text;
        },
        // The receipt keeps what was planned: the next run compares with it.
        async writeNote(path, content) {
          await context.guard();
          const known = read.get(path);
          if (known === undefined) throw new Error('INGEST_UNKNOWN_RECEIPT');
          await context.gate.update(path, content, known);
        },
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
