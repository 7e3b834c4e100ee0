import { beforeEach, expect, test } from 'vitest';
import { eventBus } from '#base/page/event-bus.ts';
import {
  applyHiddenPaths,
  cleanVaultPath,
  clearHiddenPaths,
  type Hideable,
  hidePath,
  hidePaths,
  isHiddenPath,
  readHiddenPaths,
  renameHiddenPath,
  setMeshVisibility,
  shortPathLabel,
  sortPathsByDepth,
  unhidePath,
} from './hidden-paths.ts';

const saves: (readonly string[])[] = [];
eventBus.on('paths:hidden-changed', ({ paths }) => void saves.push(paths));

beforeEach(() => {
  clearHiddenPaths();
  saves.length = 0;
});

test('a hidden folder takes in what was hidden inside it', () => {
  hidePath('A/B/n.md');
  hidePath('A/B');
  hidePath('A/B/other.md');
  expect(saves).toEqual([['A/B/n.md'], ['A/B']]);
  expect([isHiddenPath('A/B/x.md'), isHiddenPath('A/BC/x.md')]).toEqual([true, false]);
  unhidePath('A/B/x.md');
  expect(saves).toHaveLength(2);
});

test('a selection is hidden in one change, and follows its folder', () => {
  hidePaths(['A/x.md', 'B', 'A/x.md', 'B/y.md']);
  renameHiddenPath('A', 'Z');
  renameHiddenPath('C', 'D');
  expect(saves).toEqual([
    ['A/x.md', 'B'],
    ['Z/x.md', 'B'],
  ]);
  expect([...readHiddenPaths()]).toEqual(['Z/x.md', 'B']);
});

test('a note comes back into the graph as the last filter left it', () => {
  const reasons: string[] = [];
  const stop = eventBus.on('graph:visibility-changed', ({ reason }) => void reasons.push(reason));
  const mesh = (): Hideable => ({ visible: true, userData: {} });
  const meshes = new Map([
    ['A/x.md', mesh()],
    ['A/filtered.md', mesh()],
    ['b.md', mesh()],
  ]);
  const shown = () => [...meshes].filter(([, { visible }]) => visible).map(([path]) => path);
  setMeshVisibility(meshes.get('A/filtered.md')!, 'A/filtered.md', false);
  hidePath('A');
  applyHiddenPaths(meshes);
  expect(shown()).toEqual(['b.md']);
  clearHiddenPaths();
  applyHiddenPaths(meshes);
  applyHiddenPaths(meshes);
  expect(shown()).toEqual(['A/x.md', 'b.md']);
  expect(reasons).toEqual(['hidden', 'hidden']);
  stop();
});

test('paths have one form, and a short one for menus', () => {
  expect([cleanVaultPath(' ./A\\B//c.md '), cleanVaultPath(5)]).toEqual(['A/B/c.md', '']);
  expect(shortPathLabel('x'.repeat(60))).toBe(`…${'x'.repeat(47)}`);
  expect(shortPathLabel(`${'x'.repeat(50)}/b/c/d.md`)).toBe('…/c/d.md');
  expect(sortPathsByDepth(['Z', 'A/B', 'B'])).toEqual(['B', 'Z', 'A/B']);
});
