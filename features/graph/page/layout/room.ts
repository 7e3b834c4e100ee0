// Room for new notes in a region that stays as it is: each stands beside those to which it belongs,
// where nobody stands yet.

import { SCENE_CONSTANTS } from '../constants.ts';
import { subFolders } from './folders.ts';
import {
  addScaled,
  angleBetween,
  capSpiralPoint,
  distance,
  normalize,
  scale,
  tangentBasis,
  type Vec3,
} from './geometry.ts';
import { pickHub } from './graph.ts';
import { mostFrequent } from './growth.ts';
import type { PlacedIslet } from './islet-caps.ts';
import { countLinks, type DomainNotes } from './islet-context.ts';
import { assignTiers } from './islets.ts';
import type { LayoutPart, Region } from './membership.ts';
import type { PlanetIslet } from './planet-body.ts';
import type { AnchorRecord, DividedDomain } from './universe-layout.ts';

const { BODY_SHELL_R, CAP_MIN, FRINGE_CAP_RATIO, FRINGE_SHELL_R } = SCENE_CONSTANTS;
const CORE: Vec3 = [0, 0, 0];
/** So many new notes of a new domain are an islet of their own. */
const LEAST_ISLET = 5;
/** Places that are looked at for a new islet. */
const SPOTS = 160;

type AnyIslet = PlacedIslet | PlanetIslet;

/** A disc on a ball. */
interface Disc {
  middle: Vec3;
  axis: Vec3;
  /** Half its angle. */
  angle: number;
  radius: number;
}

/** `homeOf` are the places of before, `domainOf` the domains of today. */
export function growRegion(
  { bodyIds, fringeIds }: Region,
  kept: AnchorRecord,
  {
    homeOf,
    domainOf,
    notes,
  }: {
    homeOf(id: string): Vec3;
    domainOf: ReadonlyMap<string, LayoutPart>;
    notes: DomainNotes;
  },
): DividedDomain {
  const { dir, capAngle, planet } = kept;
  const degree = countLinks(notes);
  const homes = new Map<string, Vec3>();
  const stay = (ids: readonly string[], before: readonly string[]) => {
    const known = new Set(before);
    for (const id of ids) if (known.has(id)) homes.set(id, homeOf(id));
    return ids.filter((id) => !known.has(id));
  };
  const settle = (ids: readonly string[], disc: Disc, around: readonly string[]) => {
    const taken = around.filter((id) => homes.has(id)).map((id) => homes.get(id)!);
    for (const id of ids) {
      const home = findRoom(disc, taken);
      taken.push(home);
      homes.set(id, home);
    }
  };

  const angle = Math.max(CAP_MIN, capAngle * FRINGE_CAP_RATIO);
  const loose = stay(fringeIds, kept.fringeIds);
  settle(loose, { middle: CORE, axis: dir, angle, radius: FRINGE_SHELL_R }, fringeIds);

  const fresh = stay(bodyIds, kept.bodyIds);
  if (!kept.islets) {
    const cap = { middle: CORE, axis: dir, angle: capAngle, radius: BODY_SHELL_R };
    settle(fresh, cap, bodyIds);
    return { homes, tiers: assignTiers(bodyIds, degree, []) };
  }
  const present = new Set(bodyIds);
  const nameNow = createIsletNamer(bodyIds, domainOf);
  const islets = kept.islets.flatMap((islet): AnyIslet[] => {
    const ids = islet.ids.filter((id) => present.has(id));
    if (ids.length === 0) return [];
    const hubId = present.has(islet.hubId) ? islet.hubId : pickHub(ids, degree);
    return [
      {
        ...islet,
        ...nameNow(islet, ids),
        ids,
        hubId,
        keyIds: islet.keyIds.filter((id) => present.has(id)),
      },
    ];
  });
  if (!planet) {
    const known = new Set(kept.bodyIds.flatMap((id) => domainOf.get(id) ?? []));
    for (const [domain, ids] of Map.groupBy(fresh, (id) => domainOf.get(id))) {
      if (!domain || known.has(domain) || ids.length < LEAST_ISLET) continue;
      islets.push(openIslet(domain, ids, pickHub(ids, degree), kept, islets));
    }
  }
  const isletOf = new Map(islets.flatMap((islet) => islet.ids.map((id) => [id, islet] as const)));
  const largest = islets.reduce((a, b) => (b.ids.length > a.ids.length ? b : a));
  for (const id of fresh) {
    if (isletOf.has(id)) continue;
    const isletAmong = (ids: Iterable<string> = []) =>
      mostFrequent([...ids].flatMap((id) => isletOf.get(id) ?? []))[0];
    const islet =
      isletAmong(domainOf.get(id)?.ids) ?? isletAmong(notes.adjacency.get(id)) ?? largest;
    islet.ids.push(id);
    isletOf.set(id, islet);
  }
  for (const islet of islets) {
    const middle = 'body' in islet ? islet.body.center : CORE;
    const radius = 'body' in islet ? islet.body.radius : BODY_SHELL_R;
    const disc = { middle, axis: normalize(addScaled(islet.center, middle, -1)), radius };
    const waiting = islet.ids.filter((id) => !homes.has(id));
    settle(waiting, { ...disc, angle: islet.psi }, islet.ids);
  }
  const hubs = islets.map(({ hubId }) => hubId);
  const slots = islets.map(({ key, hubId, ids }) => ({ key, hub: hubId, order: ids }));
  return {
    homes,
    islets,
    tiers: assignTiers(bodyIds, degree, hubs),
    ...(planet && { planet }),
    isletRecord: slots.length > 1 ? { mode: islets[0]!.source, slots } : null,
  };
}

/** An islet that bears the name of a domain or a folder follows it when that is renamed. */
function createIsletNamer(bodyIds: readonly string[], domainOf: ReadonlyMap<string, LayoutPart>) {
  const folderOf = subFolders(bodyIds);
  return ({ name, source }: AnyIslet, ids: readonly string[]): { name: string } => {
    if (source !== 'folder') return { name };
    const domains = ids.flatMap((id) => domainOf.get(id)?.label ?? []);
    const folders = ids.flatMap((id) => folderOf.get(id) || []);
    if (domains.includes(name) || folders.includes(name)) return { name };
    const today = [domains, folders].map(mostFrequent<string>);
    const shared = today.find(([, count]) => count > ids.length / 2);
    return { name: shared?.[0] ?? name };
  };
}

/** As dense as the others, where the region has most room between them. */
function openIslet(
  { key, label }: LayoutPart,
  ids: string[],
  hubId: string,
  { dir, capAngle }: AnchorRecord,
  others: readonly AnyIslet[],
): PlacedIslet {
  const basis = tangentBasis(dir);
  const discs = others.map(({ center, psi }) => ({ axis: normalize(center), psi }));
  const room = (axis: Vec3) =>
    Math.min(...discs.map((disc) => angleBetween(axis, disc.axis) - disc.psi));
  const spots = Array.from({ length: SPOTS }, (_, k) =>
    capSpiralPoint(dir, basis, k, SPOTS, capAngle, 1),
  );
  const axis = spots.reduce((best, spot) => (room(spot) > room(best) ? spot : best));
  const density = Math.max(...others.map(({ psi, ids }) => psi / Math.sqrt(ids.length)));
  const psi = density * Math.sqrt(ids.length);
  const center = scale(axis, BODY_SHELL_R);
  return { key, name: label, ids, hubId, keyIds: [], source: 'folder', center, psi };
}

/** The first free place of a spiral that fills the disc and goes on beyond its rim. */
function findRoom({ middle, axis, angle, radius }: Disc, taken: readonly Vec3[]): Vec3 {
  const basis = tangentBasis(axis);
  const count = Math.max(4, taken.length);
  const apart = (radius * angle) / Math.sqrt(count);
  for (let k = Math.floor(count / 2); ; k++) {
    const place = addScaled(middle, capSpiralPoint(axis, basis, k, count, angle, radius), 1);
    const isFree = taken.every((other) => distance(place, other) >= apart);
    if (isFree || k > 8 * count) return place;
  }
}
