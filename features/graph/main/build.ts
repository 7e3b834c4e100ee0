// Builds the graph of the vault from its notes: one node a note, one edge a pair of linked notes.

import { readdir } from 'node:fs/promises';
import { inSlices } from '#base/main/slices.ts';
import type { ThreadModule } from '#base/main/thread.ts';
import { isIngestCheckpointPath } from '#vault/common/paths/index-infra.ts';
import { getCatalogue } from '#vault/main/catalogue/catalogue.ts';
import { type CataloguedNote, handOver } from '#vault/main/catalogue/catalogued-note.ts';
import { vaultThreads } from '#vault/main/threads.ts';
import { PACKED_NOTES, unpackGraph } from '../common/packed.ts';
import type { ConnectedGraph } from '../common/types.ts';

const LINKING: ThreadModule<typeof import('./link.ts')> = new URL('./link.ts', import.meta.url);

/** A larger vault is shown in part. */
const MOST_NOTES = 50_000;
/** Notes between two reports of progress. */
const CHUNK = 32;

/** How many notes have been read, of how many. */
export type Progress = (done: number, total: number) => void;

/** For the pages: see `unpackGraph`. */
export async function buildPackedGraph(
  root: string,
  onProgress: Progress = () => {},
): Promise<string> {
  const notes = await lookAtNotes(root, inBatches(onProgress));
  const handed = await handOver(notes);
  const threads = vaultThreads();
  // In whole chunks: the text, and with it the graph's mark, is the same for any number of threads.
  const share = Math.ceil(notes.length / threads.length / PACKED_NOTES) * PACKED_NOTES;
  const parts = threads.map(({ ask }, i) =>
    ask(LINKING, 'linkNotes', [handed, i * share, (i + 1) * share]),
  );
  return (await Promise.all(parts)).filter((part) => part !== '').join('\n');
}

export async function buildLiveGraph(root: string, onProgress?: Progress): Promise<ConnectedGraph> {
  return inSlices(unpackGraph(await buildPackedGraph(root, onProgress)));
}

/** Tells each batch once. */
function inBatches(onProgress: Progress): Progress {
  let told = 0;
  return (done, total) => {
    while (told < done && (done === total || told + CHUNK <= done)) {
      told = Math.min(told + CHUNK, total);
      onProgress(told, total);
    }
  };
}

async function lookAtNotes(root: string, onProgress: Progress): Promise<readonly CataloguedNote[]> {
  const patience = performance.now() + 1000; // a quick look is over before anybody wonders
  const found = await getCatalogue(root).refresh((done, total) => {
    if (performance.now() > patience) onProgress(done, total);
  });
  if (found.unlistable.includes('')) await readdir(root); // it says why
  const shown = found.notes.filter(({ path }) => !isIngestCheckpointPath(path));
  const notes = shown.slice(0, MOST_NOTES);
  onProgress(notes.length, notes.length);
  if (notes.length < shown.length) {
    console.warn(`[orvane] graph: only the first ${MOST_NOTES} notes are shown`);
  }
  return notes;
}
