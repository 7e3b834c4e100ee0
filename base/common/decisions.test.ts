import { expect, test } from 'vitest';
import { buildDecisionRecord, decisionModes } from './decisions.ts';

const decision = { task: 'link-accept', engine: 'e1', choice: 'yes', threshold: 0.9 } as const;

test.each([
  ['sure enough', { p: 0.95 }, { accepted: true }],
  ['in doubt', { p: 0.5 }, { accepted: false }],
  ['without a figure', { p: Number.NaN }, { accepted: false }],
  ['not allowed to', { p: 1, admissible: ['no'] }, { accepted: false }],
  [
    'only watching',
    { p: 0.95, mode: 'shadow' },
    { accepted: false, mode: 'shadow', eligible: true },
  ],
] as const)('an engine that is %s decides so', (_case, details, expected) => {
  const { id, ...record } = buildDecisionRecord({ ...decision, ...details }, 5);
  expect(id).toMatch(/^d_[0-9a-f]{16}$/);
  const { task, engine, choice, threshold } = decision;
  const { p } = details;
  const common = { v: 1, ts: 5, task, engine, choice, threshold, p, verdict: null };
  expect(record).toEqual({ ...common, ...expected });
});

test('only the exact word "auto" lets an engine act', () => {
  const settings = { kivo: { decide: { route: { mode: 'AUTO' }, effort: { mode: 'auto' } } } };
  expect(decisionModes(settings)).toMatchObject({ route: 'shadow', effort: 'auto' });
  expect(decisionModes(null).answerCheck).toBe('shadow');
});
