// Finishes one long computation in short slices while the page has nothing else to do.

import { onPageEvent } from './page-events.ts';
import { tenths } from './timeline.ts';

export interface IdleJob {
  readonly done: boolean;
  /** Works for about `budgetMs` and answers whether all is done. */
  advance(budgetMs: number): boolean;
  /** Does all that is left at once. */
  finish(): void;
}

const SLICE_MS = 24;
const TIMEOUT_MS = 3000;

let pending: { job: IdleJob; onSettled(): void } | undefined;
let cancelSlice: (() => void) | undefined;
let followsMode = false;
let spentMs = 0;
let settledAt = 0;

/**
 * Takes the job, in place of one that still waits; `kickIdleRunner` starts it. Whoever leaves the
 * hub needs the result at once, so it is finished then. Answers what gives the job up.
 */
export function runWhenIdle(job: IdleJob, onSettled: () => void): () => void {
  if (job.done) {
    onSettled();
    return () => {};
  }
  const mine = { job, onSettled };
  pending = mine;
  if (!followsMode) {
    followsMode = true;
    onPageEvent('orvane:mode-change', ({ mode }) => {
      if (mode !== 'hub') finishIdleRunNow();
    });
  }
  return () => {
    if (pending === mine) pending = undefined;
  };
}

export function kickIdleRunner(): void {
  if (!pending || cancelSlice) return;
  if (typeof requestIdleCallback === 'function') {
    const handle = requestIdleCallback(runSlice, { timeout: TIMEOUT_MS });
    cancelSlice = () => cancelIdleCallback(handle);
  } else {
    const handle = setTimeout(runSlice, 0);
    cancelSlice = () => clearTimeout(handle);
  }
}

export function finishIdleRunNow(): void {
  if (!pending) return;
  const { job } = pending;
  measure(() => job.finish());
  settle();
}

export function idleRunnerStats() {
  return { spentMs: tenths(spentMs), settledAt: tenths(settledAt), pending: pending !== undefined };
}

function runSlice(deadline?: IdleDeadline): void {
  cancelSlice = undefined;
  if (!pending) return;
  const { job } = pending;
  const left = deadline && !deadline.didTimeout ? deadline.timeRemaining() : SLICE_MS;
  const isDone = measure(() => job.advance(Math.max(1, Math.min(left, SLICE_MS))));
  if (isDone) settle();
  else kickIdleRunner();
}

function settle(): void {
  const settled = pending;
  pending = undefined;
  cancelSlice?.();
  cancelSlice = undefined;
  settledAt = performance.now();
  settled?.onSettled();
}

function measure<Result>(work: () => Result): Result {
  const start = performance.now();
  const result = work();
  spentMs += performance.now() - start;
  return result;
}
