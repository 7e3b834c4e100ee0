// The domains of the current graph, and its fringe: the notes that are not woven into them yet.

import type { WeightedLink } from '../../../common/graph/cells.ts';
import { DUST_KEY } from '../../../common/graph/cells.ts';
import type { Archetype, DomainRecord } from '../../../common/graph/domains.ts';
import { computeDomains } from '../../../common/graph/domains.ts';
import type {
  DomainEvidence,
  DomainPrediction,
  EvidenceNote,
} from '../../../common/graph/evidence.ts';
import { buildDomainEvidence, predictDomain } from '../../../common/graph/evidence.ts';
import { isWikiPath } from '../../../common/graph/note-rules.ts';
import { isIndexInfra } from '../../../common/paths/index-infra.ts';
import { compareIds } from './geometry.ts';

export interface DomainCache {
  domains: DomainRecord[];
  /** The domain of each note, or `DUST_KEY`. */
  domainOf: ReadonlyMap<string, string>;
  /** Every note, by path. */
  notes: Required<EvidenceNote>[];
  /** Notes that never take part: indexes, the wiki, templates … */
  infra: ReadonlySet<string>;
  /**
   * Summed link weights, not numbers of neighbours. Wiki and index notes are left out at both
   * ends, and a note without a remaining link has no entry.
   */
  graphDegrees: ReadonlyMap<string, number>;
  archetype: Archetype;
  /** `profile` when the user chose how the vault is organised. */
  archetypeSource: 'default' | 'profile';
}

export interface FringeEntry {
  path: string;
  title: string;
  degree: number;
  /**
   * Null puts the note into `terraIncognita`, as a weak prediction does.
   */
  prediction: DomainPrediction | null;
  /**
   * `both` means no domain and too few links; `underlinked` notes do have a domain.
   */
  reason: 'no-domain' | 'underlinked' | 'both';
}

export interface FringeResult {
  /** By path. */
  all: FringeEntry[];
  /** Notes that clearly resemble a domain, the most certain first. */
  byDomain: Map<string, FringeEntry[]>;
  terraIncognita: FringeEntry[];
  /**
   * The two add up to the number of notes in the cache.
   */
  counts: { examined: number; infraSkipped: number };
}

/** A note with this many links or fewer hangs by a thread. */
const UNDERLINKED = 2;
/**
 * Exactly this much is still enough for `byDomain`.
 */
const LEAST_CONFIDENCE = 0.1;

/**
 * Finds the domains from links between ordinary notes only, yet returns every note in `notes`, so
 * that `computeFringe` can tell the skipped ones by `infra`.
 */
export function selectFringeDomains(
  nodes: readonly { id: string; title?: string; tags?: readonly string[] }[],
  edges: readonly WeightedLink[],
  { archetype, source }: { archetype: Archetype; source: DomainCache['archetypeSource'] },
): DomainCache {
  const isExcluded = (id: string) => isWikiPath(id) || isIndexInfra(id);
  // Sorting a copy leaves the caller's array alone and makes the result independent of the order
  // in which nodes arrive.
  const sorted = nodes.toSorted((a, b) => compareIds(a.id, b.id));
  const kept = sorted.filter(({ id }) => !isExcluded(id));
  const links = undirectedLinks(new Set(kept.map(({ id }) => id)), edges);
  const graphDegrees = new Map<string, number>();
  for (const { source, target, weight } of links) {
    // Both ends gain the full weight: a link of weight 2 adds 2 to each.
    for (const end of [source, target]) {
      graphDegrees.set(end, (graphDegrees.get(end) ?? 0) + weight);
    }
  }
  const notes = kept.map(({ id, title }) => ({
    id,
    title: title || id,
    connections: graphDegrees.get(id) ?? 0,
  }));
  const selection = computeDomains(
    { notes, edges: links },
    { archetype, extraInfra: isIndexInfra },
  );
  // `computeDomains` never sees these notes, so it cannot report them; they are joined with the
  // ones it excludes itself.
  const excluded = sorted.flatMap(({ id }) => (isExcluded(id) ? [id] : []));
  return {
    domains: selection.domains,
    domainOf: selection.cellOf,
    notes: sorted.map(({ id, title, tags }) => ({
      path: id,
      title: title || id,
      tags: tags ?? [],
    })),
    infra: new Set([...excluded, ...selection.infraExcluded]),
    graphDegrees,
    archetype,
    archetypeSource: source,
  };
}

/** `degrees` counts each note's links. */
export function computeFringe(
  { domains, domainOf, notes, infra }: DomainCache,
  degrees: ReadonlyMap<string, number>,
  evidence: DomainEvidence = buildDomainEvidence(notes, domains),
): FringeResult {
  const all: FringeEntry[] = [];
  const terraIncognita: FringeEntry[] = [];
  const byDomain = new Map<string, FringeEntry[]>();
  const examined = notes.filter(({ path }) => !infra.has(path));
  for (const note of examined) {
    const { path, title } = note;
    // Comes from the caller's map, not from `graphDegrees`. A note missing there counts as 0 and
    // so lands in the fringe.
    const degree = degrees.get(path) ?? 0;
    const hasDomain = (domainOf.get(path) ?? DUST_KEY) !== DUST_KEY;
    const isUnderlinked = degree <= UNDERLINKED;
    // With a domain, 3 links are enough to leave the fringe and 2 are not; without one, no number
    // of links is.
    if (hasDomain && !isUnderlinked) continue;
    const reason = hasDomain ? 'underlinked' : isUnderlinked ? 'both' : 'no-domain';
    const prediction = predictDomain(note, evidence);
    const entry: FringeEntry = { path, title, degree, prediction, reason };
    all.push(entry);
    if (!prediction || prediction.confidence < LEAST_CONFIDENCE) terraIncognita.push(entry);
    else {
      // Lists hold the same entry objects as `all`, so a change to one shows in both.
      const known = byDomain.get(prediction.domainKey);
      if (known) known.push(entry);
      else byDomain.set(prediction.domainKey, [entry]);
    }
  }
  for (const entries of byDomain.values()) {
    // A null prediction never gets into these lists, which is what the assertions rely on. Equal
    // confidences keep the order of `notes`, since the sort is stable.
    entries.sort((a, b) => b.prediction!.confidence - a.prediction!.confidence);
  }
  const counts = { examined: examined.length, infraSkipped: notes.length - examined.length };
  return { all, byDomain, terraIncognita, counts };
}

/**
 * Merges links that join the same two notes in either direction and adds their weights. Links to
 * themselves, or to a note outside `ids`, are dropped.
 */
function undirectedLinks(
  ids: ReadonlySet<string>,
  edges: readonly WeightedLink[],
): Required<WeightedLink>[] {
  const pairs = new Map<string, Required<WeightedLink>>();
  for (const { source, target, weight = 1 } of edges) {
    if (source === target || !ids.has(source) || !ids.has(target)) continue;
    // Ordering the ends gives both directions one key: b→a of weight 1 and a→b of weight 2 become
    // a single link a–b of weight 3.
    const [a, b] = source < target ? [source, target] : [target, source];
    // The NUL keeps the two ids apart; plainly joined, `ab` + `c` and `a` + `bc` would share a
    // key.
    const known = pairs.get(`${a}\0${b}`);
    // Adds to the object created below, so the caller's edges stay untouched.
    if (known) known.weight += weight;
    else pairs.set(`${a}\0${b}`, { source: a, target: b, weight });
  }
  // Sorted by key, so the order of the edges given does not reach `computeDomains`.
  return [...pairs].sort((a, b) => compareIds(a[0], b[0])).map(([, link]) => link);
}
