import { expect, test, vi } from 'vitest';
import type { LocalRouterModel } from '../routing/local-router.ts';
import { createOneHeadsPredictor, isOneHeadsModel, type OneHeadsModel } from './one-heads.ts';

const features = { ngram: [2, 2], vocab: { ' r': 0, ' b': 1 }, idf: [1, 1] };
const base = { features } as unknown as LocalRouterModel;
const heads: OneHeadsModel = {
  task: 'one-heads',
  version: 4,
  base: { engine: 'tfidf-v3', dims: 2 },
  act: 0.8,
  effort: {
    labels: ['E1', 'E4'],
    b: [0, 0],
    temperature: 1,
    W: [
      [0, 4],
      [4, 0],
    ],
  },
  difficulty: { W: [3, -3], b: 0, platt: [1, 0] },
};

test.each([
  ['rapport', 'E4', 'high'],
  ['bonjour', 'E1', 'low'],
])('"%s" is guessed to deserve %s', async (text, level, label) => {
  const predict = createOneHeadsPredictor({
    loadHeads: async () => heads,
    loadBase: async () => base,
  });
  expect(await predict(text)).toMatchObject({ effort: { level }, difficulty: { label } });
});

test('without its weights nothing is guessed, and that is told once', async () => {
  const warn = vi.fn();
  const predict = createOneHeadsPredictor({ warn });
  expect([await predict('a'), await predict('b')]).toEqual([null, null]);
  expect(warn).toHaveBeenCalledOnce();
});

test.each([
  ['as it should be', {}, true],
  ['with an unknown level', { effort: { ...heads.effort, labels: ['E1', 'E9'] } }, false],
  ['for another base', { base: { dims: 3 } }, false],
])('a model %s', (_case, changes, expected) => {
  expect(isOneHeadsModel({ ...heads, ...changes })).toBe(expected);
});
