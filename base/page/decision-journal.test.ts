import { beforeEach, expect, test } from 'vitest';
import { buildDecisionRecord, type DecisionTask } from '../common/decisions.ts';
import {
  annotateDecision,
  logDecision,
  readDecisionJournal,
  settleDecision,
} from './decision-journal.ts';
import { writeStoredJson } from './storage/index.ts';

beforeEach(() => localStorage.clear());

function decide(id: string, task: DecisionTask = 'link-accept') {
  const details = { engine: 'e1', choice: 'yes', p: 1, threshold: 0.9, meta: { a: 1 } };
  return buildDecisionRecord({ id, task, ...details }, 5);
}

test('a decision is settled once, and keeps its details', () => {
  logDecision(decide('d_1'));
  expect(annotateDecision('d_1', { b: 2 })).toBe(true);
  expect(settleDecision('d_1', 'accepted', { meta: { c: 3 }, now: 7 })).toBe(true);
  expect(settleDecision('d_1', 'rejected')).toBe(false);
  expect(settleDecision('d_2', 'accepted')).toBe(false);
  expect(readDecisionJournal()).toEqual([
    { ...decide('d_1'), meta: { a: 1, b: 2, c: 3 }, verdict: 'accepted', verdictTs: 7 },
  ]);
});

test('a busy task loses its oldest decisions, and no other task does', () => {
  const busy = Array.from({ length: 400 }, (_, index) => decide(`d_${index}`));
  writeStoredJson('DECISION_JOURNAL', [decide('d_other', 'answer-check'), ...busy]);
  logDecision(decide('d_new'));
  const ids = readDecisionJournal().map(({ id }) => id);
  expect([ids.length, ids[0], ids[1], ids.at(-1)]).toEqual([401, 'd_other', 'd_1', 'd_new']);
});

test('a broken journal starts anew', () => {
  localStorage.setItem('orvane.decide.journal.v1', '{"no":"list"}');
  logDecision(decide('d_1'));
  expect(readDecisionJournal()).toHaveLength(1);
});
