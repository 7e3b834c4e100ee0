// When each part of the vault was last touched, out of what the main process counts. One that came with
// Orvane is no part of it.

import { isNumber, recordOf } from '#base/common/records.ts';
import { isUserNotePath } from '#vault/common/young-vault.ts';
import { DAY_MS } from '../rules.ts';
import type { ClusterActivity } from './cards.ts';

export function normalizeDomainActivity(
  domains: readonly unknown[],
  now: number,
): ClusterActivity[] {
  return domains.map(recordOf).flatMap(({ domain, lastTouchedAt, series, total, entryPath }) => {
    if (typeof domain !== 'string' || domain === '') return [];
    const entry = typeof entryPath === 'string' && entryPath !== '' ? entryPath : undefined;
    if (entry && !isUserNotePath(entry)) return [];
    return {
      cluster: domain,
      lastTouchedAt: isNumber(lastTouchedAt)
        ? Math.max(0, lastTouchedAt)
        : lastLivelyDay(series, now),
      noteCount: isNumber(total) && total >= 0 ? Math.floor(total) : 0,
      ...(entry && { entryPath: entry }),
    };
  });
}

/** The series ends today; 0 when nothing happened in it. */
function lastLivelyDay(series: unknown, now: number): number {
  const days = Array.isArray(series) ? series : [];
  const last = days.findLastIndex((notes) => notes > 0);
  return last === -1 ? 0 : now - (days.length - 1 - last) * DAY_MS;
}
