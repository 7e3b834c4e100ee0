/*
 * Checks the weights of terms and the gate that lets a note be shown, using the real limits. The
 * gate's cases start from signals that speak for nothing and change only a few, often with a pair
 * just on and just under a threshold.
 */
import { expect, test } from 'vitest';
import { SEARCH_LIMITS } from './limits.ts';
import { idf, passesRelevance, queryTermWeight, weightedCoverage } from './relevance.ts';

test('rare words weigh more, and unknown ones half as much', () => {
  // One note of 100 gives ln(1 + 99.5 / 1.5) = ln 67.33. With no notes at all both counts are
  // raised to 1, which gives ln(1 + 0.5 / 1.5).
  expect(idf(100, 1)).toBeCloseTo(4.2097, 4);
  expect(idf(100, 50)).toBeCloseTo(Math.log(2), 4);
  expect(idf(0, 0)).toBeCloseTo(0.2877, 4);
  expect(queryTermWeight(100, 0)).toBeCloseTo(2.1048, 4);
  const terms = [
    { term: 'rare', idf: idf(100, 2) },
    { term: 'common', idf: idf(100, 40) },
  ];
  // The weights are about 3.70 and 0.91, so the rare word alone covers 3.70 / 4.61. Credits are
  // held between 0 and 1: 3 counts as 1, and -1 as 0.
  expect(weightedCoverage(terms, new Map([['rare', 3]]))).toBeCloseTo(0.8, 1);
  expect(weightedCoverage(terms, new Map([['common', 1]]))).toBeCloseTo(0.2, 1);
  expect(weightedCoverage(terms, new Map([['common', -1]]))).toBe(0);
  expect(weightedCoverage([], new Map())).toBe(0);
});

const nothing = {
  coverage: 0,
  titleMatch: false,
  clearLexicalWinner: false,
  queryTermCount: 2,
  knownShare: 1,
  matchedTerms: 0,
  termInTitle: false,
};

test.each([
  ['its name', { titleMatch: true }, true],
  ['a clear lead', { clearLexicalWinner: true, coverage: 0.25 }, true],
  ['a lead on hardly anything', { clearLexicalWinner: true, coverage: 0.24 }, false],
  ['its meaning', { cosine: 0.38 }, true],
  ['a faint meaning', { cosine: 0.37 }, false],
  ['one word of two', { coverage: 0.8, matchedTerms: 1 }, false],
  ['one word that names it', { coverage: 0.8, matchedTerms: 1, termInTitle: true }, true],
  ['the only word', { coverage: 0.5, matchedTerms: 1, queryTermCount: 1 }, true],
  ['a third of a long question', { coverage: 0.34, matchedTerms: 2, queryTermCount: 5 }, true],
  [
    'a third of a long question that the vault hardly knows',
    { coverage: 0.34, matchedTerms: 2, queryTermCount: 5, knownShare: 0.6 },
    false,
  ],
])('%s speaks for a note', (_case, signals, passes) => {
  expect(passesRelevance({ ...nothing, ...signals }, SEARCH_LIMITS)).toBe(passes);
});
