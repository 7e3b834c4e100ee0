// A note as the catalogue has it. Its facts lie in memory that both threads see, so that ten
// thousand notes can be handed to the worker at once.

import { createPacer } from '#base/main/slices.ts';
import type { NoteFacts } from './note-facts.ts';
import { joinPaths, splitPaths } from './paths-list.ts';

export interface CataloguedNote {
  /** Relative to the vault. */
  readonly path: string;
  /** Milliseconds since the epoch, with their fraction. */
  readonly mtime: number;
  readonly size: number;
  /** A link to a note elsewhere in the vault. */
  readonly isLink: boolean;
  /** See `factsOf`: ten thousand parsed headers would be a burden. */
  readonly facts: FactsPlace;
}

/** Where the facts of a note stand, as JSON, among those of others. */
export interface FactsPlace {
  readonly bytes: SharedArrayBuffer;
  readonly from: number;
  readonly to: number;
}

export const NO_FACTS: FactsPlace = { bytes: new SharedArrayBuffer(0), from: 0, to: 0 };

/** Title, header and links of a note, parsed at each call. */
export function factsOf({ facts }: Pick<CataloguedNote, 'facts'>): NoteFacts {
  return JSON.parse(bytesIn(facts).toString());
}

export function bytesIn({ bytes, from, to }: FactsPlace): Buffer {
  return Buffer.from(bytes, from, to - from);
}

/** Notes on their way to the worker, column by column. */
export interface HandedNotes {
  paths: string;
  mtimes: Float64Array;
  memories: SharedArrayBuffer[];
  /** For each note: which of the memories, from where, to where. */
  places: Uint32Array;
}

export async function handOver(notes: readonly CataloguedNote[]): Promise<HandedNotes> {
  const pacer = createPacer();
  const memories = new Map<SharedArrayBuffer, number>();
  const mtimes = new Float64Array(notes.length);
  const places = new Uint32Array(3 * notes.length);
  for (const [index, { mtime, facts }] of notes.entries()) {
    const memory = memories.get(facts.bytes) ?? memories.size;
    memories.set(facts.bytes, memory);
    mtimes[index] = mtime;
    places[3 * index] = memory;
    places[3 * index + 1] = facts.from;
    places[3 * index + 2] = facts.to;
    if (pacer.isDue()) await pacer.rest();
  }
  const paths = joinPaths(notes.map(({ path }) => path));
  await pacer.rest(); // sending them takes a moment too
  return { paths, mtimes, memories: [...memories.keys()], places };
}

/** What calculations over the whole vault need of each note. */
export type HandedNote = Pick<CataloguedNote, 'path' | 'mtime' | 'facts'>;

export function takeOver({ paths, mtimes, memories, places }: HandedNotes): HandedNote[] {
  return splitPaths(paths).map((path, index) => {
    const [memory, from, to] = places.subarray(3 * index) as unknown as [number, number, number];
    return { path, mtime: mtimes[index]!, facts: { bytes: memories[memory]!, from, to } };
  });
}
