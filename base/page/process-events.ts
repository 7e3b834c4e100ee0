// What long work of the assistant tells while it goes on. The assistants panel shows it.

import { eventBus } from './event-bus.ts';

type Verdict = { status: 'PASS' } | { status: 'FAIL'; reason: string };

export function emitProcessStart(task: string, domain?: string): void {
  eventBus.emit('process:start', { task, ...(domain !== undefined && { domain }) });
}

/** What the work may touch, until it is done. */
export function emitProcessHarness(harness: {
  approvedWrites: readonly string[];
  webAllowed: boolean;
}): void {
  const { approvedWrites, webAllowed } = harness;
  eventBus.emit('process:harness', { approvedWrites: approvedWrites.length, webAllowed });
}

/** Something was refused that the user may allow: their yes comes as `process:authorized`. */
export function emitProcessAuth(
  kind: string,
  target: string,
  reason: string,
  suggestion: string,
): void {
  eventBus.emit('process:auth', { kind, target, reason, suggestion });
}

/** What was made has been judged for the `iteration`th time. */
export function emitProcessLoop(iteration: number, max: number, verdict: Verdict): void {
  const reason = verdict.status === 'FAIL' ? { reason: verdict.reason } : {};
  eventBus.emit('process:loop', { iteration, max, verdict: verdict.status, ...reason });
}

export function emitProcessRule(rule: string): void {
  eventBus.emit('process:rule', { rule });
}

export function emitProcessDone(summary: string): void {
  eventBus.emit('process:done', { summary });
}
