import { expect, test } from 'vitest';
import type { EffortOutcome } from '../loop/tool-loop.ts';
import { turnOutcomeVerdict } from './records.ts';

const outcome: EffortOutcome = {
  level: 'E4',
  plan: 'full-loop',
  reanswered: false,
  isFast: false,
  timedOut: false,
  escalations: [
    { from: 'E2', to: 'E3', signal: 'no-material' },
    { from: 'E3', to: 'E4', signal: 'check-failed' },
  ],
  defects: [],
  passed: true,
};

test.each<[string, EffortOutcome | undefined, object]>([
  ['without a plan', undefined, {}],
  [
    'that needed more thought',
    outcome,
    { citationsClean: true, effort: { chosen: 'E2', finished: 'E4' } },
  ],
  [
    'that quotes what no note says',
    { ...outcome, defects: ['citation-flagged'], passed: false },
    { citationsClean: false },
  ],
])('the numbers of a turn %s', (_case, outcome, numbers) => {
  expect(turnOutcomeVerdict({ first: null, total: 900 }, outcome)).toEqual({
    totalMs: 900,
    ...numbers,
  });
});
