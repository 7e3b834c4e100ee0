import { afterEach, expect, test } from 'vitest';
import { writeStoredJson } from '#base/page/storage/index.ts';
import { createVaultOps } from './note-operations.ts';

afterEach(() => writeStoredJson('QUICK_SWITCHER_RECENTS', []));

test('recent notes are still found after their folder moved', () => {
  const operations = createVaultOps({
    listIds: () => [],
    getNode: () => undefined,
    toast: () => {},
    onGraphMutate: () => {},
  });
  for (const path of ['A/n.md', 'AB/k.md']) operations.pushRecent(path);
  const detail = { oldPath: 'A', newPath: 'C/A', kind: 'folder' };
  window.dispatchEvent(new CustomEvent('orvane:note-renamed', { detail }));
  expect(operations.getRecents()).toEqual(['AB/k.md', 'C/A/n.md']);
});
