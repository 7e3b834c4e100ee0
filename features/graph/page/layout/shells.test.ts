import { Vector3 } from 'three';
import { expect, test } from 'vitest';
import { cameraHomePosition } from '../camera/universe-scale.ts';
import { SCENE_CONSTANTS } from '../constants.ts';
import type { Vec3 } from './geometry.ts';
import { angleBetween, distance, normalize } from './geometry.ts';
import type { ArmillaryInput } from './shells.ts';
import { placeArmillaryShells } from './shells.ts';
import { buildIsletSources } from './weights.ts';

const { ANCHOR_SHELL_R, BODY_SHELL_R, FRINGE_SHELL_R, SPHERE_R } = SCENE_CONSTANTS;
const notesOf = (folder: string, count: number) =>
  Array.from({ length: count }, (_, i) => `${folder}/${String(i).padStart(4, '0')}.md`);
/** Every note is linked to the first one and to its neighbour. */
const knit = (ids: string[]) =>
  ids.slice(1).flatMap((id, i) => [
    { source: id, target: ids[0]! },
    { source: id, target: ids[i]! },
  ]);

function place(ids: string[], given: Partial<ArmillaryInput> = {}) {
  return placeArmillaryShells({
    ids,
    domains: [],
    fringe: [],
    edges: [],
    wikiId: 'wiki-index.md',
    anchorCache: null,
    islets: buildIsletSources(
      ids.map((id) => ({ id })),
      null,
    ),
    planets: {},
    belt: {},
    ...given,
  });
}
const domain = (key: string, ids: string[]) => ({ key, label: key, ids, hubId: ids[0]! });
const radius = (home: Vec3 | undefined) => Math.hypot(...home!);

test('a domain lies around its hub, on shells of its own', () => {
  const [sea, sky] = [notesOf('Sea', 6), notesOf('Sky', 4)];
  const ids = ['wiki-index.md', 'lost.md', ...sea, ...sky];
  const { homes, roles, anchors } = place(ids, {
    domains: [domain('sea', sea), domain('sky', sky.slice(0, 3))],
    fringe: [
      { path: sky[3]!, domainKey: 'sky' },
      { path: 'lost.md', domainKey: null },
    ],
    edges: [...knit(sea), ...knit(sky)],
  });
  expect(homes.size).toBe(ids.length);
  expect(radius(homes.get('wiki-index.md'))).toBe(0);
  expect(radius(homes.get(sea[0]!))).toBeCloseTo(ANCHOR_SHELL_R);
  for (const id of sea.slice(1)) expect(radius(homes.get(id))).toBeCloseTo(BODY_SHELL_R);
  expect(radius(homes.get(sky[3]!))).toBeCloseTo(FRINGE_SHELL_R);
  expect([roles.get(sky[3]!), roles.get('lost.md')]).toEqual(['fringe', 'belt']);
  const [a, b] = anchors;
  expect(angleBetween(a!.dir, b!.dir)).toBeGreaterThan(a!.capAngle + b!.capAngle);
});

test('known domains stay where they are when a new one comes', () => {
  const [sea, sky, new_] = [notesOf('Sea', 6), notesOf('Sky', 5), notesOf('New', 4)];
  const before = { domains: [domain('sea', sea), domain('sky', sky)] };
  const first = place([...sea, ...sky], before);
  const kept = JSON.parse(JSON.stringify(first.anchorCache));
  expect(place([...sea, ...sky], { ...before, anchorCache: kept }).homes).toEqual(first.homes);
  for (const damaged of [{ ...kept, v: 2 }, { ...kept, dirs: null }, 'nope', null]) {
    expect(place([...sea, ...sky], { ...before, anchorCache: damaged }).homes).toEqual(first.homes);
  }
  const grown = place([...sea, ...sky, ...new_], {
    domains: [...before.domains, domain('new', new_)],
    anchorCache: kept,
  });
  for (const id of [sea[0]!, sky[0]!]) expect(grown.homes.get(id)).toEqual(first.homes.get(id));
});

test('a group that only its links hold together keeps its place when it is numbered anew', () => {
  const [sea, sky] = [notesOf('Sea', 25), notesOf('Air', 6)];
  const before = place(sea, { domains: [domain('c0', sea)], edges: knit(sea) });
  const after = place([...sea, ...sky], {
    domains: [domain('c0', sky), domain('c1', sea)],
    edges: [...knit(sea), ...knit(sky)],
    anchorCache: before.anchorCache,
  });
  expect(after.anchors[1]!.dir).toEqual(before.anchors[0]!.dir);
  expect(after.anchors[0]!.dir).not.toEqual(before.anchors[0]!.dir);
});

test('a large, well-knit domain is a planet, and stays one while it shrinks a little', () => {
  const ids = [...notesOf('P/a', 30), ...notesOf('P/b', 31)];
  const given = { domains: [domain('p', ids)], edges: knit(ids) };
  const { anchors, homes, anchorCache } = place(ids, given);
  const { planet } = anchors[0]!;
  expect(radius(planet?.center)).toBeCloseTo(870);
  for (const id of ids.slice(1)) {
    const height = distance(homes.get(id)!, planet!.center);
    expect(height).toBeGreaterThan(planet!.radius - 0.01);
    expect(height).toBeLessThan(planet!.systemRadius + 0.01);
  }
  const fewer = ids.slice(0, 45);
  const smaller = { domains: [domain('p', fewer)], edges: knit(fewer) };
  expect(place(fewer, smaller).anchors[0]?.planet).toBeUndefined();
  expect(place(fewer, { ...smaller, anchorCache }).anchors[0]?.planet).toBeDefined();
});

test.each([754, 1500, 6000])('%i loose notes stay outside the sphere and their store', (count) => {
  const ids = notesOf('x', count);
  const store = { key: 'infra:t', label: 't', ids: notesOf('t', 40), hubId: null, synthetic: true };
  const { homes, belt } = place([...ids, ...store.ids], { domains: [store] });
  const nearest = Math.min(...ids.map((id) => radius(homes.get(id))));
  expect(nearest).toBeGreaterThan(SPHERE_R);
  expect(nearest).toBeGreaterThan(Math.max(...store.ids.map((id) => radius(homes.get(id)))) - 1);
  expect(belt?.members).toHaveLength(count + 40);
});

test('ten thousand notes are regions by folder, clear of each other and of the view', () => {
  const folders = Array.from({ length: 9 }, (_, i) =>
    notesOf(`${i}. F${i}/s${i % 2}`, 200 * (i + 1)),
  );
  const ids = [...folders.flat(), ...notesOf('Heap', 1000)];
  const start = performance.now();
  const { anchors, homes } = place(ids, { edges: folders.flatMap(knit) });
  expect(performance.now() - start).toBeLessThan(10_000);
  expect(anchors.map(({ label }) => label)).toEqual(folders.map((_, i) => `F${i}`));
  for (const { dir, capAngle, bodyIds } of anchors) {
    const widest = Math.max(...bodyIds.map((id) => angleBetween(dir, normalize(homes.get(id)!))));
    expect(widest).toBeLessThan(capAngle + 0.06);
    const latitude = Math.asin(dir[1]);
    expect(latitude + capAngle < 0.25 || latitude - capAngle > 0.51).toBe(true);
  }
});

test('a region gathers whole domains and names them; large ones are planets, loose notes wait', () => {
  const names = ['Tea', 'Salt', 'Bread', 'Soup', 'Herbs'];
  const kitchen = names.map((name) => notesOf(`Kitchen/${name}`, 20));
  const [wood, sea] = [notesOf('Wood', 90), notesOf('Sea', 90)];
  const [knot, loose] = [notesOf('Sea/Knots', 60), notesOf('Kitchen', 30)];
  const close = knot.flatMap((id, i) =>
    [1, 2, 3].map((k) => ({ source: id, target: knot[(i + k) % 60]! })),
  );
  const { anchors, roles } = place([...kitchen.flat(), ...wood, ...sea, ...knot, ...loose], {
    domains: [
      ...kitchen.map((ids, i) => domain(names[i]!, ids)),
      ...[domain('Wood', wood), domain('Sea', sea), domain('Knots', knot)],
    ],
    fringe: loose.map((path, i) => ({ path, domainKey: i % 2 ? 'Tea' : null })),
    edges: [...kitchen.flatMap(knit), ...knit(wood), ...knit(sea), ...close],
  });
  const shown = anchors.map(({ label, fringeIds, planet }) => [label, fringeIds.length, !!planet]);
  expect(shown).toEqual([
    ['Knots', 0, true],
    ['Kitchen', 30, false],
    ['Sea', 0, false],
    ['Wood', 0, false],
  ]);
  expect(anchors[1]!.islets?.map(({ name }) => name)).toEqual(names.toSorted());
  expect([...roles.values()]).not.toContain('belt');
});

test('at first one sees every region of a small vault', () => {
  const folders = [40, 30, 14, 8].map((count, i) => notesOf(`F${i}`, count));
  const { anchors } = place(folders.flat(), {
    domains: folders.map((ids, i) => domain(`f${i}`, ids)),
    edges: folders.flatMap(knit),
  });
  const first = cameraHomePosition(new Vector3()).normalize().toArray();
  for (const { dir } of anchors) expect(angleBetween(dir, first)).toBeLessThan(Math.PI / 2);
});

test.each([
  ['many small folders beside a large one', 60, (i: number) => notesOf(`Projects/${i}`, 5)],
  ['groups that know nothing of each other', 20, (i: number) => notesOf(`All/${i}`, 30)],
])('every linked note of a large vault is in a region: %s', (_case, count, groupOf) => {
  const groups = Array.from({ length: count }, (_, i) => groupOf(i));
  const ids = [...notesOf('Projects/Large', 100), ...notesOf('Areas', 200), ...groups.flat()];
  const flat = (id: string) => id.replace(/^All\/(\d+)\//, '$1-');
  const edges = [ids.slice(0, 100), ids.slice(100, 300), ...groups].flatMap(knit);
  const { roles } = place(ids.map(flat), {
    edges: edges.map(({ source, target }) => ({ source: flat(source), target: flat(target) })),
  });
  expect([...roles.values()].filter((role) => role === 'belt')).toEqual([]);
});

test('a thousand domains have their places within seconds', () => {
  const folders = Array.from({ length: 1000 }, (_, i) => notesOf(`${i}`, 5));
  const start = performance.now();
  const { anchors } = place(folders.flat(), {
    domains: folders.map((ids, i) => domain(`${i}`, ids)),
    edges: folders.flatMap(knit),
  });
  expect(anchors).toHaveLength(1000);
  expect(performance.now() - start).toBeLessThan(8000);
});

test('notes that cite the same page of the compiled wiki lie together under its name', () => {
  const notes = notesOf('Sky', 25); // the first is the hub
  const [stars, tides] = ['_wiki/concepts/stars.md', '_wiki/concepts/tidal-locking.md'];
  const { anchors, roles } = place([...notes, stars, tides], {
    domains: [domain('sky', notes)],
    edges: notes.slice(1).map((source, i) => ({ source, target: i < 12 ? stars : tides })),
  });
  expect(anchors[0]!.islets?.map(({ name, ids }) => [name, ids.length])).toEqual([
    ['Stars', 12],
    ['Tidal locking', 12],
  ]);
  expect(roles.get(stars)).toBe('belt');
});
