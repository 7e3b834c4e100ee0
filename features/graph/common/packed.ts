// The graph in a quarter of the space, for its way to the page: links as numbers, and nothing that
// follows from the rest but the icons, for which a page would have to read every header.

import { noteBaseName } from '#vault/common/paths/entries.ts';
import { connectNotes, createPairs, type LinkedNote } from './connect.ts';
import { type NodeIconSpec, resolveNodeIcon } from './note-icon.ts';
import type { ConnectedGraph, GraphNode } from './types.ts';

/** Place in the chunk, and the icon of the note there. */
export type PlacedIcon = [place: number, icon: NodeIconSpec];

/** Notes that are written and read at a time. */
export const PACKED_NOTES = 100;

/**
 * Lines for each chunk: ids, links, titles, tags, times, icons, headers. The links of a note are their
 * number and the places of the notes to which they lead; a title is 0 when it is the file name.
 */
export const LINES = 7;
const LINKS = 1;
/** The first of them give the graph its shape. */
const LINES_OF_SHAPE = 4;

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
    const ids = some.map(({ id }) => id);
    const links = some.flatMap(({ outgoing_links: links }) => [
      links.length,
      ...links.map((target) => placeOf.get(target)!),
    ]);
    const titles = some.map(({ id, title }) => (title === noteBaseName(id) ? 0 : title));
    const tags = some.map(({ tags }) => tags);
    const times = some.map(({ mtime }) => mtime);
    const icons = some.flatMap((note, place): PlacedIcon[] => {
      const icon = resolveNodeIcon(note);
      return icon ? [[place, icon]] : [];
    });
    const headers = some.map(({ frontmatter }) => frontmatter);
    const columns = [ids, links, titles, tags, times, icons, headers];
    lines.push(...columns.map((column) => JSON.stringify(column)));
    yield;
  }
  return lines.join('\n');
}

/** All of it, for whoever writes it down. Pauses often. Throws on a text that is not made of `packNotes`. */
export function* unpackGraph(text: string): Generator<void, ConnectedGraph> {
  const ids: string[] = [];
  const targets: number[][] = [];
  const titles: (string | 0)[] = [];
  const tags: string[][] = [];
  const times: number[] = [];
  const headers: GraphNode['frontmatter'][] = [];
  const columns: unknown[][] = [ids, targets, titles, tags, times, [], headers];
  for (const [i, line] of (text === '' ? [] : text.split('\n')).entries()) {
    const column = JSON.parse(line);
    columns[i % LINES]!.push(...(i % LINES === LINKS ? splitLinks(column) : column));
    yield;
  }
  const notes = ids.map((id, i) => ({
    id,
    title: titleOf(id, titles[i]!),
    tags: tags[i]!,
    frontmatter: headers[i]!,
    outgoing_links: targets[i]!.map((place) => ids[place]!),
    mtime: times[i]!,
  }));
  return yield* connectNotes(notes, targets);
}

/** The places to which each note links. */
function splitLinks(links: readonly number[]): number[][] {
  const targets: number[][] = [];
  for (let at = 0; at < links.length; at += 1 + links[at]!) {
    targets.push(links.slice(at + 1, at + 1 + links[at]!));
  }
  return targets;
}

export function titleOf(id: string, title: string | 0): string {
  return title === 0 ? noteBaseName(id) : title;
}

/** How many notes and edges `unpackGraph` would find, at a fraction of its cost. */
export function* countGraph(text: string): Generator<void, { nodes: number; edges: number }> {
  const links: number[][] = [];
  for (const [i, line] of linesByUse(text).shape.entries()) {
    if (i % LINES_OF_SHAPE === LINKS) links.push(...splitLinks(JSON.parse(line)));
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
    shape: lines.filter((_line, i) => i % LINES < LINES_OF_SHAPE),
    rest: lines.filter((_line, i) => i % LINES >= LINES_OF_SHAPE),
  };
}
