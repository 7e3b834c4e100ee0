// The domains of the current graph, and its fringe: the notes that are not woven into them yet.

import { compareIds } from '#base/common/compare-ids.ts';
import { isIndexInfra } from '#vault/common/paths/index-infra.ts';
import type { WeightedLink } from '../../common/cells.ts';
import type { Archetype, DomainRecord } from '../../common/domains.ts';
import { domainSteps } from '../../common/domains.ts';
import type { DomainEvidence, DomainPrediction, EvidenceNote } from '../../common/evidence.ts';
import { buildDomainEvidence, predictDomain } from '../../common/evidence.ts';
import { isWikiPath } from '../../common/note-rules.ts';
import { degreesOf, namePairs, pairsOf, sum } from '../../common/pairs.ts';

export interface Organization {
  archetype: Archetype;
  /** `profile` when the user chose how the vault is organised. */
  archetypeSource: 'default' | 'profile';
}

export interface DomainCache extends Organization {
  /** The largest first. */
  domains: readonly DomainRecord[];
  /** The domain of each note that has one. */
  domainOf: ReadonlyMap<string, string>;
  /** Every note, by path. */
  notes: readonly EvidenceNote[];
  /** Notes that never take part: indexes, the wiki, templates … */
  infra: ReadonlySet<string>;
  /** What `predictDomain` asks for. Worked out at the first use. */
  readonly profiles: DomainEvidence;
}

export interface FringeEntry {
  path: string;
  title: string;
  degree: number;
  prediction: DomainPrediction | null;
  reason: 'no-domain' | 'underlinked' | 'both';
}

export interface FringeResult {
  /** By path. */
  all: readonly FringeEntry[];
  /** Notes that clearly resemble a domain, the most certain first. */
  byDomain: ReadonlyMap<string, readonly FringeEntry[]>;
  terraIncognita: readonly FringeEntry[];
}

interface FringeNode {
  id: string;
  title?: string;
  tags?: readonly string[];
}

/** A note with this many links or fewer hangs by a thread. */
const UNDERLINKED = 2;
const LEAST_CONFIDENCE = 0.1;

/** In steps. `degrees` counts the links of each note that may have a domain. */
export function* selectFringeDomains(
  nodes: readonly FringeNode[],
  edges: readonly WeightedLink[],
  organization: Organization,
): Generator<void, DomainCache & { degrees: ReadonlyMap<string, number> }> {
  const isExcluded = (id: string) => isWikiPath(id) || isIndexInfra(id);
  const kept = nodes.filter(({ id }) => !isExcluded(id)).sort((a, b) => compareIds(a.id, b.id));
  const ids = kept.map(({ id }) => id);
  const pairs = pairsOf(ids, edges, sum);
  const degrees = degreesOf(ids, pairs);
  const notes = kept.map(({ id, title }) => ({
    id,
    title: title || id,
    connections: degrees.get(id) ?? 0,
  }));
  const { archetype } = organization;
  yield;
  const { domains, infraExcluded } = yield* domainSteps(
    { notes, edges: namePairs(ids, pairs) },
    { archetype, extraInfra: isIndexInfra },
  );
  yield;
  const infra = nodes.flatMap(({ id }) => (isExcluded(id) ? [id] : [])).concat(infraExcluded);
  return Object.assign(describeDomains({ domains, infra }, nodes, organization), { degrees });
}

/** The domains with all that follows from them. */
export function describeDomains(
  { domains, infra }: { domains: readonly DomainRecord[]; infra: readonly string[] },
  nodes: readonly FringeNode[],
  organization: Organization,
): DomainCache {
  const notes = nodes.map(({ id, title, tags }) => ({
    path: id,
    title: title || id,
    tags: tags ?? [],
  }));
  notes.sort((a, b) => compareIds(a.path, b.path));
  let profiles: DomainEvidence | undefined;
  return {
    ...organization,
    domains,
    domainOf: new Map(domains.flatMap(({ key, ids }) => ids.map((id) => [id, key] as const))),
    notes,
    infra: new Set(infra),
    get profiles() {
      profiles ??= buildDomainEvidence(notes, domains);
      return profiles;
    },
  };
}

/** By path. `degrees` counts each note's links. */
export function findFringe(
  { domainOf, notes, infra, profiles }: DomainCache,
  degrees: ReadonlyMap<string, number>,
): FringeEntry[] {
  return notes.flatMap((note): FringeEntry[] => {
    const { path, title = path } = note;
    const degree = degrees.get(path) ?? 0;
    const hasDomain = domainOf.has(path);
    const isUnderlinked = degree <= UNDERLINKED;
    if (infra.has(path) || (hasDomain && !isUnderlinked)) return [];
    const reason = hasDomain ? 'underlinked' : isUnderlinked ? 'both' : 'no-domain';
    return [{ path, title, degree, prediction: predictDomain(note, profiles), reason }];
  });
}

export function groupFringe(all: readonly FringeEntry[]): FringeResult {
  const groups = Map.groupBy(all, domainKeyOfEntry);
  const terraIncognita = groups.get(null) ?? [];
  const byDomain = new Map<string, FringeEntry[]>();
  for (const [key, entries] of groups) {
    if (key === null) continue;
    entries.sort((a, b) => b.prediction!.confidence - a.prediction!.confidence);
    byDomain.set(key, entries);
  }
  return { all, byDomain, terraIncognita };
}

/** The domain beside which the note waits; null when none is clearly the right one. */
export function domainKeyOfEntry({ prediction }: FringeEntry): string | null {
  return prediction && prediction.confidence >= LEAST_CONFIDENCE ? prediction.domainKey : null;
}
