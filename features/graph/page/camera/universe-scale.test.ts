import { afterEach, expect, test, vi } from 'vitest';
import {
  cameraLimits,
  fitCameraToNodes,
  onUniverseScale,
  setUniverseScale,
} from './universe-scale.ts';

afterEach(() => setUniverseScale(1));

test.each([
  ['nothing', [], 1],
  ['a note on the sphere', [[620, 0, 0]], 1],
  ['notes all around it', [...corners(620)], 1.357],
  ['a note far above', [[0, 2000, 0]], 4.376],
] as const)('the camera stands where it sees %s', (_case, points, scale) => {
  expect(fitCameraToNodes(points, 50, 1.6)).toBeCloseTo(scale, 3);
});

test('what follows the scale hears of changes only', () => {
  const heard = vi.fn();
  const stop = onUniverseScale(heard);
  for (const scale of [0.5, Number.NaN, 2, 2]) setUniverseScale(scale);
  stop();
  setUniverseScale(3);
  expect(heard.mock.calls.map(([size]) => size.scale)).toEqual([1, 2]);
});

test('a large universe is never cut off behind', () => {
  const { maxDistance, far } = cameraLimits({ scale: 2, outermost: 1400 });
  expect(maxDistance).toBeCloseTo(3013.7, 1);
  expect(far).toBeGreaterThan(maxDistance + 1400);
  expect(cameraLimits({ scale: 1, outermost: 620 })).toEqual({ maxDistance: 1800, far: 4000 });
});

function corners(r: number) {
  return [
    [r, 0, 0],
    [-r, 0, 0],
    [0, r, 0],
    [0, -r, 0],
    [0, 0, r],
    [0, 0, -r],
  ] as const;
}
