import { expect, test } from 'vitest';
import { settleDeletedNotes } from '#vault/common/tensions.ts';
import { readContradictionList, saveContradictions } from '#vault/page/tensions.ts';
import { createTensionsPanel } from './panel.ts';

test('an open list no longer asks about a pair once one of its notes is deleted', () => {
  globalThis.orvane = {
    vault: { readSafe: async () => null },
  } as unknown as typeof globalThis.orvane;
  const [a, b] = ['a.md', 'b.md'] as const;
  saveContradictions([{ a, b, reason: '380 €, 420 €', detectedAt: 1, resolved: false }]);
  const { open } = createTensionsPanel({
    openNote() {},
    openPairSideBySide() {},
    createNote: async () => null,
    scan: async () => 0,
  });
  open();
  const cards = document.getElementsByClassName('tn-card');
  expect(cards).toHaveLength(1);
  saveContradictions(settleDeletedNotes(readContradictionList(), { added: [], removed: [a] }));
  expect(cards).toHaveLength(0);
});
