/*
 * Checks the guess for a link at both ends of its range.
 */
import { expect, test } from 'vitest';
import { type LinkFacts, linkAcceptRecord } from './acceptance.ts';

const facts: LinkFacts = {
  score: 0.9,
  hasReason: true,
  resolved: true,
  sameFolder: false,
  rank: 0,
  groupSize: 1,
  srcDegree: 0,
};

// 0.9 + 0.1 is capped at 0.98; 0.4 - 0.25 - 0.2 is raised to 0.02, so the rejection gets 0.98.
test.each([
  ['a close note', facts, 'accepted', 0.98],
  [
    'an unknown name far down',
    { ...facts, score: null, hasReason: false, resolved: false, rank: 5 },
    'rejected',
    0.98,
  ],
])('%s is expected to be %s', (_case, facts, choice, p) => {
  const record = linkAcceptRecord(facts, 0);
  expect([record.choice, record.p, record.accepted]).toEqual([choice, p, false]);
});
