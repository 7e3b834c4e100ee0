import { expect, test } from 'vitest';
import {
  addTurnUsage,
  emptyTurnBudget,
  modelPrice,
  type TurnBudget,
  withinTurnBudget,
} from './turn-budget.ts';

const PRICE = { inPer1M: 1, outPer1M: 10 };
/** The next call is estimated at 2,000 tokens in and 1,200 out: 0.014 dollars. */
const answered = addTurnUsage(
  emptyTurnBudget(),
  { prompt_tokens: 2000, output_tokens: 1000 },
  PRICE,
  { promptChars: 7000 },
);

test('a turn adds up what its calls cost', () => {
  expect(answered).toEqual({
    usd: 0.012,
    tokens: 3000,
    unknownPrice: false,
    lastPromptChars: 7000,
    lastAnswerTokens: 1000,
  });
  expect(addTurnUsage(answered, { input_tokens: 5, prompt_tokens: 0 }, null)).toEqual({
    ...answered,
    tokens: 3005,
    unknownPrice: true,
  });
});

test.each<[string, Partial<TurnBudget>, typeof PRICE | null, 'strong' | 'retry', boolean]>([
  ['a retry that just fits', { usd: 0.036 }, PRICE, 'retry', true],
  ['a retry over the budget', { usd: 0.0361 }, PRICE, 'retry', false],
  ['a retry of unknown price', { tokens: 56_800 }, null, 'retry', true],
  ['too many tokens of unknown price', { tokens: 56_801 }, null, 'retry', false],
  ['too many tokens, some unpriced', { tokens: 56_801, unknownPrice: true }, PRICE, 'retry', false],
  ['any number of priced tokens', { tokens: 1e6 }, PRICE, 'retry', true],
  ['a strong model of unknown price', {}, null, 'strong', false],
  ['a strong model that fits', {}, PRICE, 'strong', true],
  ['a strong model too dear by itself', { usd: 0 }, { inPer1M: 1, outPer1M: 33 }, 'strong', false],
])('%s', (_case, spent, price, kind, expected) => {
  expect(withinTurnBudget({ ...answered, ...spent }, price, kind)).toBe(expected);
});

test('a price is known, free or unknown', () => {
  const models = {
    a: { provider: 'openai', model: 'gpt', priceInPer1M: 1, priceOutPer1M: 2 },
    b: { provider: 'glm', model: 'glm', priceInPer1M: 1 },
  };
  const priceOf = (provider: string, model: string) =>
    modelPrice(models, { provider, model }, (id) => id === 'qwen-local');
  expect(priceOf('openai', 'gpt')).toEqual({ inPer1M: 1, outPer1M: 2 });
  expect(priceOf('qwen-local', 'x')).toEqual({ inPer1M: 0, outPer1M: 0 });
  expect([priceOf('glm', 'glm'), priceOf('openai', 'x')]).toEqual([null, null]);
});
