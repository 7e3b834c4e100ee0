import { expect, test } from 'vitest';
import type { IngestWriteOutcome } from './checkpoint.ts';
import { canGoOn, IDLE_RUN, type IngestRun } from './run.ts';

const counts = { unread: 0, unwritten: 0, unplanned: 0, failed: 0 };
const WRITTEN = { ...counts, notices: [] as string[] } as IngestWriteOutcome;
const UNREAD = { ...WRITTEN, unread: 1 };
const UNKEPT = { ...WRITTEN, failed: 1, notices: ['checkpoint-failed'] };

test.each<[string, Partial<IngestRun>, boolean]>([
  ['stopped before anything was read', { status: 'error', isStopped: true }, true],
  ['without any idea', { status: 'error' }, false],
  ['of a few words', { status: 'done' }, false],
  ['of which all is written', { status: 'done', outcome: WRITTEN }, false],
  ['of which a passage is unread', { status: 'done', outcome: UNREAD }, true],
  ['of which only this window knows', { status: 'error', outcome: UNKEPT }, false],
  ['stopped before it was kept', { status: 'error', isStopped: true, outcome: UNKEPT }, true],
])('a source %s: whether it goes on is %s', (_case, run, goesOn) => {
  expect(canGoOn({ ...IDLE_RUN, ...run })).toBe(goesOn);
});
