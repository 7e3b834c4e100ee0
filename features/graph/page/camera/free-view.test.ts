import { PerspectiveCamera, Vector3 } from 'three';
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import type { PageBridge } from '#base/page/orvane-bridge.ts';
import { setActiveUniverseId } from '#base/page/storage/index.ts';
import type { SceneSetup } from '../setup.ts';
import { kitchenGraph, openMainUniverse, UNIVERSE_PAGE } from '../testing.ts';
import { createGraphViewState } from '../view-state.ts';
import { centreInFreeView } from './free-view.ts';
import { createLens } from './lens.ts';
import { cameraHomePosition, setUniverseScale } from './universe-scale.ts';

const [width, height] = [innerWidth, innerHeight];
afterEach(async () => {
  vi.unstubAllGlobals();
  await page.viewport(width, height);
});

test('beside an open panel the whole universe is seen, its outermost notes too', async () => {
  await page.viewport(1200, 700);
  setActiveUniverseId('u_free');
  const graph = kitchenGraph(Array.from({ length: 30 }, (_, i) => `Lone ${i}`));
  vi.stubGlobal('orvane', { graph: { readCache: async () => graph } } as unknown as PageBridge);
  const panel = '<div class="ft-root ft-on" style="position: fixed; width: 400px; height: 100%">';
  document.body.innerHTML = `${UNIVERSE_PAGE}${panel}</div>`;
  const universe = await openMainUniverse();
  const { camera } = universe.setup;
  centreInFreeView(camera, () => {});
  universe.graph.fitUniverse();
  const view = camera.clone();
  view.position.copy(cameraHomePosition(new Vector3()));
  view.lookAt(0, 0, 0);
  view.updateMatrixWorld();
  const homes = [...universe.graph.meshes.values()].map(({ userData }) => userData.structuredHome);
  const xs = homes.map((home) => ((home.clone().project(view).x + 1) / 2) * 1200);
  expect(Math.min(...xs)).toBeGreaterThan(400);
  expect(Math.max(...xs)).toBeLessThan(1200);
});

test('who looks at the whole goes on seeing it when new notes lie farther out', () => {
  setUniverseScale(1);
  const camera = new PerspectiveCamera();
  const controls = { enabled: true, target: new Vector3() } as unknown as SceneSetup['controls'];
  const state = createGraphViewState();
  const lens = createLens({ camera, controls }, { fitUniverse() {} }, state);
  const goesBack = () => {
    lens.step();
    setUniverseScale(1.5);
    lens.step();
    setUniverseScale(1);
    return state.focusing;
  };
  camera.position.set(0, 0, 300);
  expect(goesBack()).toBe(false); // somebody is looking at something near
  cameraHomePosition(camera.position);
  expect(goesBack()).toBe(true);
});
