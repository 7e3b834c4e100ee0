// The planetary layout through the life of a page: at the start, when links were written, when the
// vault is organised in another way. Plans are made elsewhere; here they reach the notes.

import type { GraphData } from '../../../common/graph/types.ts';
import { archetypeOfSystem } from '../../../common/structure/systems.ts';
import { eventBus } from '../../core/event-bus.ts';
import { readStoredJson, writeStoredString } from '../../core/storage/index.ts';
import { readKept, writeKept } from '../kept-universe.ts';
import type { NodePlaces, UniverseLayout } from '../types.ts';
import type { DomainCache, FringeEntry, FringeResult, Organization } from './fringe.ts';
import { describeDomains, groupFringe } from './fringe.ts';
import type { Vec3 } from './geometry.ts';
import { compareIds, fnv1a32 } from './geometry.ts';
import { noteIndexDegrees } from './index-degrees.ts';
import type { DomainFacts, PlanRequest, UniversePlan } from './plan.ts';
import { readLayout } from './plan.ts';
import { askForPlan } from './planner.ts';
import { readResorptionState, refreshResorption } from './resorption.ts';
import type { AnchorCache } from './shells.ts';
import { PLANETARY_ROLES } from './shells.ts';
import type { SimilarityMap } from './weights.ts';

export interface LayoutContext {
  /** Read anew for each layout: it changes with the vault. */
  data: GraphData;
  meshes: ReadonlyMap<string, { readonly userData: NodePlaces }>;
  similarity: SimilarityMap | null;
  islets: boolean;
  planets: boolean;
  belt: boolean;
  /** Called with every layout, once the notes know their new places. */
  onLayout(layout: UniverseLayout): void;
  /** The blend between the free layout (0) and this one (1). */
  layoutT(): number;
  /** Asks the frame loop to bring every note to its place. */
  requestHomeReturn(): void;
}

export interface LayoutReport {
  /** Notes that changed their role, and how many others moved. */
  moved: string[];
  displaced: number;
  /** Notes that found their way into the vault. */
  resorbed: string[];
  resorbedTotal: number;
  fringeBefore: number;
  fringeAfter: number;
}

const KEPT_PLAN = 'plan';
/** Raised when the same graph is laid out differently: kept plans are then left alone. */
const LAYOUT_VERSION = 1;
const BASELINE_MS = 1500;
const BASELINE_ATTEMPTS = 20;

let context: LayoutContext | null = null;
let current: { plan: UniversePlan; layout: UniverseLayout; organization: Organization } | null =
  null;
let domains: DomainCache | null = null; // read from the plan when somebody asks
let fringe: FringeResult | null = null;
let latest = 0;
let hasBaseline = false;

/** The domains of the graph as it was last laid out, or null before that. */
export function getDomainCache(): DomainCache | null {
  if (!domains && current && context) {
    const facts = JSON.parse(current.plan.domains) as DomainFacts;
    domains = describeDomains(facts, context.data.nodes, current.organization);
  }
  return domains;
}

export function currentFringe(): FringeResult | null {
  if (!fringe && current) {
    fringe = groupFringe(JSON.parse(current.plan.fringe) as FringeEntry[]);
  }
  return fringe;
}

export function lastArmillaryLayout(): UniverseLayout | null {
  return current?.layout ?? null;
}

/** The first layout of a page: the kept one when the graph is still the same. */
export async function initArmillaryLayout(given: LayoutContext): Promise<UniverseLayout> {
  context = given;
  const request = createRequest(given, false);
  const signature = signatureOf(request);
  const kept = await readKept<{ signature: string; plan: UniversePlan }>(KEPT_PLAN);
  const known = kept?.signature === signature ? kept.plan : null;
  const plan = known ?? (await askForPlan(request));
  applyPlan(given, request, plan);
  if (!known) keepPlan(signature, plan);
  return current!.layout;
}

/** Null when there is no layout yet, or a newer call has taken over. */
export async function recomputeArmillaryLayout({
  recordResorption = true,
  frozenPlanets = true,
} = {}): Promise<LayoutReport | null> {
  if (!context || !current) return null;
  const turn = ++latest;
  const ours = context;
  const fringeBefore = current.plan.fringeCount;
  const request = createRequest(ours, frozenPlanets);
  const plan = await askForPlan(request);
  if (turn !== latest) return null;
  const { moved, displaced } = applyPlan(ours, request, plan);
  keepPlan(signatureOf(request), plan);
  if (moved.length > 0 || displaced > 0) ours.requestHomeReturn();
  const change = recordResorption
    ? refreshResorption(
        { fringe: currentFringe()!.all.map(({ path }) => path), corpus: new Set(request.ids) },
        request.organization.archetype,
      )
    : { resorbed: [], next: readResorptionState() };
  return {
    moved,
    displaced,
    resorbed: change.resorbed,
    resorbedTotal: change.next.total,
    fringeBefore,
    fringeAfter: plan.fringeCount,
  };
}

/** The notes or links of the graph changed: planets stay as they are. */
export function recomputeForGraph(): Promise<LayoutReport | null> {
  return recomputeArmillaryLayout({ recordResorption: hasBaseline });
}

/** The domains follow when the user organises the vault in another way. */
async function recomputeForOrganization(): Promise<void> {
  const { archetype, archetypeSource } = readOrganization();
  const known = current?.organization;
  if (!known) return;
  if (known.archetype === archetype && known.archetypeSource === archetypeSource) return;
  const report = await recomputeArmillaryLayout({
    recordResorption: hasBaseline,
    frozenPlanets: false,
  });
  const what = report
    ? `${getDomainCache()!.domains.length} domaine(s) · ${describeMoves(report)}`
    : 'pas de layout';
  console.log(`[orvane-armillary] archétype ${archetype} (${archetypeSource}) : ${what}`);
}

/** Follows links that are written and ways to organise that change; returns what ends it. */
export function subscribeLayoutRecompute(): () => void {
  const quietly = (work: () => Promise<void>) => () => {
    work().catch((error) => console.warn('[orvane-armillary]', error));
  };
  const followOrganization = quietly(recomputeForOrganization);
  const ends = [
    startBaseline(quietly(takeBaseline)),
    eventBus.on('vault:links-written', quietly(recomputeForLinks)),
    eventBus.on('profile:organization-changed', followOrganization),
  ];
  followOrganization();
  return () => {
    for (const end of ends) end();
  };
}

async function recomputeForLinks(): Promise<void> {
  const report = await recomputeArmillaryLayout();
  if (!report) return;
  const { resorbed, resorbedTotal } = report;
  const counted = `résorbées ${resorbed.length} (total ${resorbedTotal})`;
  console.log(`[orvane-armillary] recalcul : ${describeMoves(report)} · ${counted}`);
}

/** Calls once the note index knows all links; gives up after a while. */
function startBaseline(take: () => void): () => void {
  let attempts = 0;
  const timer = setInterval(() => {
    const isReady = !hasBaseline && noteIndexDegrees() !== null;
    if (isReady || ++attempts === BASELINE_ATTEMPTS) clearInterval(timer);
    if (isReady) take();
  }, BASELINE_MS);
  return () => clearInterval(timer);
}

/** What left the fringe since the last start is counted now, and from now on. */
async function takeBaseline(): Promise<void> {
  hasBaseline = true;
  const after = (await recomputeArmillaryLayout())?.fringeAfter ?? '?';
  const { total } = readResorptionState();
  console.log(
    `[orvane-armillary] ligne de base : frange ${after} (degrés du manifeste) · compteur ${total}`,
  );
}

function describeMoves({ moved, displaced, fringeBefore, fringeAfter }: LayoutReport): string {
  const moves = `${moved.length} note(s) changent de coquille · ${displaced} glissent`;
  return `${moves} · frange ${fringeBefore} → ${fringeAfter}`;
}

function createRequest(
  { data, similarity, islets, planets, belt }: LayoutContext,
  frozen: boolean,
): PlanRequest {
  const ids = data.nodes.map(({ id }) => id);
  const placeOf = new Map(ids.map((id, i) => [id, i]));
  const ends = data.edges.flatMap(({ source, target }) => {
    const [from, to] = [placeOf.get(source), placeOf.get(target)];
    return from === undefined || to === undefined ? [] : [from, to];
  });
  const anchorCache = readStoredJson<Partial<AnchorCache & { centerId: string }> | null>(
    'MULTISPHERE_ANCHORS',
    null,
  );
  return {
    ids,
    titles: data.nodes.map(({ id, title }) => title || id),
    tags: data.nodes.map(({ tags }) => tags ?? []),
    links: Uint32Array.from(ends),
    organization: readOrganization(),
    degrees: noteIndexDegrees(),
    previousCenter: anchorCache?.centerId ?? null,
    anchorCache,
    similarity,
    islets,
    planets: planets ? { frozen } : null,
    belt,
  };
}

function readOrganization(): Organization {
  const system = readStoredJson<unknown>('ORGANIZATION_SYSTEM', null);
  if (!system) return { archetype: 'flow', archetypeSource: 'default' };
  return { archetype: archetypeOfSystem(system), archetypeSource: 'profile' };
}

/** Gives every note its new place, and tells which of them it concerns. */
function applyPlan(
  { meshes, layoutT, onLayout }: LayoutContext,
  { ids, organization }: PlanRequest,
  plan: UniversePlan,
): { moved: string[]; displaced: number } {
  const moved: string[] = [];
  let displaced = 0;
  const blend = layoutT();
  ids.forEach((id, i) => {
    const places = meshes.get(id)?.userData;
    if (!places) return; // gone meanwhile
    const { structuredHome, forceHome, home } = places;
    const role = PLANETARY_ROLES[plan.roles[i]!]!;
    const [x, y, z] = plan.homes.subarray(i * 3, i * 3 + 3) as unknown as Vec3;
    const { x: wasX, y: wasY, z: wasZ } = structuredHome;
    if (places.plnRole !== role) moved.push(id);
    else if (Math.hypot(x - wasX, y - wasY, z - wasZ) > 1e-3) displaced++;
    places.plnRole = role;
    structuredHome.set(x, y, z);
    home.lerpVectors(forceHome, structuredHome, blend);
  });
  current = { plan, layout: readLayout(ids, plan), organization };
  domains = null;
  fringe = null;
  writeStoredString('MULTISPHERE_ANCHORS', plan.anchorCache);
  onLayout(current.layout);
  return { moved: moved.sort(compareIds), displaced };
}

function keepPlan(signature: string, plan: UniversePlan): void {
  void writeKept(KEPT_PLAN, { signature, plan });
}

/** The same for the same graph, laid out in the same way. */
function signatureOf({ ids, titles, tags, links, ...rest }: PlanRequest): string {
  const { organization, islets, planets, belt, similarity } = rest;
  const options = [
    organization.archetype,
    organization.archetypeSource,
    islets,
    planets !== null,
    belt,
    similarity?.size ?? 0,
  ];
  const parts = [ids, titles, tags, links, options].map((part) => fnv1a32(String(part)));
  return [LAYOUT_VERSION, ...parts].join('-');
}
