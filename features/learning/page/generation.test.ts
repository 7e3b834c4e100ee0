import { expect, test, vi } from 'vitest';
import { generateFlashcards } from './generation.ts';

test('a model that writes nothing has failed: the note may well give cards', async () => {
  const onError = vi.fn();
  const note = { path: 'Cactus.md', title: 'Cactus', content: 'Water it once a month.' };
  expect(await generateFlashcards(note, { complete: async () => '', onError })).toEqual([]);
  expect(onError).toHaveBeenCalledWith(expect.objectContaining({ code: 'empty_response' }));
});
