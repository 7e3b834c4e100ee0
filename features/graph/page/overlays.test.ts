import { Vector3 } from 'three';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { PageBridge } from '#base/page/orvane-bridge.ts';
import type { GraphScene } from './graph-scene.ts';
import { createVaultOverlays } from './overlays.ts';
import { createScene } from './setup.ts';
import { UNIVERSE_PAGE } from './testing.ts';

test('a note that three others miss hangs among them, wherever they go', async () => {
  document.body.innerHTML = UNIVERSE_PAGE;
  const citers = ['Tea.md', 'Milk', 'gone.md'];
  const scan = {
    contradictions: [
      { a: 'Tea.md', b: 'milk' },
      { a: 'Milk.md', b: 'Tea' },
      { a: 'Tea.md', b: 'tea' },
    ],
    linkCounts: {
      Sugar: { count: 3, citers },
      Salt: { count: 2, citers },
      MILK: { count: 9, citers },
    },
  };
  const scanContradictionsAndLinks = vi.fn(async () => scan);
  vi.stubGlobal('orvane', { vault: { scanContradictionsAndLinks } } as unknown as PageBridge);
  onTestFinished(() => void vi.unstubAllGlobals());
  const ids = ['Tea.md', 'Milk.md'];
  const meshes = new Map(ids.map((id, i) => [id, { position: new Vector3(i * 40, 0, 0) }]));
  const overlays = createVaultOverlays(createScene(), {
    meshes,
    nodeById: new Map(ids.map((id) => [id, { id }])),
    rows: new Map(ids.map((id, i) => [id, i])),
    onChange() {},
  } as unknown as GraphScene);

  await Promise.all([overlays.setTensions(true), overlays.setLacunes(true)]);
  expect(scanContradictionsAndLinks).toHaveBeenCalledOnce();
  expect(overlays.getStats()).toEqual({ tensionCount: 1, lacuneCount: 1, scanned: true });
  const [ghost] = overlays.ghosts;
  expect(overlays.ghostMeta(ghost!)).toMatchObject({ concept: 'Sugar', count: 3 });
  for (const { position } of meshes.values()) position.y = 100;
  overlays.update({ t: 0, isStill: true });
  expect(ghost!.position.toArray()).toEqual([20, 112, 0]);
});
