// The graph in a quarter of the space, for its way to the page: links as numbers, and nothing that
// follows from the rest but the icons, for which a page would have to read every header.

import { noteBaseName } from '#vault/common/paths/entries.ts';
import { connectNotes, createPairs, type LinkedNote } from './connect.ts';
import { type NodeIconSpec, resolveNodeIcon } from './note-icon.ts';
import type { ConnectedGraph, GraphNode } from './types.ts';

/** Title (0 when it is the file name), tags, places of the notes it links to. */
export type Row = [id: string, title: string | 0, tags: string[], links: number[]];

/** Place in the chunk, and the icon of the note there. */
export type PlacedIcon = [place: number, icon: NodeIconSpec];

/** Notes that are written and read at a time. */
export const PACKED_NOTES = 100;

/** Lines for each chunk: rows, times, icons, headers. */
export const LINES = 4;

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
    const icons = some.flatMap((note, place): PlacedIcon[] => {
      const icon = resolveNodeIcon(note);
      return icon ? [[place, icon]] : [];
    });
    const headers = some.map(({ frontmatter }) => frontmatter);
    lines.push(...[rows, times, icons, headers].map((column) => JSON.stringify(column)));
    yield;
  }
  return lines.join('\n');
}

/** All of it, for whoever writes it down. Pauses often. Throws on a text that is not made of `packNotes`. */
export function* unpackGraph(text: string): Generator<void, ConnectedGraph> {
  const rows: Row[] = [];
  const times: number[] = [];
  const headers: GraphNode['frontmatter'][] = [];
  const columns = [rows, times, [], headers];
  for (const [i, line] of (text === '' ? [] : text.split('\n')).entries()) {
    columns[i % LINES]!.push(...JSON.parse(line));
    yield;
  }
  const notes = rows.map(([id, title, tags, links], i) => ({
    id,
    title: titleOf(id, title),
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

export function titleOf(id: string, title: string | 0): string {
  return title === 0 ? noteBaseName(id) : title;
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
