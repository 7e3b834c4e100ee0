import { afterEach, expect, test } from 'vitest';
import { tellPage } from '#base/page/page-events.ts';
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
  tellPage('orvane:note-renamed', { oldPath: 'A', newPath: 'C/A', kind: 'folder' });
  expect(operations.getRecents()).toEqual(['AB/k.md', 'C/A/n.md']);
});
