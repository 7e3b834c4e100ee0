import { PerspectiveCamera, Vector3 } from 'three';
import { expect, test } from 'vitest';
import type { Vec3 } from '../layout/geometry.ts';
import type { NoteNode } from '../nodes/note-node.ts';
import { createUniverseNames } from './names.ts';
import type { RegionRecord } from './regions.ts';

function teaFolder(key: string, dir: Vec3): RegionRecord {
  return {
    key,
    label: 'Tea',
    position: [0, 0, 0],
    dir,
    capAngle: 0.1,
    hubId: null,
    bodyIds: [],
    fringeIds: [],
    islets: [],
    notes: 3,
    fringe: 0,
    weight: 3,
  };
}

/** The names of folders, seen from the front; notes stand at these heights of the middle, -1 to 1. */
function nameFolders(folders: RegionRecord[], heights: number[] = []): HTMLElement[] {
  const layer = document.createElement('div');
  const camera = new PerspectiveCamera(50, innerWidth / innerHeight, 1, 4000);
  camera.position.z = 1200;
  camera.updateMatrixWorld();
  const notes = heights.map((height) => {
    const position = new Vector3(0, height, 0.9).unproject(camera);
    const note = { position, visible: true, scale: 2, userData: { id: `${height}`, node: {} } };
    return note as unknown as NoteNode;
  });
  const names = createUniverseNames({ layer, camera });
  names.setNodes(new Map(), notes, () => []);
  names.setRegions(folders);
  names.render({ factor: 1, selectedId: null });
  const shown = [...layer.querySelectorAll<HTMLElement>('.lbl-region[style*="opacity: 1"]')];
  names.destroy();
  return shown;
}

test('among few notes a folder has its name beside it when notes stand above and below', () => {
  const heights = Array.from({ length: 101 }, (_, i) => i / 50 - 1);
  const [name] = nameFolders([teaFolder('Tea', [0, -0.6, 0.8])], heights);
  const left = Number(/\d+/.exec(name!.style.transform)![0]);
  const right = left + Number.parseFloat(name!.style.width);
  expect(left > innerWidth / 2 || right < innerWidth / 2).toBe(true);
});

test('folders that are called alike say in which folder each of them lies', () => {
  const twins = [teaFolder('1. Home/Tea', [0, 0.6, 0.8]), teaFolder('2. Work/Tea', [0, -0.6, 0.8])];
  const details = (folders: RegionRecord[]) =>
    nameFolders(folders).map((name) => name.querySelector('small')!.textContent);
  expect(details(twins)).toEqual([
    expect.stringMatching(/^Home · 3 /),
    expect.stringMatching(/^Work · 3 /),
  ]);
  expect(details(twins.slice(1))).toEqual([expect.stringMatching(/^3 /)]);
});

test('of a few notes the one in the heart of the universe has its name below it', () => {
  const layer = document.createElement('div');
  const camera = new PerspectiveCamera(50, innerWidth / innerHeight, 1, 4000);
  camera.position.z = 1200;
  camera.updateMatrixWorld();
  const userData = { id: 'Tea.md', node: { title: 'Tea' }, targetOpacity: 1 };
  const note = { position: new Vector3(), visible: true, scale: 2, userData };
  const names = createUniverseNames({ layer, camera });
  names.setNodes(new Map(), [note as unknown as NoteNode], () => []);
  names.setRegions([]);
  names.render({ factor: 1, selectedId: null });
  expect(names.labelMap.get('Tea.md')?.textContent).toBe('Tea');
  names.destroy();
});
