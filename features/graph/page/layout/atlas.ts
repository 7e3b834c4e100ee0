// A large vault has more domains than the eye can tell apart: its folders become the regions then.

import { isIndexInfra } from '#vault/common/paths/index-infra.ts';
import { stripNamePrefix } from '#vault/common/structure/system-notes.ts';
import type { Adjacency } from './graph.ts';
import { byDegree, pickHub } from './graph.ts';
import type { LayoutDomain, LayoutFringeNote } from './membership.ts';

export interface Atlas {
  domains: LayoutDomain[];
  fringe: LayoutFringeNote[];
}

/** Below this, the domains themselves are few enough. */
const LARGE_VAULT = 300;
/** With more folders than this, hubs gather the notes instead. */
const MOST_REGIONS = 80;
/** A folder with a larger share says little: what lies in it stands for it. */
const LARGEST_SHARE = 0.4;
/** A folder with a smaller share of linked notes is a heap, not a region. */
const LEAST_LINKED = 0.05;
/** Unlinked notes float above their region; where they are more, they are part of it. */
const MOST_LOOSE = 0.05;

/** Keeps the regions of the atlas apart from domains of the same folder. */
const KEY_START = 'atlas:';

type LinksOf = (id: string) => ReadonlySet<string>;
const NO_LINKS: ReadonlySet<string> = new Set();

interface Part {
  key: string;
  label: string;
  ids: readonly string[];
  /** What could divide it further: the folders at some depth, or its hubs. */
  by: number | 'hubs' | 'nothing';
}

/**
 * Null for a vault that is small or has no regions of its own. One whose last layout was an atlas
 * (`dirs` are its directions) may shrink a little before that changes.
 */
export function chartAtlas(
  given: readonly string[],
  { centerId, dirs }: { centerId: string; dirs: object },
  adjacency: Adjacency,
  titleOf: (id: string) => string,
): Atlas | null {
  const ids = given.filter((id) => id !== centerId && !isIndexInfra(id));
  const wasAtlas = Object.keys(dirs).some((key) => key.startsWith(KEY_START));
  if (ids.length < LARGE_VAULT * (wasAtlas ? 0.7 : 1)) return null;
  const isLinked = (id: string) => adjacency.has(id);
  const linksOf: LinksOf = (id) => adjacency.get(id) ?? NO_LINKS;
  const regions = findParts(ids, linksOf, titleOf)
    .filter((part) => part.ids.filter(isLinked).length >= part.ids.length * LEAST_LINKED)
    .map((part) => ({ ...part, ids: [...part.ids] }));
  if (regions.length < 2) return null;
  const members = regions.map(({ ids }) => ids);
  const strays = new Set(ids.filter(isLinked)).difference(new Set(members.flat()));
  gatherLinked(members, linksOf, strays);
  const fringe: LayoutFringeNote[] = [];
  const domains = regions.map(({ key, label, ids }): LayoutDomain => {
    const loose = ids.filter((id) => !isLinked(id));
    if (loose.length <= ids.length * MOST_LOOSE) {
      fringe.push(...loose.map((path) => ({ path, domainKey: key })));
    }
    return { key, label, ids, hubId: pickHub(ids, (id) => adjacency.get(id)?.size ?? 0) };
  });
  return { domains, fringe };
}

function findParts(
  ids: readonly string[],
  linksOf: LinksOf,
  titleOf: (id: string) => string,
): Part[] {
  const least = Math.max(12, ids.length / 200);
  let parts: Part[] = [{ key: KEY_START, label: '', ids, by: 0 }];
  for (;;) {
    const large = parts.find(
      (part) => part.by !== 'nothing' && part.ids.length > ids.length * LARGEST_SHARE,
    );
    if (!large) return parts;
    const inside = (
      typeof large.by === 'number'
        ? divideByFolder(large, large.by)
        : divideByHubs(large, linksOf, titleOf)
    ).filter((part) => part.ids.length >= least);
    const next = typeof large.by === 'number' ? 'hubs' : 'nothing';
    const rest = new Set(large.ids).difference(new Set(inside.flatMap(({ ids }) => ids)));
    const others = parts.filter((part) => part !== large);
    if (rest.size >= least) {
      others.push({ key: `${large.key}/`, label: large.label || '/', ids: [...rest], by: next });
    }
    if (inside.length > 0 && others.length + inside.length <= MOST_REGIONS) {
      parts = [...others, ...inside];
    } else large.by = next;
  }
}

/** The folders right below; notes that lie in none are left out. */
function divideByFolder({ ids }: Part, depth: number): Part[] {
  const inside = ids.filter((id) => id.split('/').length > depth + 1);
  const folderOf = (id: string) =>
    id
      .split('/')
      .slice(0, depth + 1)
      .join('/');
  return [...Map.groupBy(inside, folderOf)].map(([folder, ids]) => ({
    key: `${KEY_START}${folder}`,
    label: stripNamePrefix(folder.slice(folder.lastIndexOf('/') + 1)),
    ids,
    by: depth + 1,
  }));
}

/** The best linked notes, no two of them linked, gather the others in turn. */
function divideByHubs({ ids }: Part, linksOf: LinksOf, titleOf: (id: string) => string): Part[] {
  const count = Math.max(2, Math.min(10, Math.round(Math.sqrt(ids.length) / 8)));
  const byLinks = ids.toSorted(byDegree((id) => linksOf(id).size));
  const hubs: string[] = [];
  for (const id of byLinks) {
    if (hubs.length === count) break;
    if (!hubs.some((hub) => linksOf(hub).has(id))) hubs.push(id);
  }
  const waiting = new Set(byLinks).difference(new Set(hubs));
  const groups = hubs.map((hub) => [hub]);
  gatherLinked(groups, linksOf, waiting);
  for (const hub of byLinks) {
    if (!waiting.delete(hub)) continue; // else no link leads here from the others
    const group = [hub];
    gatherLinked([group], linksOf, waiting);
    groups.push(group);
  }
  return groups.map((members) => ({
    key: `${KEY_START}${members[0]}`,
    label: titleOf(members[0]!),
    ids: members,
    by: 'nothing',
  }));
}

/** Each group in turn takes a waiting note that is linked to it, the nearest first. */
function gatherLinked(groups: readonly string[][], linksOf: LinksOf, waiting: Set<string>): void {
  let growing = groups.map((members) => ({ members, next: reachable(members, linksOf, waiting) }));
  while (growing.length > 0) {
    growing = growing.filter(({ members, next }) => {
      const { value, done } = next.next();
      if (!done) members.push(value);
      return !done;
    });
  }
}

/** Notes linked to the members, the nearest first; whoever takes one first has it. */
function* reachable(
  members: readonly string[],
  linksOf: LinksOf,
  waiting: Set<string>,
): Generator<string, void> {
  for (const member of members) {
    for (const id of linksOf(member)) if (waiting.delete(id)) yield id;
  }
}
