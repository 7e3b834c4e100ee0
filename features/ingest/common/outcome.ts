// What happened in a run, in figures: so that one without notes can say why.

import type { IngestTally } from '#features/models/common/types.ts';

export function newTally(chunks: number): IngestTally {
  return {
    chunks,
    answered: 0,
    emptyArray: 0,
    unreadable: 0,
    failed: {},
    providerTypes: {},
    claimsParsed: 0,
    claimsKept: 0,
    rejected: {},
    refineCalls: 0,
    refineUnreadable: 0,
    refineFailed: 0,
    notes: 0,
    outcome: '',
    provider: '',
    model: '',
  };
}

export function countIn(counts: Record<string, number>, key: string): void {
  counts[key] = (counts[key] ?? 0) + 1;
}

export type OutcomeCode =
  'auth' | 'model_unavailable' | 'no_answer' | 'all_rejected' | 'unreadable' | 'no_ideas';

/** Of a run that found nothing to write. */
export function ingestOutcomeCode(tally: IngestTally): OutcomeCode {
  const { answered, failed, claimsParsed, unreadable, emptyArray } = tally;
  if (answered === 0) {
    if (failed.auth_failed) return 'auth';
    return failed.model_unavailable ? 'model_unavailable' : 'no_answer';
  }
  if (claimsParsed > 0) return 'all_rejected';
  return unreadable > emptyArray ? 'unreadable' : 'no_ideas';
}

/** The most frequent first; among equals the one seen first. */
export function mostFrequent(counts: Readonly<Record<string, number>>): string[] {
  return Object.entries(counts)
    .sort(([, a], [, b]) => b - a)
    .map(([key]) => key);
}
