// From the graph to the whole plan of the universe: domains, fringe, centre, and everyone's place.
// Both ends are columns and texts, which cross between threads and rest on disk at little cost.

import { runThrough } from '#base/common/steps.ts';
import { type CenterReason, chooseLayoutCenter, WIKI_CENTRE_ID } from '../../common/clusters.ts';
import type { DomainRecord } from '../../common/domains.ts';
import { isHubLikeName } from '../../common/note-rules.ts';
import { domainKeyOfEntry, findFringe, type Organization, selectFringeDomains } from './fringe.ts';
import { pickHub } from './graph.ts';
import { findMovedNotes } from './moved-outside.ts';
import { type Packed, pack, packText, unpack } from './packed.ts';
import {
  type ArmillaryLayout,
  armillarySteps,
  type BeltLayout,
  syntheticInfraDomains,
} from './shells.ts';
import {
  type AnchorRecord,
  type LayoutDiagnostics,
  PLANETARY_ROLES,
  type UniverseLayout,
} from './universe-layout.ts';
import { buildIsletSources, parseSimilarity } from './weights.ts';

export type NoteColumns = [ids: string[], titles: string[], tags: string[][]];

export interface PlanRequest {
  /** `NoteColumns` of some notes each. */
  notes: Packed[];
  /** Two places of notes for each link. */
  links: Uint32Array;
  organization: Organization;
  /** How many links each note has, a mutual one counting twice. */
  degrees: Uint32Array;
  /** What the last plan gave under this name. */
  anchorCache: Packed | null;
  /** JSON that `parseSimilarity` reads. */
  similarity: Packed | null;
  islets: boolean;
  /** `frozen` keeps planets as they are. */
  planets: { frozen: boolean } | null;
  belt: boolean;
  /** What tells whether another plan was made in the same way. */
  manner: string;
  /** The last plan of this vault: notes that it knew stay where they are. */
  before: UniversePlan | null;
}

/** The columns have a place for each note, in the order of the request. */
export interface UniversePlan {
  manner: string;
  /** The notes, a list of texts. */
  ids: Packed;
  /** Three numbers a note. */
  homes: Float32Array;
  /** Places in `PLANETARY_ROLES`. */
  roles: Uint8Array;
  /** 1 to 3; 0 for a note without a tier. */
  tiers: Uint8Array;
  /** Places in `anchors`, and in the islets of that anchor, from 1 on; 0 for none. */
  anchorOf: Uint16Array;
  isletOf: Uint16Array;
  /** Their lists of notes are empty: the columns hold them. */
  anchors: AnchorRecord[];
  /** The ring outside everything, as it is drawn. */
  belt: Pick<BeltLayout, 'radius' | 'infraRadius' | 'normal'> | null;
  center: { id: string; reason: CenterReason };
  diagnostics: LayoutDiagnostics;
  /** How many notes are not woven into a domain. */
  fringeCount: number;
  /** The `AnchorCache` that the next layout wants, with the centre as `centerId`. */
  anchorCache: Packed;
  /** `DomainFacts` and the fringe entries, read only when somebody asks. */
  domains: Packed;
  fringe: Packed;
}

export interface DomainFacts {
  domains: readonly DomainRecord[];
  /** Notes that never take part. */
  infra: string[];
}

export function planUniverse(request: PlanRequest): UniversePlan {
  return runThrough(planSteps(request));
}

/** The same in steps, for a page that has no thread for it. */
export function* planSteps(request: PlanRequest): Generator<void, UniversePlan> {
  const { links, organization, belt } = request;
  const columns = request.notes.map((some) => unpack<NoteColumns>(some));
  const ids = columns.flatMap(([ids]) => ids);
  const titles = columns.flatMap(([, titles]) => titles);
  const tags = columns.flatMap(([, , tags]) => tags);
  const { anchorCache, before } = readPast(request, ids);
  const nodes = ids.map((id, i) => ({ id, title: titles[i]!, tags: tags[i]! }));
  const edges = Array.from({ length: links.length / 2 }, (_, i) => ({
    source: ids[links[2 * i]!]!,
    target: ids[links[2 * i + 1]!]!,
  }));
  yield;
  const domains = yield* selectFringeDomains(nodes, edges, organization);
  const degrees = new Map(ids.map((id, i) => [id, request.degrees[i]!]));
  yield;
  const fringe = findFringe(domains, degrees);
  yield;
  const center = chooseLayoutCenter({
    ids: new Set(ids),
    edges,
    hubLike: isHubLikeName,
    previous: typeof anchorCache?.centerId === 'string' ? anchorCache.centerId : null,
  });

  yield;
  // The note at the centre cannot gather its domain as well.
  const secondHub = (members: readonly string[]) => {
    const others = members.filter((id) => id !== center.id);
    return others.length > 0 ? pickHub(others, (id) => domains.degrees.get(id) ?? 0) : null;
  };
  const near = request.similarity && new TextDecoder().decode(request.similarity);
  const sources = request.islets ? buildIsletSources(nodes, parseSimilarity(near)) : null;
  if (sources && organization.archetypeSource === 'profile') {
    sources.archetype = organization.archetype;
  }
  yield;
  const layout = yield* armillarySteps({
    ids,
    domains: [
      ...domains.domains.map(({ key, label, ids, why }) => ({
        key,
        label,
        ids,
        hubId: why.hubId === center.id ? secondHub(ids) : why.hubId,
      })),
      ...syntheticInfraDomains(domains.infra),
    ],
    fringe: fringe.map((entry) => ({
      path: entry.path,
      domainKey: domainKeyOfEntry(entry),
      detached: entry.reason === 'both' && entry.degree === 0,
    })),
    edges,
    wikiId: center.id ?? WIKI_CENTRE_ID,
    anchorCache,
    islets: sources,
    planets: request.planets,
    belt: belt ? {} : null,
    before,
  });
  const facts: DomainFacts = { domains: domains.domains, infra: [...domains.infra] };
  return {
    manner: request.manner,
    ids: pack(ids),
    ...columnsOf(ids, layout),
    anchors: layout.anchors.map(withoutNotes),
    belt: belt ? ringOf(layout.belt!) : null,
    center: { ...center, id: center.id ?? WIKI_CENTRE_ID },
    diagnostics: layout.diagnostics,
    fringeCount: fringe.length,
    anchorCache: pack({
      ...layout.anchorCache,
      ...(center.id && { centerId: center.id }),
    }),
    domains: pack(facts),
    fringe: pack(fringe),
  };
}

/** Null for a text that makes no sense: everything is then laid out afresh. */
function readCache(packed: Packed | null): { centerId?: unknown } | null {
  try {
    return packed && unpack(packed);
  } catch {
    return null;
  }
}

/** The last plan, its notes under the paths that they have now. */
function readPast({ before, manner, anchorCache }: PlanRequest, ids: readonly string[]) {
  const pathNow = before && findMovedNotes(unpack(before.ids), ids);
  const plan = before && pathNow ? withMovedNotes(before, pathNow) : before;
  const cache = anchorCache && pathNow ? withMovedPaths(anchorCache, pathNow) : anchorCache;
  return {
    anchorCache: readCache(cache),
    before: plan?.manner === manner ? readLayout(unpack(plan.ids), plan) : null,
  };
}

/** The same plan, its notes under the paths that they have now. */
export function withMovedNotes(
  plan: UniversePlan,
  pathNow: (path: string) => string,
): UniversePlan {
  const moveHub = <Part extends { hubId: string | null }>(part: Part): Part => ({
    ...part,
    hubId: part.hubId && pathNow(part.hubId),
  });
  return {
    ...plan,
    ids: withMovedPaths(plan.ids, pathNow),
    anchors: plan.anchors.map(({ islets, ...anchor }) => ({
      ...moveHub(anchor),
      ...(islets && { islets: islets.map(moveHub) }),
    })),
    center: { ...plan.center, id: pathNow(plan.center.id) },
  };
}

/** All paths that a packed value names. */
export function withMovedPaths(packed: Packed, pathNow: (path: string) => string): Packed {
  const move = (_key: string, value: unknown) =>
    typeof value === 'string' ? pathNow(value) : value;
  return packText(JSON.stringify(readCache(packed), move));
}

function ringOf({ radius, infraRadius, normal }: BeltLayout) {
  return { radius, infraRadius, normal };
}

function columnsOf(ids: readonly string[], { homes, roles, noteTier, anchors }: ArmillaryLayout) {
  const columns = {
    homes: new Float32Array(ids.length * 3),
    roles: new Uint8Array(ids.length),
    tiers: new Uint8Array(ids.length),
    anchorOf: new Uint16Array(ids.length),
    isletOf: new Uint16Array(ids.length),
  };
  const placeOf = new Map(ids.map((id, i) => [id, i]));
  ids.forEach((id, i) => {
    columns.homes.set(homes.get(id)!, i * 3);
    columns.roles[i] = PLANETARY_ROLES.indexOf(roles.get(id)!);
    columns.tiers[i] = noteTier?.get(id) ?? 0;
  });
  anchors.forEach(({ hubId, bodyIds, fringeIds, islets = [] }, a) => {
    const members = hubId === null ? [] : [hubId];
    for (const id of members.concat(bodyIds, fringeIds)) columns.anchorOf[placeOf.get(id)!] = a + 1;
    islets.forEach(({ ids }, k) => {
      for (const id of ids) columns.isletOf[placeOf.get(id)!] = k + 1;
    });
  });
  return columns;
}

function withoutNotes({ islets, ...anchor }: AnchorRecord): AnchorRecord {
  const bare = islets?.map((islet) => ({ ...islet, ids: [] }));
  return { ...anchor, bodyIds: [], fringeIds: [], ...(bare && { islets: bare }) };
}

/** The plan as the scene reads it, its notes by name again. `ids` are those of the request. */
export function readLayout(
  ids: readonly string[],
  plan: Omit<UniversePlan, 'ids' | 'domains' | 'fringe'>,
): UniverseLayout {
  const anchors = plan.anchors.map((anchor): AnchorRecord => {
    const islets = anchor.islets?.map((islet) => ({ ...islet, ids: [] as string[] }));
    return { ...anchor, bodyIds: [], fringeIds: [], ...(islets && { islets }) };
  });
  const anchorOf = new Map<string, AnchorRecord>();
  const beltIds: string[] = [];
  ids.forEach((id, i) => {
    const role = PLANETARY_ROLES[plan.roles[i]!];
    const anchor = anchors[plan.anchorOf[i]! - 1];
    if (role === 'belt') beltIds.push(id);
    if (!anchor) return;
    anchorOf.set(id, anchor);
    if (role === 'fringe') anchor.fringeIds.push(id);
    if (role === 'body') anchor.bodyIds.push(id);
    anchor.islets?.[plan.isletOf[i]! - 1]?.ids.push(id);
  });
  const { homes, tiers, center, diagnostics } = plan;
  const belt = plan.belt && { ...plan.belt, ids: beltIds };
  return { ids, homes, tiers, anchors, anchorOf, center, diagnostics, belt };
}
