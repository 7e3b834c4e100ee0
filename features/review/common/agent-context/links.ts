// Which notes hold a vault together: those that others link to, and those that join folders.

import type { NoteIndexEntry } from '#vault/common/note-index/entry.ts';
import { baseName } from '#vault/common/paths/entries.ts';

export interface LinkGraph {
  /** By path: how many notes link to it. */
  inbound: ReadonlyMap<string, number>;
  /** By path: the notes that it is linked with, in either direction, and their folders. */
  near: ReadonlyMap<string, Near>;
}

interface Near {
  count: number;
  folders: Set<string>;
}

type LinkedNote = Pick<NoteIndexEntry, 'path' | 'links'>;

export const NOTES_AT_ONCE = 200;

/** In steps, and with little to remember: a large vault has many links. */
export function* linkGraphSteps(
  notes: readonly LinkedNote[],
  folderOf: (path: string) => string,
): Generator<void, LinkGraph> {
  const resolve = remembering(yield* noteLinkResolver(notes));
  const folderAt = remembering(folderOf);
  const inbound = new Map<string, number>();
  const near = new Map<string, Near>();
  const outbound = new Map<string, ReadonlySet<string | undefined>>();
  const join = (path: string, other: string) => {
    const known = near.get(path) ?? { count: 0, folders: new Set() };
    near.set(path, known);
    known.count++;
    known.folders.add(folderAt(other));
  };
  for (const [i, { path, links }] of notes.entries()) {
    if (i % NOTES_AT_ONCE === 0) yield;
    const targets = new Set(links.map(resolve));
    outbound.set(path, targets);
    for (const target of targets) {
      if (target === undefined || target === path) continue;
      inbound.set(target, (inbound.get(target) ?? 0) + 1);
      if (outbound.get(target)?.has(path)) continue; // joined by the link back
      join(target, path);
      join(path, target);
    }
  }
  return { inbound, near };
}

function remembering<Answer>(answer: (text: string) => Answer): (text: string) => Answer {
  const known = new Map<string, Answer>();
  return (text) => {
    if (!known.has(text)) known.set(text, answer(text));
    return known.get(text)!;
  };
}

/** A name that several notes bear means none of them. */
function* noteLinkResolver(
  notes: readonly LinkedNote[],
): Generator<void, (target: string) => string | undefined> {
  const byPath = new Map<string, string>();
  const byStem = new Map<string, string | undefined>();
  for (const [i, { path }] of notes.entries()) {
    if (i % NOTES_AT_ONCE === 0) yield;
    const key = path.toLowerCase();
    const stem = bareName(baseName(key));
    byPath.set(key, path);
    if (!byPath.has(bareName(key))) byPath.set(bareName(key), path);
    byStem.set(stem, byStem.has(stem) ? undefined : path);
  }
  return (target) => {
    const key = target
      .replace(/[|#^].*$/s, '')
      .trim()
      .toLowerCase()
      .replace(/^\.\//, '');
    if (key === '') return undefined;
    return byPath.get(key) ?? byPath.get(bareName(key)) ?? byStem.get(bareName(key));
  };
}

function bareName(path: string): string {
  return path.replace(/\.md$/, '');
}
