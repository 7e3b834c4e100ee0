// Which notes hold a vault together: those that others link to, and those that join folders.

import type { NoteIndexEntry } from '#vault/common/note-index/entry.ts';
import { baseName } from '#vault/common/paths/entries.ts';

export interface LinkGraph {
  /** By path: the notes that link to it. */
  inbound: ReadonlyMap<string, ReadonlySet<string>>;
  /** By path, in both directions. */
  neighbours: ReadonlyMap<string, ReadonlySet<string>>;
}

type LinkedNote = Pick<NoteIndexEntry, 'path' | 'links'>;

const NOTES_AT_ONCE = 200;

/** In steps: a large vault has many links. */
export function* linkGraphSteps(notes: readonly LinkedNote[]): Generator<void, LinkGraph> {
  const resolve = noteLinkResolver(notes.map(({ path }) => path));
  const inbound = new Map<string, Set<string>>();
  const neighbours = new Map<string, Set<string>>();
  const add = (to: Map<string, Set<string>>, path: string, other: string) => {
    const known = to.get(path);
    if (known) known.add(other);
    else to.set(path, new Set([other]));
  };
  for (const [i, { path, links }] of notes.entries()) {
    if (i % NOTES_AT_ONCE === 0) yield;
    for (const link of links) {
      const target = resolve(link);
      if (target === undefined || target === path) continue;
      add(inbound, target, path);
      add(neighbours, target, path);
      add(neighbours, path, target);
    }
  }
  return { inbound, neighbours };
}

/** A name that several notes bear means none of them. */
export function noteLinkResolver(paths: readonly string[]): (target: string) => string | undefined {
  const byPath = new Map<string, string>();
  const byStem = new Map<string, string | undefined>();
  for (const path of paths) {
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
