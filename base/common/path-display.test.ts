import { expect, test } from 'vitest';
import { ellipsizeMiddle, pathBaseName, shortenHomePath } from './path-display.ts';

test.each([
  ['/home/ada/Notes/', 'Notes'],
  ['C:\\Users\\Ada\\Notes', 'Notes'],
  ['/', '/'],
])('%s is called %s', (path, name) => {
  expect(pathBaseName(path)).toBe(name);
});

test.each([
  ['a folder at home', '/home/ada/Notes', '/home/ada/Documents/ORVANE', '~/Notes'],
  ['home itself', '/home/ada', '/home/ada/Documents/ORVANE', '~'],
  ['a home that only begins alike', '/home/adam/Notes', '/home/ada/Documents/ORVANE', undefined],
  ['universes elsewhere', '/home/ada/Notes', '/data/universes', undefined],
  ['universes at the root of the disk', '/Notes', '/Documents/ORVANE', undefined],
])('the path of %s', (_case, path, universesDir, shown = path) => {
  expect(shortenHomePath(path, universesDir)).toBe(shown);
});

test('a long path loses its middle', () => {
  const path = 'a'.repeat(40) + 'b'.repeat(40);
  expect(ellipsizeMiddle(path)).toBe(`${'a'.repeat(26)}…${'b'.repeat(25)}`);
  expect(ellipsizeMiddle('a/b')).toBe('a/b');
});
