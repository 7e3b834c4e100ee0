import { Vector3 } from 'three';
import { expect, test, vi } from 'vitest';
import { eventBus } from '#base/page/event-bus.ts';
import {
  readStoredString,
  setActiveUniverseId,
  writeStoredJson,
} from '#base/page/storage/index.ts';
import { connectNotes } from '../../common/connect.ts';
import type { GraphData } from '../../common/types.ts';
import { readAnchors, readKeptPlan } from './kept-plan.ts';
import { updateResorption } from './resorption.ts';
import type { LayoutContext } from './runs.ts';
import {
  currentFringe,
  getDomainCache,
  initArmillaryLayout,
  lastArmillaryLayout,
  recomputeArmillaryLayout,
  recomputeForGraph,
  subscribeLayoutRecompute,
} from './runs.ts';

const named = (folder: string) =>
  ['1', '2', '3', '4', '5'].map((name) => `${folder}/${folder} ${name}.md`);
const [sea, sky] = [named('Sea'), named('Sky')];

/** Two groups of notes that know each other, and one that knows nobody, or the first group. */
function graphOf(lostLinks: string[]): GraphData {
  const groups = [sea, sky].flatMap((ids) => ids.map((id) => [id, ids.filter((o) => o !== id)]));
  const notes = [...groups, ['lost.md', lostLinks]] as [string, string[]][];
  const connecting = connectNotes(
    notes.map(([id, links]) => ({
      id,
      title: id,
      tags: [],
      frontmatter: {},
      mtime: 0,
      outgoing_links: links,
    })),
  );
  for (;;) {
    const { done, value } = connecting.next();
    if (done) return value;
  }
}

function createContext(): LayoutContext {
  const data = { ...graphOf([]), shape: 'first' };
  const ids = data.nodes.map(({ id }) => id);
  const places = () => ({
    userData: { forceHome: new Vector3(), structuredHome: new Vector3(), home: new Vector3() },
  });
  return {
    data,
    meshes: new Map(ids.map((id) => [id, places()])),
    similarity: null,
    islets: true,
    planets: true,
    belt: true,
    onLayout: vi.fn(),
    layoutT: () => 0.5,
    requestHomeReturn: vi.fn(),
  };
}

/** Whoever asks it for a plan waits for ever. */
class SilentWorker {
  postMessage(): void {}
  terminate(): void {}
}

test('notes get their places, and new ones when links are written', async () => {
  setActiveUniverseId('u_test');
  const context = createContext();
  const homeOf = (id: string) => context.meshes.get(id)!.userData;
  const layout = await initArmillaryLayout(context);
  expect(layout.anchors.map(({ bodyIds }) => bodyIds.length)).toEqual([3, 4]);
  expect(homeOf('lost.md').plnRole).toBe('belt');
  expect(homeOf('lost.md').home.length()).toBeCloseTo(
    homeOf('lost.md').structuredHome.length() / 2,
  );
  expect(currentFringe()?.terraIncognita.map(({ path }) => path)).toEqual(['lost.md']);
  expect(getDomainCache()?.domainOf.get(sea[1]!)).toBe(getDomainCache()?.domainOf.get(sea[2]!));

  const hub = layout.anchorOf.get(sea[1]!)!.position;
  const stop = subscribeLayoutRecompute();
  Object.assign(context.data, graphOf(sea));
  eventBus.emit('vault:links-written', { paths: ['lost.md'], links: 5 });
  await vi.waitFor(() => expect(context.requestHomeReturn).toHaveBeenCalled(), { timeout: 20_000 });
  stop();
  expect(homeOf('lost.md').plnRole).not.toBe('belt');
  expect(lastArmillaryLayout()?.anchorOf.get(sea[1]!)?.position).toEqual(hub);
});

test('whoever brings another graph finds it laid out, though links were written meanwhile', async () => {
  setActiveUniverseId('u_busy');
  await initArmillaryLayout(createContext());
  const adopt = vi.fn();
  const bringing = recomputeForGraph(graphOf(sea), adopt);
  await Promise.all([
    recomputeArmillaryLayout(),
    bringing.then(() => expect(adopt).toHaveBeenCalledOnce()),
  ]);
});

test('folders keep their places under other names', async () => {
  setActiveUniverseId('u_renamed');
  writeStoredJson('ORGANIZATION_SYSTEM', 'order');
  const context = createContext();
  const before = await initArmillaryLayout(context);
  const pathNow = (path: string) => path.replace(/^Sea\//, 'Water/').replace(/^Sky\//, 'Air/');
  const renamed = JSON.parse(JSON.stringify(graphOf([])), (_key, value) =>
    typeof value === 'string' ? pathNow(value) : value,
  );
  await recomputeForGraph(
    renamed,
    () => {
      context.data = renamed;
      context.meshes = new Map([...context.meshes].map(([id, mesh]) => [pathNow(id), mesh]));
    },
    pathNow,
  );
  const { ids, homes } = lastArmillaryLayout()!;
  const placeOf = (id: string) => homes.slice(ids.indexOf(id) * 3, ids.indexOf(id) * 3 + 3);
  for (const [i, id] of before.ids.entries()) {
    expect(placeOf(pathNow(id)), id).toEqual(before.homes.slice(i * 3, i * 3 + 3));
  }
});

test('the next start of an unchanged vault finds everything in its place', async () => {
  setActiveUniverseId('u_again');
  const first = await initArmillaryLayout(createContext());
  await expect.poll(readKeptPlan, { timeout: 20_000 }).toBeDefined(); // in the background
  vi.stubGlobal('Worker', SilentWorker);
  expect((await initArmillaryLayout(createContext())).homes).toEqual(first.homes);
  vi.unstubAllGlobals();
  const again = await recomputeArmillaryLayout(); // from the details of what was kept
  expect(again).toMatchObject({ moved: [], displaced: 0 });
  writeStoredJson('ORGANIZATION_SYSTEM', 'order');
  const ordered = await initArmillaryLayout(createContext());
  expect(ordered.anchors.map(({ key }) => key)).toEqual(['Sea', 'Sky']);
});

test('regions stay where an earlier version put them, which kept that in the small storage', async () => {
  const readText = async () => new TextDecoder().decode((await readAnchors()) ?? undefined);
  setActiveUniverseId('u_new');
  await initArmillaryLayout(createContext());
  await expect.poll(readText).toContain('dirs');
  const anchors = JSON.parse(await readText());
  for (const dir of Object.values<number[]>(anchors.dirs)) dir.reverse();

  setActiveUniverseId('u_old');
  writeStoredJson('MULTISPHERE_ANCHORS', anchors);
  const { anchors: regions } = await initArmillaryLayout(createContext());
  expect(Object.fromEntries(regions.map(({ key, dir }) => [key, dir]))).toEqual(anchors.dirs);
  await expect.poll(() => readStoredString('MULTISPHERE_ANCHORS')).toBeNull();
  expect(JSON.parse(await readText()).dirs).toEqual(anchors.dirs);
});

test('a note is woven in when it leaves the fringe, not when it is deleted', () => {
  const before = { total: 2, lastAt: 5, fringe: ['a', 'b', 'c'] };
  const current = { fringe: ['c', 'new'], corpus: new Set(['b', 'c', 'new']) };
  expect(updateResorption(before, current, 9)).toEqual({
    next: { total: 3, lastAt: 9, fringe: ['c', 'new'] },
    resorbed: ['b'],
    appeared: ['new'],
    vanished: ['a'],
  });
});
