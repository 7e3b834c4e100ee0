/*
 * Checks the grouping and order of known universes on one mixed list.
 */
import { expect, test } from 'vitest';
import { groupUniverses } from './known.ts';

test('universes stand where one looks for them, the latest first, without the active one', () => {
  const dir = '/home/u/Documents/ORVANE';
  const universe = (absPath: string, times = {}) => ({
    name: absPath.split('/').at(-1)!,
    absPath,
    ...times,
  });
  // Both folders end in a slash although the listed paths do not.
  const { inParent, elsewhere } = groupUniverses(
    [
      universe(`${dir}/B`),
      universe(`${dir}/A`, { addedAt: 9 }),
      universe(`${dir}/Travail`, { lastOpenedAt: 1 }),
      universe(`${dir}/Active`, { lastOpenedAt: 2 }),
      universe('/media/disk/Notes', { lastOpenedAt: 3 }),
      universe('/media/disk/New', { addedAt: 4 }),
    ],
    `${dir}/Active/`,
    `${dir}/`,
  );
  // B and A were never opened, so the name decides; addedAt counts only elsewhere, where New (4)
  // precedes Notes (3).
  expect(inParent.map(({ name }) => name)).toEqual(['Travail', 'A', 'B']);
  expect(elsewhere.map(({ name }) => name)).toEqual(['New', 'Notes']);
});
