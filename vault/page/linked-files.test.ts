import { afterEach, expect, test } from 'vitest';
import { findLinkedFile } from './linked-files.ts';

afterEach(() => {
  globalThis.orvane = undefined;
});

test.each([
  ['Contract.pdf', 'Clients/Contract.pdf'],
  ['Contract.pdf#page=2', 'Clients/Contract.pdf'],
  ['photo.png', 'Assets/photo.png'],
  ['Assets/photo.png', 'Assets/photo.png'],
  ['Missing.pdf', undefined],
  ['Node.js', undefined],
])('a note in "Clients" that links %s means %s', async (target, path) => {
  const files = ['Assets/photo.png', 'Clients/Contract.pdf', 'Old/Contract.pdf', 'Clients/Node.js'];
  globalThis.orvane = {
    vault: {
      exists: async (path: string) => files.includes(path),
      assets: async () => ({ assets: files, ready: true }),
    },
  };
  expect(await findLinkedFile(target, 'Clients/Dupont.md')).toBe(path);
});
