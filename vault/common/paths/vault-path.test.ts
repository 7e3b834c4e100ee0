import { expect, test } from 'vitest';
import { pathAndFolders, relJoin, toVaultRel, vaultRel } from './vault-path.ts';

test.each([
  ['', 'b.md'],
  ['.', 'b.md'],
  ['./', 'b.md'],
  ['/', 'b.md'],
  ['A/', 'A/b.md'],
  ['A\\', 'A/b.md'],
  ['A/B', 'A/B/b.md'],
])('b.md in folder %j is %s', (folder, path) => {
  expect(relJoin(folder, 'b.md')).toBe(path);
});

test('pieces and paths from outside take the same form', () => {
  expect(vaultRel('/A/', '', '//', 'b.md')).toBe('A/b.md');
  expect(toVaultRel('A\\B//c.md')).toBe('A/B/c.md');
});

test('a path lies in each folder above it', () => {
  expect(pathAndFolders('A/B/c.md')).toEqual(['A', 'A/B', 'A/B/c.md']);
});
