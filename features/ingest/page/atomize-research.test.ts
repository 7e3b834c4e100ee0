/*
 * Runs atomizeResearch against a fake window that records the context of each write, and checks
 * that the note quoted inside the question comes back as the madeFrom of the first one.
 */
import { expect, onTestFinished, test } from 'vitest';
import { noteHandOff } from '#features/thinking/common/hand-off.ts';
import type { WriteContext } from '#vault/common/registry/write-context.ts';
import { atomizeResearch } from './atomize-research.ts';
import { openFakeWindow } from './run/testing.ts';

test('what was looked for on the web for a note is as private as the note', async () => {
  const writes: WriteContext[] = [];
  openFakeWindow({
    files: new Map(),
    answer: () => undefined,
    code: () => 'no_key',
    onWritten: (_path, by) => void writes.push(by),
  });
  onTestFinished(() => void (globalThis.orvane = undefined));
  const note = { title: 'Paul', path: 'Journal/Paul.md', text: 'Er geht im Juni.' };
  const chunks = [{ text: 'Eine Kündigung braucht Papier.' }];
  const page = { id: 's', status: 'read', url: 'https://a.example/', title: 'Recht', chunks };
  await atomizeResearch(
    {
      researchId: 'r',
      question: `Such im Netz.\n\n${noteHandOff(note)}`,
      sources: [{ ...page, queryIds: ['q'], claims: [] }],
      queries: [{ id: 'q', query: 'Paul Kündigung Juni' }],
    },
    { auto: { complete: async () => '' }, learnNotes() {} },
  );
  // Only the question carries the path, put there by noteHandOff; neither the query nor the source
  // names it. With no write at all the left side is undefined, and the comparison fails.
  expect(writes[0]?.madeFrom).toEqual([note.path]);
});
