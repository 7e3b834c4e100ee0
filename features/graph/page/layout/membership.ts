// Who belongs where before anything has a place: the notes of each domain, those still to be linked,
// those of no domain.

import { compareIds } from '#base/common/compare-ids.ts';
import type { BeltGroup } from './belt.ts';

export interface LayoutDomain {
  key: string;
  label: string;
  ids: readonly string[];
  hubId: string | null;
  /** A folder of infrastructure, not a domain. */
  synthetic?: boolean;
  /** The whole domains that a region gathers; absent where it is one itself. */
  parts?: readonly LayoutPart[];
}

export type LayoutPart = Pick<LayoutDomain, 'key' | 'label' | 'ids'>;

export interface LayoutFringeNote {
  path: string;
  /** The domain that it resembles; null for none. */
  domainKey: string | null;
  /** Linked to nothing, in no domain: it goes to the belt. */
  detached?: boolean;
}

export interface Region {
  key: string;
  label: string;
  synthetic: boolean;
  hubId: string | null;
  /** Its notes, without the hub. */
  bodyIds: string[];
  /** Notes that resemble it but are not woven in yet. */
  fringeIds: string[];
  size: number;
  parts?: readonly LayoutPart[];
}

export interface Membership {
  regions: Region[];
  /** The domain to whose side each note pulls; infrastructure has one too. */
  domainOf: Map<string, string>;
  terra: string[];
  /** Notes that resemble a domain but go to the belt. */
  adopted: string[];
  /** Infrastructure that goes to the belt. */
  rangements: BeltGroup[];
  /** Notes that nothing else claims. */
  orphans: string[];
}

/** `domains` by key: a note listed twice belongs to the first. */
export function assignNotes(
  {
    ids,
    fringe,
    wikiId,
  }: { ids: readonly string[]; fringe: readonly LayoutFringeNote[]; wikiId: string },
  domains: readonly LayoutDomain[],
  withBelt: boolean,
): Membership {
  const waiting = new Set(ids);
  waiting.delete(wikiId);
  const domainOf = new Map<string, string>();
  const loose = fringe
    .filter(({ path }) => waiting.delete(path))
    .sort((a, b) => compareIds(a.path, b.path));
  const loosePaths = new Set(loose.map(({ path }) => path));
  const isHub = (id: string | null): id is string =>
    id !== null && id !== wikiId && !loosePaths.has(id) && waiting.has(id);
  const hubs = new Set(domains.filter((d) => !d.synthetic && isHub(d.hubId)).map((d) => d.hubId));

  const regions = domains.map((domain): Region => {
    const { key, label, synthetic = false, parts } = domain;
    const hubId = hubs.has(domain.hubId) ? domain.hubId : null;
    const own = domain.ids.filter((id) => waiting.has(id) && !domainOf.has(id));
    for (const id of own) domainOf.set(id, key);
    const bodyIds = own.filter((id) => !hubs.has(id)).sort(compareIds);
    return {
      key,
      label,
      synthetic,
      hubId,
      bodyIds,
      fringeIds: [],
      size: own.length,
      ...(parts && { parts }),
    };
  });

  const regionOf = new Map(regions.map((region) => [region.key, region]));
  const terra: string[] = [];
  const adopted: string[] = [];
  for (const { path, domainKey, detached } of loose) {
    const region = domainKey === null ? undefined : regionOf.get(domainKey);
    if (!region) {
      terra.push(path);
      continue;
    }
    domainOf.set(path, region.key);
    region.size++;
    if (withBelt && detached) adopted.push(path);
    else region.fringeIds.push(path);
  }
  const stored = regions.filter(({ synthetic }) => withBelt && synthetic);
  return {
    regions: regions.filter((region) => !stored.includes(region)),
    domainOf,
    terra,
    adopted,
    rangements: stored
      .map(({ key, label, bodyIds }) => ({ key, label, ids: bodyIds }))
      .filter((group) => group.ids.length > 0),
    orphans: [...waiting].filter((id) => !domainOf.has(id) && !hubs.has(id)).sort(compareIds),
  };
}
