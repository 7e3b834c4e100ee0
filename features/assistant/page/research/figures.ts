// What a research comes to, in the numbers and short texts that people see.

import type { SkipReason } from './events.ts';
import { hostOf } from './pipeline/hosts.ts';
import type { ResearchQuery, ResearchSource, ResearchState } from './state.ts';

export type LiveStatus = 'read' | 'skip' | 'loading';

/** A second try may go better. */
const RETRYABLE_SKIP_REASONS: readonly (SkipReason | undefined)[] = [
  ...(['fetch_failed', 'empty', 'junk_botwall', 'junk_error'] as const),
];

export function liveSourceStatus({ status }: ResearchSource): LiveStatus {
  return status === 'read' || status === 'skip' ? status : 'loading';
}

/** In the order in which they were opened. */
export function openedSources({ sources }: ResearchState): ResearchSource[] {
  return sources
    .filter(({ fetchedAt }) => fetchedAt !== undefined)
    .sort((a, b) => a.fetchedAt! - b.fetchedAt! || a.order - b.order);
}

/** How many of the results of a query were of use. */
export function retainedCount({ id }: ResearchQuery, { sources }: ResearchState): number {
  return sources.filter(
    ({ queryIds, fetchedAt, utility }) =>
      queryIds.includes(id) && (fetchedAt !== undefined || utility !== undefined),
  ).length;
}

/** What the pages gave: proofs, or whole passages as long as there are none. */
export function vaultExtractCount({ sources }: ResearchState): number {
  const read = sources.filter(({ status }) => status === 'read');
  const count = (of: (source: ResearchSource) => number) =>
    read.reduce((sum, source) => sum + of(source), 0);
  return count(({ claims }) => claims.length) || count(({ chunks }) => chunks.length);
}

export function researchElapsedMs(
  { startedAt, finishedAt }: Pick<ResearchState, 'startedAt' | 'finishedAt'>,
  now: number,
): number {
  return Math.max(0, (finishedAt ?? now) - startedAt);
}

export function formatResearchDuration(ms: number): string {
  if (ms < 60_000) return `${(ms / 1000).toFixed(ms < 10_000 ? 1 : 0)} s`;
  const seconds = Math.floor(ms / 1000);
  return `${Math.floor(seconds / 60)} min ${String(seconds % 60).padStart(2, '0')} s`;
}

export function logTimeOffset(at: number, startedAt: number): string {
  return `+${(Math.max(0, at - startedAt) / 1000).toFixed(1)} s`;
}

export function isRetryableSource({ status, reason }: ResearchSource): boolean {
  return status === 'skip' && RETRYABLE_SKIP_REASONS.includes(reason);
}

/** The site of a page; an address that is none stands for itself. */
export function siteOf(url: string): string {
  return hostOf(url) || url;
}
