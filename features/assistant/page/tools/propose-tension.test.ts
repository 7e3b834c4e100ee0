import { expect, test } from 'vitest';
import { applyProposal } from './apply.ts';
import { executeToolCall } from './executor.ts';
import type { ToolSet } from './tool-set.ts';

test('two notes that contradict each other get one note, after a yes', async () => {
  const notes = new Map([
    ['Idées/Vite.md', 'Il faut aller vite.'],
    ['Soin.md', 'Il faut du soin.'],
  ]);
  const tools = {
    readNote: async (path) => notes.get(path) ?? null,
    async writeNote(path, content) {
      notes.set(path, content);
      return {};
    },
  } as Partial<ToolSet> as ToolSet;
  const harness = { vaultRoot: '/v', approvedWrites: [], sandbox: false, webAllowed: false };
  const propose = (a: string, b: string) =>
    executeToolCall({ tool: 'propose_tension_note', params: { a, b } }, harness, tools);

  const outcome = await propose('Idées/Vite.md', 'Soin.md');
  if (outcome.status !== 'proposal') throw new Error('not proposed');
  expect(notes.size).toBe(2);
  expect(await applyProposal(outcome.proposal, tools)).toMatchObject({ ok: true });
  expect(notes.get('Idées/Tension — Vite ↔ Soin.md')).toBe(
    'Tension : [[Vite]] ↔ [[Soin]]\n\nRésolution :\n-\n\nSources :\n- [[Idées/Vite.md|Vite]]\n- [[Soin.md|Soin]]\n',
  );
  expect(await propose('Idées/Vite.md', 'Soin.md')).toMatchObject({
    error: expect.stringMatching(/^already_exists:/),
  });
  expect(await propose('Soin.md', 'Rien.md')).toMatchObject({
    error: expect.stringMatching(/^not_found:Rien/),
  });
});
