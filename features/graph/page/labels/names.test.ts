import { PerspectiveCamera, Vector3 } from 'three';
import { expect, test } from 'vitest';
import type { NoteNode } from '../nodes/note-node.ts';
import { createUniverseNames } from './names.ts';
import type { RegionRecord } from './regions.ts';

test('among few notes a folder has its name beside it when notes stand above and below', () => {
  const layer = document.createElement('div');
  const camera = new PerspectiveCamera(50, innerWidth / innerHeight, 1, 4000);
  camera.position.z = 1200;
  camera.updateMatrixWorld();
  const names = createUniverseNames({ layer, camera });
  const region: RegionRecord = {
    ...{ key: 'Tea', label: 'Tea', position: [0, -180, 240], dir: [0, -0.6, 0.8], capAngle: 0.1 },
    ...{ hubId: null, bodyIds: [], fringeIds: [], islets: [], notes: 0, fringe: 0, weight: 1 },
  };
  const notes = Array.from({ length: 101 }, (_, i) => {
    const position = new Vector3(0, i / 50 - 1, 0.9).unproject(camera);
    const note = { position, visible: true, scale: 2, userData: { id: `${i}.md`, node: {} } };
    return note as unknown as NoteNode;
  });
  names.setNodes(new Map(), notes, () => []);
  names.setRegions([region]);
  names.render({ factor: 1, selectedId: null });
  const label = layer.querySelector<HTMLElement>('.lbl-region[style*="opacity: 1"]');
  expect(label?.textContent).toContain('Tea');
  const left = Number(/\d+/.exec(label!.style.transform)![0]);
  const isBeside =
    left > innerWidth / 2 || left + Number.parseFloat(label!.style.width) < innerWidth / 2;
  expect(isBeside).toBe(true);
  names.destroy();
});
