// One line of the diagnostic log for each source turned into notes: counts and codes, no words.

import { isRecord, recordOf } from '#base/common/records.ts';

const MAX_KEYS = 12;

/** Null when nothing was asked of a model. Whatever is no count and no code is left out. */
export function formatIngestDiag(tally: unknown): string | null {
  const sent = recordOf(tally);
  if (countOf(sent.chunks) === 0 && countOf(sent.answered) === 0) return null;
  const fields = {
    outcome: codeOf(sent.outcome),
    provider: codeOf(sent.provider),
    model: codeOf(sent.model),
    chunks: countOf(sent.chunks),
    answered: countOf(sent.answered),
    empty: countOf(sent.emptyArray),
    unreadable: countOf(sent.unreadable),
    failed: countsOf(sent.failed),
    providerTypes: countsOf(sent.providerTypes),
    parsed: countOf(sent.claimsParsed),
    kept: countOf(sent.claimsKept),
    rejected: countsOf(sent.rejected),
    refine: countOf(sent.refineCalls),
    refineUnreadable: countOf(sent.refineUnreadable),
    refineFailed: countOf(sent.refineFailed),
    notes: countOf(sent.notes),
  };
  return ['INGEST', ...Object.entries(fields).map(([key, value]) => `${key}=${value}`)].join(' ');
}

function countOf(value: unknown): number {
  return Number.isInteger(value) && Number(value) >= 0 && Number(value) < 1_000_000
    ? Number(value)
    : 0;
}

function codeOf(value: unknown): string {
  return typeof value === 'string' && /^[a-z0-9_.-]{1,48}$/i.test(value) ? value : '-';
}

function countsOf(value: unknown): string {
  const counts = Object.entries(isRecord(value) ? value : {})
    .slice(0, MAX_KEYS)
    .filter(([key, count]) => codeOf(key) === key && countOf(count) > 0);
  return counts.map(([key, count]) => `${key}:${count}`).join(',') || '-';
}
