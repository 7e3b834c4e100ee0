// Where people have been at work lately, and where no longer: a domain is a top folder or, where there
// is one, a folder in it.

import type { DomainActivity } from '#contract/channels/vault-scans.ts';
import { isUserNotePath } from './young-vault.ts';

const DAY = 86_400_000;

type Activity = Omit<DomainActivity['domains'][number], 'domain'>;

/** The series cover the last `days` days, today included. */
export function domainActivity(
  notes: readonly { path: string; mtime: number }[],
  days: number,
  now: Date,
): DomainActivity {
  const today = new Date(now.getFullYear(), now.getMonth(), now.getDate()).getTime();
  const first = today - (days - 1) * DAY;
  const domains = new Map<string, Activity>();
  /** There, what Orvane made, such as a template, does not tell when somebody was at work. */
  const withOwnNotes = new Set<string>();
  for (const { path, mtime } of notes) {
    const domain = domainOf(path);
    if (domain === undefined) continue;
    const activity = domains.get(domain) ?? {
      series: Array<number>(days).fill(0),
      total: 0,
      active: 0,
      lastTouchedAt: -Infinity,
      entryPath: '',
    };
    domains.set(domain, activity);
    activity.total++;
    const changedAt = Math.round(mtime);
    const isNewer = changedAt > activity.lastTouchedAt;
    const hasOwn = withOwnNotes.has(domain);
    if (isNewer || !hasOwn) {
      const isOwn = isUserNotePath(path);
      if (isOwn) withOwnNotes.add(domain);
      if (isOwn || (isNewer && !hasOwn)) {
        activity.lastTouchedAt = changedAt;
        activity.entryPath = path;
      }
    }
    const day = Math.floor((mtime - first) / DAY);
    if (day < 0 || day >= days) continue;
    activity.series[day]!++;
    activity.active++;
  }
  const counts = [...domains.values()].flatMap(({ series }) => series);
  const max = counts.reduce((most, count) => Math.max(most, count), 0);
  const scaled = (count: number) => (max === 0 ? 0 : Math.round((100 * count) / max));
  const entries = Array.from(domains, ([domain, activity]) => ({
    domain,
    ...activity,
    series: activity.series.map(scaled),
  }));
  return {
    days,
    max,
    domains: entries.sort(
      (a, b) => b.active - a.active || b.total - a.total || a.domain.localeCompare(b.domain),
    ),
  };
}

/** Undefined for a note at the root, and for one in a folder of the application. */
function domainOf(path: string): string | undefined {
  const [top, inner, ...rest] = path.split('/');
  if (inner === undefined || !isDomain(top!)) return undefined;
  return rest.length > 0 && isDomain(inner) ? `${top}/${inner}` : top;
}

function isDomain(folder: string): boolean {
  return !/^(?:[._]|$)/.test(folder);
}
