import { afterEach, expect, test } from 'vitest';
import { ficheCandidateNotes } from './start.ts';

afterEach(() => {
  globalThis.orvane = undefined;
});

test('cards are made of what the user wrote, and not of what came with the application', async () => {
  const paths = [
    'Orvane — Guide/01 Start.md',
    '02. Projects/_Model — Projects.md',
    '02. Projects/Bowls.md',
  ];
  const recentMtimes = async () => paths.map((path) => ({ path, mtime: 1, size: 1 }));
  globalThis.orvane = { vault: { recentMtimes } };
  expect((await ficheCandidateNotes()).map(({ path }) => path)).toEqual(['02. Projects/Bowls.md']);
});
