// The note whose links reach into the most other domains.

import {
  buildTitleLookup,
  findIndexEntry,
  type NoteIndexManifest,
} from '#vault/common/note-index/model.ts';

export interface Neighbour {
  path: string;
  title: string;
  /** In the same top folder as the note itself. */
  isHome: boolean;
}

export interface BridgeNote {
  path: string;
  title: string;
  /** Foreign ones first. */
  neighbours: Neighbour[];
  /** Foreign top folders that it reaches. */
  domains: number;
  /** How many notes reach two or more. */
  bridges: number;
}

const MOST_NEIGHBOURS = 8;
const LEAST_DOMAINS = 2;

/** Gives way between notes: a large vault has many links. */
export function* findBridgeNote(manifest: NoteIndexManifest): Generator<void, BridgeNote | null> {
  const lookup = buildTitleLookup(manifest);
  yield;
  let best: Omit<BridgeNote, 'bridges'> | undefined;
  let bridges = 0;
  let reached = 0;
  for (const { path, title, group, links } of Object.values(manifest.entries)) {
    if (links.length < LEAST_DOMAINS) continue;
    yield;
    const neighbours = new Map<string, Neighbour>();
    const domains = new Set<string>();
    for (const link of links) {
      const target = findIndexEntry(manifest, link, lookup);
      if (!target || target.path === path || neighbours.has(target.path)) continue;
      const isHome = target.group === group;
      neighbours.set(target.path, {
        path: target.path,
        title: target.title || target.path,
        isHome,
      });
      if (!isHome) domains.add(target.group);
    }
    if (domains.size < LEAST_DOMAINS) continue;
    bridges++;
    const isFarther =
      !best ||
      domains.size > best.domains ||
      (domains.size === best.domains && neighbours.size > reached);
    if (!isFarther) continue;
    reached = neighbours.size;
    const ordered = [...neighbours.values()].sort((a, b) => Number(a.isHome) - Number(b.isHome));
    const shown = ordered.slice(0, MOST_NEIGHBOURS);
    best = { path, title: title || path, neighbours: shown, domains: domains.size };
  }
  return best ? { ...best, bridges } : null;
}
