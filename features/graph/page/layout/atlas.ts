// A large vault has more domains than the eye can tell apart: its folders become the regions then, and
// each gathers whole domains.

import { baseName } from '#vault/common/paths/entries.ts';
import { isIndexInfra } from '#vault/common/paths/index-infra.ts';
import { stripNamePrefix } from '#vault/common/structure/system-notes.ts';
import type { Adjacency } from './graph.ts';
import { byDegree, pickHub } from './graph.ts';
import type { LayoutDomain, LayoutFringeNote, LayoutPart } from './membership.ts';

export interface Atlas {
  domains: LayoutDomain[];
  fringe: LayoutFringeNote[];
}

/** Below this, the domains themselves are few enough. */
const LARGE_VAULT = 300;
/** With more folders than this, hubs gather the notes instead. */
const MOST_REGIONS = 80;
/** A folder with a larger share says little: what lies in it stands for it. So does a domain. */
const LARGEST_SHARE = 0.4;
/** A folder with a smaller share of linked notes is a heap, not a region. */
const LEAST_LINKED = 0.05;

/** The largest domains that are no larger than this may be planets; what is larger is a region. */
const MOST_PLANETS = 5;
const MOST_ON_PLANET = 400;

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

export interface AtlasInput {
  ids: readonly string[];
  domains: readonly LayoutDomain[];
  fringe: readonly LayoutFringeNote[];
  /** The note at the centre. */
  wikiId: string;
  /** Infrastructure that is part of no region goes there, if there is one. */
  belt: object | null;
  /** Whether a domain leaves the sphere: it stands for itself then. `ids` are its woven notes but the hub. */
  isPlanet(key: string, ids: readonly string[]): boolean;
}

/** Whether a region gathers domains, instead of being one. */
export function isAtlasRegion(key: string): boolean {
  return key.startsWith(KEY_START);
}

/** What the last layout left: the directions of its regions, the notes on its belt. */
export interface AtlasView {
  dirs: object;
  belt: readonly string[];
}

/**
 * Null for a vault that is small or has no regions of its own. One whose last layout was an atlas may
 * shrink a little before that changes; infrastructure that it kept on the belt stays there.
 */
export function chartAtlas(
  { ids: given, domains, fringe, wikiId, belt, isPlanet }: AtlasInput,
  before: AtlasView,
  adjacency: Adjacency,
  titleOf: (id: string) => string,
): Atlas | null {
  const infra = domains.filter(({ synthetic }) => synthetic);
  const stored = new Set(infra.flatMap(({ ids }) => ids)).intersection(new Set(before.belt));
  const ids = given.filter((id) => id !== wikiId && !isIndexInfra(id) && !stored.has(id));
  const wasAtlas = Object.keys(before.dirs).some(isAtlasRegion);
  if (ids.length < LARGE_VAULT * (wasAtlas ? 0.7 : 1)) return null;
  const isLinked = (id: string) => adjacency.has(id);
  const linksOf: LinksOf = (id) => adjacency.get(id) ?? NO_LINKS;
  const parts = findParts(ids, linksOf, titleOf).filter(
    (part) => part.ids.filter(isLinked).length >= part.ids.length * LEAST_LINKED,
  );
  const inside = new Set(ids);
  const whole = domains
    .filter((domain) => !domain.synthetic && domain.ids.length <= ids.length * LARGEST_SHARE)
    .map((domain) => {
      const members = new Set(domain.ids).add(domain.hubId ?? domain.ids[0]!);
      return { ...domain, ids: [...members.intersection(inside)] };
    });
  const loose = new Set(fringe.map(({ path }) => path));
  const planets = whole
    .filter(({ ids }) => ids.length <= MOST_ON_PLANET)
    .filter(({ key, ids, hubId }) => {
      const others = ids.filter((id) => id !== hubId && !loose.has(id));
      return isPlanet(key, others);
    })
    .slice(0, MOST_PLANETS);
  const regions = gatherDomains([...parts, ...planets], whole);
  if (regions.length < 2) return null;
  const members = regions.map(({ ids }) => ids);
  const strays = new Set(ids.filter(isLinked)).difference(new Set(members.flat()));
  gatherLinked(members, linksOf, strays);

  const regionOf = new Map(regions.flatMap(({ key, ids }) => ids.map((id) => [id, key] as const)));
  const homeOf = new Map(
    regions.flatMap(({ key, parts }) => parts.map((part) => [part.key, key] as const)),
  );
  const withHubs = regions.map((region) => {
    const woven = region.ids.filter((id) => !loose.has(id));
    const hubId = woven.length > 0 ? pickHub(woven, (id) => linksOf(id).size) : null;
    return { ...region, hubId };
  });
  const remaining = infra.map((folder) => ({
    ...folder,
    ids: folder.ids.filter((id) => !regionOf.has(id)),
  }));
  return {
    domains: belt ? [...withHubs, ...remaining] : withHubs,
    fringe: fringe.map(({ path, domainKey }) => ({
      path,
      domainKey: homeOf.get(domainKey ?? '') ?? regionOf.get(path) ?? null,
    })),
  };
}

/** Each domain lies whole in the region that has most of its notes. */
function gatherDomains(parts: readonly LayoutPart[], domains: readonly LayoutPart[]) {
  const partOf = new Map(parts.flatMap(({ ids }, i) => ids.map((id) => [id, i] as const)));
  const gathered = parts.map((): LayoutPart[] => []);
  for (const domain of domains) {
    const votes = parts.map(() => 0);
    for (const id of domain.ids) if (partOf.has(id)) votes[partOf.get(id)!]!++;
    const best = votes.indexOf(Math.max(...votes));
    if (!votes[best]) continue;
    gathered[best]!.push(domain);
    for (const id of domain.ids) partOf.set(id, best);
  }
  const ids = parts.map((): string[] => []);
  for (const [id, i] of partOf) ids[i]!.push(id);
  return parts
    .map(({ key, label }, i) => ({ key, label, ids: ids[i]!, parts: gathered[i]! }))
    .filter((region) => region.ids.length > 0);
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
    label: stripNamePrefix(baseName(folder)),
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
