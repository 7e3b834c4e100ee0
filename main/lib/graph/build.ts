// Builds the graph of the vault from its notes: one node a note, one edge a pair of linked notes.

import { readdir } from 'node:fs/promises';
import { connectNotes, type LinkedNote } from '../../../common/graph/connect.ts';
import type { GraphData } from '../../../common/graph/types.ts';
import { startWikilinkIndex } from '../../../common/notes/wikilinks.ts';
import { createPacer, inSlices } from '../slices.ts';
import { getCatalogue } from '../vault/catalogue.ts';
import { type CataloguedNote, factsOf } from '../vault/catalogued-note.ts';
import { shownFacts } from './notes.ts';

/** A larger vault is shown in part. */
const MOST_NOTES = 50_000;
/** Notes between two reports of progress. */
const CHUNK = 32;

type Progress = (done: number, total: number) => void;

export async function buildLiveGraph(
  root: string,
  onProgress: Progress = () => {},
): Promise<GraphData> {
  const pacer = createPacer();
  const tell = inBatches(onProgress);
  const notes = await lookAtNotes(root, tell);
  const index = startWikilinkIndex();
  for (const { path } of notes) {
    index.add(path);
    if (pacer.isDue()) await pacer.rest();
  }

  const linked: LinkedNote[] = [];
  for (const note of notes) {
    const { path, mtime } = note;
    const facts = factsOf(note);
    const targets = new Set(facts.links.map((link) => index.resolve(link, path)));
    targets.delete(null);
    targets.delete(path);
    linked.push({
      id: path,
      ...shownFacts(facts),
      outgoing_links: [...targets] as string[],
      mtime: mtime / 1000,
    });
    tell(linked.length, notes.length);
    if (pacer.isDue()) await pacer.rest();
  }
  return inSlices(connectNotes(linked));
}

/** Tells each batch once, although notes are read first and linked afterwards. */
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
  const { notes, unlistable } = await getCatalogue(root).refresh((done, total) => {
    if (performance.now() > patience) onProgress(done, total);
  });
  if (unlistable.includes('')) await readdir(root); // it says why
  if (notes.length <= MOST_NOTES) return notes;
  console.warn(`[orvane] graph: only the first ${MOST_NOTES} notes are shown`);
  return notes.slice(0, MOST_NOTES);
}
