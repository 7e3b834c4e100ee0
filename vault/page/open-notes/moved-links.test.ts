import { expect, test, vi } from 'vitest';
import { takeLinksBack } from './moved-links.ts';

test('links go back also where the history has forgotten or lost track of a change', async () => {
  const entries = ['known', 'forgotten', 'edited'].map((id) => ({
    ...{ id, paths: [`${id}.md`], reason: 'follows:m' },
  }));
  const undoWrite = async (id: string) => {
    if (id === 'forgotten') throw new Error('UNDO_NOT_FOUND');
    if (id === 'edited') throw new Error('UNDO_CONFLICT');
  };
  vi.stubGlobal('orvane', { vault: { undoWrite, writeHistory: async () => entries } });
  expect(await takeLinksBack('M', [{ from: 'a.md', to: 'b.md' }])).toEqual(['known.md']);
  vi.unstubAllGlobals();
});
