import { afterEach, expect, test } from 'vitest';
import type { RecallServices } from '../recall/services.ts';
import { createDailyResurface } from './ritual.ts';
import { noStats, saveRitualSession } from './saved.ts';

afterEach(() => localStorage.clear());

test('by itself, the ritual stays away until it has a card', async () => {
  const ritual = createDailyResurface({
    sources: { nodes: [], nodeById: new Map() },
    recall: {} as RecallServices,
    openNote: () => {},
    openReview: () => {},
  });
  expect(await ritual.showIfAny()).toBe(false);
  expect(ritual.isOpen()).toBe(false);
  expect(localStorage).toHaveLength(0); // no ritual took place

  const card = {
    ...({ kind: 'past-self', empty: false, notePath: 'a.md', noteTitle: 'a' } as const),
    ...{ ageDays: 90, excerpt: '' },
  };
  saveRitualSession({
    ...{ dateKey: new Date().toLocaleDateString('sv'), cards: [card], idx: 0, stats: noStats() },
    ...{ phase: 'resurface', elapsedMs: 0, daysSinceLastResurface: 0 },
  });
  expect(await ritual.showIfAny()).toBe(true);
  expect(ritual.isOpen()).toBe(true);
  ritual.hide();
});
