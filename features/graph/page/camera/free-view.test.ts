import { Vector3 } from 'three';
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import type { PageBridge } from '#base/page/orvane-bridge.ts';
import { setActiveUniverseId } from '#base/page/storage/index.ts';
import { kitchenGraph, openMainUniverse, UNIVERSE_PAGE } from '../testing.ts';
import { centreInFreeView } from './free-view.ts';
import { cameraHomePosition } from './universe-scale.ts';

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
