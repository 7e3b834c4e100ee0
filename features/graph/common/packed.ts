// The graph in a quarter of the space, for its way to the page: links as numbers, and nothing that
// follows from the rest.

import { noteBaseName } from '#vault/common/paths/entries.ts';
import { connectNotes, type LinkedNote } from './connect.ts';
import type { GraphData, GraphNode } from './types.ts';

/** Title (0 when it is the file name), tags, header, places of the notes it links to, time. */
type Row = [
  id: string,
  title: string | 0,
  tags: string[],
  header: object,
  links: number[],
  mtime: number,
];

/** Notes that are written and read at a time. */
const CHUNK = 100;

/**
 * Lines of JSON for some notes of a graph; those of all notes, in their order, are the graph. `placeOf`
 * knows every note. Pauses after each line, so that it can be done in slices.
 */
export function* packNotes(
  notes: readonly LinkedNote[],
  placeOf: ReadonlyMap<string, number>,
): Generator<void, string> {
  const lines: string[] = [];
  for (let i = 0; i < notes.length; i += CHUNK) {
    const rows = notes.slice(i, i + CHUNK).map((node): Row => {
      const { id, title, tags, frontmatter, outgoing_links, mtime } = node;
      const links = outgoing_links.map((target) => placeOf.get(target)!);
      return [id, title === noteBaseName(id) ? 0 : title, tags, frontmatter, links, mtime];
    });
    lines.push(JSON.stringify(rows));
    yield;
  }
  return lines.join('\n');
}

/** Pauses often. Throws on a text that is not made of `packNotes`. */
export function* unpackGraph(text: string): Generator<void, GraphData> {
  const rows: Row[] = [];
  for (const line of text === '' ? [] : text.split('\n')) {
    rows.push(...(JSON.parse(line) as Row[]));
    yield;
  }
  const notes = rows.map(([id, title, tags, header, links, mtime]) => ({
    id,
    title: title === 0 ? noteBaseName(id) : title,
    tags,
    frontmatter: header as GraphNode['frontmatter'],
    outgoing_links: links.map((place) => rows[place]![0]),
    mtime,
  }));
  return yield* connectNotes(
    notes,
    rows.map(([, , , , links]) => links),
  );
}
