// The planetary layout through the life of a page: at the start, when links were written, when the
// vault is organised in another way. Plans are made elsewhere; here they reach the notes.

import { compareIds } from '#base/common/compare-ids.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { nextTask } from '#base/page/next-task.ts';
import type { GraphData } from '../../common/types.ts';
import type { NodePlaces } from '../types.ts';
import type { DomainCache, FringeEntry, FringeResult, Organization } from './fringe.ts';
import { describeDomains, groupFringe } from './fringe.ts';
import {
  completePlan,
  isComplete,
  keepAnchors,
  moveAnchors,
  readAnchors,
  readKeptPlan,
  type ShownPlan,
} from './kept-plan.ts';
import { unpack } from './packed.ts';
import type { DomainFacts, PlanRequest, UniversePlan } from './plan.ts';
import { readLayout, withMovedNotes, withMovedPaths } from './plan.ts';
import { askForPlan } from './planner.ts';
import type { LayoutOptions } from './request.ts';
import { createRequest, readOrganization, signatureOf } from './request.ts';
import { type ResorptionChange, refreshResorption } from './resorption.ts';
import { PLANETARY_ROLES, type UniverseLayout } from './universe-layout.ts';

export interface LayoutContext extends LayoutOptions {
  /** Read anew for each layout: it changes with the vault. */
  data: GraphData;
  meshes: ReadonlyMap<string, { readonly userData: NodePlaces }>;
  /** Called with every layout, once the notes know their new places. */
  onLayout(layout: UniverseLayout): void | Promise<void>;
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

/** A shorter way is none. */
const LEAST_WAY = 1e-3;
/** In milliseconds. */
const PATIENCE = 5000;

let context: LayoutContext | null = null;
let current: { plan: ShownPlan; layout: UniverseLayout; organization: Organization } | null = null;
let domains: DomainCache | null = null; // read from the plan when somebody asks
let fringe: FringeResult | null = null;
let newest: Promise<LayoutReport | null> | null = null;
let latest = 0;
let upcoming: {
  data: GraphData;
  adopt(): void;
  pathNow: ((path: string) => string) | undefined;
} | null = null;

/** The domains of the graph as this page last laid it out, or null before that. */
export function getDomainCache(): DomainCache | null {
  if (!domains && current && context && isComplete(current.plan)) {
    const facts = unpack<DomainFacts>(current.plan.domains);
    domains = describeDomains(facts, context.data.nodes, current.organization);
  }
  return domains;
}

export function currentFringe(): FringeResult | null {
  if (!fringe && current && isComplete(current.plan)) {
    fringe = groupFringe(unpack<FringeEntry[]>(current.plan.fringe));
  }
  return fringe;
}

export function lastArmillaryLayout(): UniverseLayout | null {
  return current?.layout ?? null;
}

/** The first plan of a page, under way. */
export interface OrderedPlan {
  ids: readonly string[];
  organization: Organization;
  plan: Promise<ShownPlan>;
  /** It is that of the last start: the graph is still the same. */
  isKept: boolean;
}

/** Needs no notes in the scene yet: they can be made while the plan is. */
export async function orderFirstPlan(
  data: GraphData,
  options: LayoutOptions,
  reading = readKeptPlan(),
): Promise<OrderedPlan> {
  const ids = data.nodes.map(({ id }) => id);
  const kept = await reading;
  const signature = signatureOf(data, options);
  if (kept && signature !== null && kept.signature === signature) {
    return {
      ids,
      organization: readOrganization(),
      plan: Promise.resolve(kept.plan),
      isKept: true,
    };
  }
  const before = kept ? await completePlan(kept.plan) : null;
  const request = await createRequest(data, options, false, before);
  const plan = orderPlan(request, isWhole(request, options) ? signature : null);
  plan.catch(() => {}); // whoever lays the notes out hears of it
  return { ids, organization: request.organization, plan, isKept: false };
}

/** False when it turned out to be lost which notes are alike: such a plan serves only until the next start. */
function isWhole(request: PlanRequest, { similarity }: LayoutOptions): boolean {
  return similarity === null || request.similarity !== null;
}

/** Kept plans come without their anchors. */
async function orderPlan(
  request: PlanRequest,
  signature: string | null,
  pathNow?: (path: string) => string,
): Promise<UniversePlan> {
  const known = request.before?.anchorCache;
  const cache = known?.length ? known : await readAnchors();
  const anchorCache = cache && pathNow ? withMovedPaths(cache, pathNow) : cache;
  return askForPlan({ ...request, anchorCache }, signature);
}

export async function initArmillaryLayout(
  given: LayoutContext,
  ordered?: OrderedPlan,
): Promise<UniverseLayout> {
  context = given;
  const {
    ids,
    organization,
    plan: planning,
    isKept,
  } = ordered ?? (await orderFirstPlan(given.data, given));
  const plan = await planning;
  moveNotes(given, ids, plan);
  const layout = await showPlan(given, ids, organization, plan);
  void (isKept ? moveAnchors() : keepAnchors(plan.anchorCache));
  // The start has more urgent things to do.
  if (ids.length > 0) {
    requestIdleCallback(() => void tellBaseline(plan.fringeCount), { timeout: PATIENCE });
  }
  return layout;
}

/** What left the fringe since the last start. */
async function tellBaseline(fringeCount: number): Promise<void> {
  await completeCurrent();
  if (!currentFringe()) return;
  const { total } = countResorption().next;
  const baseline = `frange ${fringeCount} (degrés du manifeste) · compteur ${total}`;
  console.log(`[orvane-armillary] ligne de base : ${baseline}`);
}

/** Null when there is none, or a kept one that can no longer be read. */
async function completeCurrent(): Promise<UniversePlan | null> {
  const plan = current?.plan;
  const whole = plan ? await completePlan(plan) : null;
  if (whole && current?.plan === plan) current!.plan = whole; // else a newer one took its place
  return whole;
}

/** Counts the notes that found their way into the vault since the last count. */
function countResorption(): ResorptionChange {
  const paths = currentFringe()!.all.map(({ path }) => path);
  const { layout, organization } = current!;
  return refreshResorption({ fringe: paths, corpus: new Set(layout.ids) }, organization.archetype);
}

/** Null when there is no layout yet, or when a newer call took over: then that one is done as well. */
export function recomputeArmillaryLayout({
  frozenPlanets = true,
} = {}): Promise<LayoutReport | null> {
  newest = recompute(frozenPlanets);
  return newest;
}

async function recompute(frozenPlanets: boolean): Promise<LayoutReport | null> {
  if (!context || !current) return null;
  const turn = ++latest;
  const ours = context;
  const fringeBefore = current.plan.fringeCount;
  const data = upcoming?.data ?? ours.data;
  const pathNow = upcoming?.pathNow;
  const ids = data.nodes.map(({ id }) => id);
  const signature = signatureOf(data, ours);
  await nextTask();
  const known = await completeCurrent();
  const before = known && pathNow ? withMovedNotes(known, pathNow) : known;
  const request = await createRequest(data, ours, frozenPlanets, before);
  await nextTask();
  const plan = await orderPlan(request, isWhole(request, ours) ? signature : null, pathNow);
  if (turn !== latest) {
    await newest;
    return null;
  }
  upcoming?.adopt();
  upcoming = null;
  const { moved, displaced } = moveNotes(ours, ids, plan);
  if (moved.length > 0 || displaced > 0) ours.requestHomeReturn();
  await nextTask();
  await showPlan(ours, ids, request.organization, plan);
  await nextTask();
  await keepAnchors(plan.anchorCache);
  await nextTask();
  const change = countResorption();
  return {
    moved,
    displaced,
    resorbed: change.resorbed,
    resorbedTotal: change.next.total,
    fringeBefore,
    fringeAfter: plan.fringeCount,
  };
}

/**
 * Lays out another graph. `adopt` makes it the context's own, once its places are known. Notes that got
 * another path, which `pathNow` tells, stay where they are.
 */
export function recomputeForGraph(
  data: GraphData,
  adopt: () => void,
  pathNow?: (path: string) => string,
): Promise<LayoutReport | null> {
  upcoming = { data, adopt, pathNow };
  return recomputeArmillaryLayout();
}

/** The domains follow when the user organises the vault in another way. */
async function recomputeForOrganization(): Promise<void> {
  const { archetype, archetypeSource } = readOrganization();
  const known = current?.organization;
  if (!known) return;
  if (known.archetype === archetype && known.archetypeSource === archetypeSource) return;
  const report = await recomputeArmillaryLayout({ frozenPlanets: false });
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
  console.log(
    `[orvane-armillary] recalcul : ${describeMoves(report, 'sur la leur ')} · ${counted}`,
  );
}

function describeMoves(
  { moved, displaced, fringeBefore, fringeAfter }: LayoutReport,
  where = '',
): string {
  const moves = `${moved.length} note(s) changent de coquille · ${displaced} glissent`;
  return `${moves} ${where}· frange ${fringeBefore} → ${fringeAfter}`;
}

/** Gives every note its new place, and tells which of them it concerns. */
function moveNotes(
  { meshes, layoutT }: LayoutContext,
  ids: readonly string[],
  { homes, roles }: ShownPlan,
): { moved: string[]; displaced: number } {
  const moved: string[] = [];
  let displaced = 0;
  const blend = layoutT();
  ids.forEach((id, i) => {
    const places = meshes.get(id)?.userData;
    if (!places) return; // gone meanwhile
    const { structuredHome, forceHome, home } = places;
    const role = PLANETARY_ROLES[roles[i]!]!;
    const { x, y, z } = structuredHome;
    structuredHome.fromArray(homes, i * 3);
    const way = Math.hypot(structuredHome.x - x, structuredHome.y - y, structuredHome.z - z);
    if (places.plnRole !== role) moved.push(id);
    else if (way > LEAST_WAY) displaced++;
    places.plnRole = role;
    home.lerpVectors(forceHome, structuredHome, blend);
  });
  return { moved: moved.sort(compareIds), displaced };
}

/** What follows from a plan once the notes know their places. */
async function showPlan(
  { onLayout }: LayoutContext,
  ids: readonly string[],
  organization: Organization,
  plan: ShownPlan,
): Promise<UniverseLayout> {
  const layout = readLayout(ids, plan);
  current = { plan, layout, organization };
  domains = null;
  fringe = null;
  await onLayout(layout);
  return layout;
}
