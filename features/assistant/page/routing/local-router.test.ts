import { expect, test, vi } from 'vitest';
import type { DecisionRecord } from '#base/common/decisions.ts';
import { createLocalRouter, type LocalRouteResult, loadLocalRouterModel } from './local-router.ts';
import { routeChatMessage } from './route.ts';
import { charWordNgrams } from './text-features.ts';

const NO_WRITING = { create: 0.1, page: 0, code: 0, vault: 0.2 };

async function route(text: string, predicted: Partial<LocalRouteResult> | null) {
  const records: DecisionRecord[] = [];
  const result = { route: 'chat', p: 0.85, probs: {}, caps: [], capProbs: NO_WRITING };
  const routed = await routeChatMessage(text, {
    mentions: [],
    titles: null,
    classify: async () => 'vault',
    predict: async () => predicted && { ...result, ...predicted },
    journal: (record) => records.push(record),
  });
  await vi.waitFor(() => expect(records).toHaveLength(predicted ? 1 : 0));
  return { routed, record: records[0] };
}

test.each([
  ['sure', { p: 0.93, caps: ['vault'] }, 'chat:local-router', 'engine'],
  ['sure of something to write', { route: 'create', p: 0.99 }, 'vault:llm-classifier', 'llm'],
  ['sure that it is a question', { probs: { chat: 0.5, vault: 0.5 } }, 'vault:one-read', 'engine'],
  [
    'afraid that something is to be written',
    { probs: { chat: 0.9, vault: 0.1 }, capProbs: { create: 0.5 } },
    ...(['vault:llm-classifier', 'llm'] as const),
  ],
])('a router that is %s', async (_case, predicted, outcome, verdictSource) => {
  const { routed, record } = await route('Berlin, mardi, avec Ana', predicted);
  expect(record).toMatchObject({ outcome, meta: { verdictSource } });
  expect(record?.mode).toBeUndefined();
  expect(routed.decideId).toBe(record?.id);
});

test('what the words tell leaves one record that says what the router would have done', async () => {
  const { routed, record } = await route('merci Kivo !', { route: 'vault', p: 0.95 });
  expect(routed).toMatchObject({ route: 'chat', why: 'chat-marker' });
  expect(record).toMatchObject({
    mode: 'shadow',
    eligible: true,
    accepted: false,
    choice: 'vault',
    outcome: 'chat:chat-marker',
    meta: { verdictSource: 'rules' },
  });
  await route('merci Kivo !', null);
  const commanded = await route('/page Un bilan', {});
  expect(commanded.record).toMatchObject({ outcome: 'page', meta: { text: '/page Un bilan' } });
});

test('runs of letters stay within a word', () => {
  expect(charWordNgrams('A', 2, 4)).toEqual([' a', 'a ', ' a ']);
  expect(charWordNgrams('é 🐋', 3, 3)).toEqual([' é ', ' 🐋 ']);
});

test.each([
  ['Combien de temps faut-il cuire un œuf ?', 'chat'],
  ['Quel était le numéro du plombier ?', 'vault'],
  ['What did we agree on with the landlord?', 'vault'],
  ['¿Cuánto mide la torre Eiffel?', 'chat'],
  ['Ajoute du lait à la liste', 'create'],
  ['', expect.any(String)],
])('the trained router takes "%s" for %s', async (text, expected) => {
  expect((await createLocalRouter()(text))?.route).toEqual(expected);
});

test('a model that could not be loaded is loaded again', async () => {
  vi.spyOn(console, 'warn').mockReturnValue();
  const load = vi.fn(loadLocalRouterModel).mockRejectedValueOnce(new Error('gone'));
  const predict = createLocalRouter(load);
  expect(await predict('merci')).toBeNull();
  expect(await predict('merci')).toMatchObject({ route: 'chat' });
});
