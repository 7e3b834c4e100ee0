import { expect, test } from 'vitest';
import { getFlashcardDeck } from '#features/learning/page/decks.ts';
import { applyProposal } from './apply.ts';
import { executeToolCall } from './executor.ts';
import type { ToolSet } from './tool-set.ts';

test('cards from a note join its deck after a yes, behind those that it has', async () => {
  const tools = {
    readNote: async (path) => (path === 'Gares.md' ? 'Chaque gare avait deux horloges.' : null),
    complete: async () => '[{"front":"Combien d’horloges ?","back":"Deux"}]',
  } as Partial<ToolSet> as ToolSet;
  const harness = { vaultRoot: '/v', approvedWrites: [], sandbox: false, webAllowed: false };
  const propose = (path: string) =>
    executeToolCall({ tool: 'propose_flashcards', params: { path, count: 3 } }, harness, tools);
  const cards = () => getFlashcardDeck('kivo-chat:Gares.md')?.cards;

  const outcome = await propose('Gares.md');
  if (outcome.status !== 'proposal') throw new Error(JSON.stringify(outcome));
  expect(outcome.proposal.preview).toBe('1. Combien d’horloges ?\n   → Deux');
  expect(cards()).toBeUndefined();
  for (const count of [1, 2]) {
    expect(await applyProposal(outcome.proposal, tools)).toMatchObject({ ok: true });
    expect(cards()).toHaveLength(count);
  }
  expect(cards()?.[1]).toMatchObject({ index: 1, source: 'Gares.md' });
  expect(await propose('Rien.md')).toMatchObject({ error: expect.stringMatching(/^not_found:/) });
});
