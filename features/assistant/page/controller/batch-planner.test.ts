import { expect, test, vi } from 'vitest';
import { batchErrorMessage } from '../cards/batch-errors.ts';
import type { PageMaker } from '../studio/artifact-deps.ts';
import { planCreationBatch } from './batch-planner.ts';

test('a note that exists already is named before any text is written', async () => {
  const items = ['Lait', 'Café'].map((title) => ({ kind: 'note', title, brief: 'Court.' }));
  const complete = vi.fn(async () => JSON.stringify(items));
  const plan = planCreationBatch(
    {
      ...({ question: 'Crée deux notes', lang: 'fr', role: null } as const),
      ...{ mentions: [], surroundings: [], given: [] },
    },
    {
      vaultId: () => '/vault',
      titles: null,
      complete,
      page: {} as PageMaker,
      readNote: async (path) => (path === 'Savoir/Café.md' ? 'Déjà là.' : null),
      hasPage: async () => false,
      noteFolder: async () => 'Savoir',
      shouldStop: () => false,
    },
  );
  const { message } = await plan.then(
    () => new Error('none'),
    (error: Error) => error,
  );
  expect(batchErrorMessage(message, 'en')).toContain('“Café” exists');
  expect(complete).toHaveBeenCalledOnce();
});
