// The graph in a quarter of the space, for its way to the page: links as numbers, and nothing that
// follows from the rest.

import { noteBaseName } from '#vault/common/paths/entries.ts';
import { connectNotes, createPairs, type LinkedNote } from './connect.ts';
import type { GraphData, GraphNode } from './types.ts';

/** Title (0 when it is the file name), tags, places of the notes it links to. */
type Row = [id: string, title: string | 0, tags: string[], links: number[]];

/** Notes that are written and read at a time. */
export const PACKED_NOTES = 100;

/** Lines for each chunk: rows, times, headers. */
const LINES = 3;

/**
 * Lines of JSON for some notes of a graph; those of all notes, in their order, are the graph. `placeOf`
 * knows every note. Pauses often, so that it can be done in slices.
 */
export function* packNotes(
  notes: readonly LinkedNote[],
  placeOf: ReadonlyMap<string, number>,
): Generator<void, string> {
  const lines: string[] = [];
  for (let i = 0; i < notes.length; i += PACKED_NOTES) {
    const some = notes.slice(i, i + PACKED_NOTES);
    const rows = some.map(({ id, title, tags, outgoing_links }): Row => {
      const links = outgoing_links.map((target) => placeOf.get(target)!);
      return [id, title === noteBaseName(id) ? 0 : title, tags, links];
    });
    const times = some.map(({ mtime }) => mtime);
    const headers = some.map(({ frontmatter }) => frontmatter);
    lines.push(...[rows, times, headers].map((column) => JSON.stringify(column)));
    yield;
  }
  return lines.join('\n');
}

/** Pauses often. Throws on a text that is not made of `packNotes`. */
export function* unpackGraph(text: string): Generator<void, GraphData> {
  const rows: Row[] = [];
  const times: number[] = [];
  const headers: GraphNode['frontmatter'][] = [];
  const columns = [rows, times, headers];
  for (const [i, line] of (text === '' ? [] : text.split('\n')).entries()) {
    columns[i % LINES]!.push(...JSON.parse(line));
    yield;
  }
  const notes = rows.map(([id, title, tags, links], i) => ({
    id,
    title: title === 0 ? noteBaseName(id) : title,
    tags,
    frontmatter: headers[i]!,
    outgoing_links: links.map((place) => rows[place]![0]),
    mtime: times[i]!,
  }));
  return yield* connectNotes(
    notes,
    rows.map(([, , , links]) => links),
  );
}

/** How many notes and edges `unpackGraph` would find, at a fraction of its cost. */
export function* countGraph(text: string): Generator<void, { nodes: number; edges: number }> {
  const links: number[][] = [];
  for (const line of linesByUse(text).shape) {
    for (const [, , , places] of line === '' ? [] : (JSON.parse(line) as Row[])) links.push(places);
    yield;
  }
  const isNewPair = createPairs(links.length);
  let edges = 0;
  for (const [from, places] of links.entries()) {
    for (const to of places) if (isNewPair(from, to)) edges++;
    if (from % PACKED_NOTES === 0) yield;
  }
  return { nodes: links.length, edges };
}

/** The lines that give a graph its shape, and all others. */
export function linesByUse(text: string): { shape: string[]; rest: string[] } {
  const lines = text.split('\n');
  return {
    shape: lines.filter((_line, i) => i % LINES === 0),
    rest: lines.filter((_line, i) => i % LINES !== 0),
  };
}
