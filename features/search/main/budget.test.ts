/*
 * Runs searchBudget against providers that are missing, silent, failing or partly wrong, and
 * expects a whole budget with the usable values laid over the defaults. The provider is module
 * state, so it is taken away after each case.
 */
import { afterEach, expect, test } from 'vitest';
import { DEFAULT_SEARCH_BUDGET, searchBudget, setSearchBudgetProvider } from './budget.ts';

afterEach(() => setSearchBudgetProvider());

// Deadlines keep their fraction, so 400.5 stays, while 7.5 passages round to 8. The text '50' is
// no finite number, as Number.isFinite converts nothing, and the default of 25 holds.
test.each([
  ['no provider', undefined, {}],
  ['a provider that gives nothing', () => undefined, {}],
  [
    'a provider that fails',
    () => {
      throw new Error();
    },
    {},
  ],
  ['a part of the budget', () => ({ vectorDeadlineMs: 400.5 }), { vectorDeadlineMs: 400.5 }],
  ['an unknown size', () => ({ reranker: 'large' as 'base' }), {}],
  ['amounts below one', () => ({ indexBatch: 0.4, rerankTopN: -3 }), { indexBatch: 0 }],
  ['a text', () => ({ indexBatch: '50' as unknown as number }), {}],
  ['halves', () => ({ rerankTopN: 7.5 }), { rerankTopN: 8 }],
])('%s leaves a complete budget', (_case, provider, expected) => {
  setSearchBudgetProvider(provider);
  expect(searchBudget()).toEqual({ ...DEFAULT_SEARCH_BUDGET, ...expected });
});
