// What the panels of the heat terrain say: how much is alive, what changed last, and when.

import { isIndexInfra } from '#vault/common/paths/index-infra.ts';
import type { GraphNode } from '../../common/types.ts';

export type HeatLevel = 'high' | 'medium' | 'low' | 'inactive';

const MOST_ROWS = 5;
const BUCKETS = 30;
const CURVE = { left: 2, bottom: 42, width: 224, height: 40 };

export function countHeat(values: Iterable<number>): Record<HeatLevel, number> {
  const counts = { high: 0, medium: 0, low: 0, inactive: 0 };
  for (const heat of values) {
    counts[heat > 0.66 ? 'high' : heat > 0.33 ? 'medium' : heat > 0.08 ? 'low' : 'inactive']++;
  }
  return counts;
}

/** Share of notes that are warm, in whole percent. */
export function heatIntensity({ high, medium, low, inactive }: Record<HeatLevel, number>): number {
  return Math.round(((high + medium) / Math.max(1, high + medium + low + inactive)) * 100);
}

/** The notes that changed last; `days`: 0 for all time. */
export function latestNotes(
  nodes: readonly GraphNode[],
  ageOf: (id: string) => number,
  days: number,
): GraphNode[] {
  return nodes
    .filter(({ id }) => !isIndexInfra(id) && (days === 0 || ageOf(id) <= days))
    .sort((a, b) => (b.mtime ?? 0) - (a.mtime ?? 0))
    .slice(0, MOST_ROWS);
}

/** "12h", "3d": an age in days as short as it goes. */
export function shortAge(days: number): string {
  const minutes = days * 1440;
  if (minutes < 60) return `${Math.max(1, Math.floor(minutes))}m`;
  if (minutes < 1440) return `${Math.floor(minutes / 60)}h`;
  if (days < 30) return `${Math.floor(days)}d`;
  return days < 365 ? `${Math.floor(days / 30)}mo` : `${Math.floor(days / 365)}y`;
}

/** Points of a curve of how many notes changed when, the newest at the right. */
export function activityCurve(ages: readonly number[], days: number): string {
  const oldest = ages.reduce((most, age) => Math.max(most, age), 1);
  const period = days > 0 ? days : oldest;
  const counts = new Array<number>(BUCKETS).fill(0);
  for (const age of ages) {
    if (age > period) continue;
    const bucket = Math.min(BUCKETS - 1, Math.floor((age / period) * BUCKETS));
    counts[BUCKETS - 1 - bucket]!++;
  }
  const peak = Math.max(1, ...counts);
  const { left, bottom, width, height } = CURVE;
  return counts
    .map((count, i) => {
      const x = left + (i * width) / (BUCKETS - 1);
      return `${x.toFixed(1)},${(bottom - (count / peak) * height).toFixed(1)}`;
    })
    .join(' ');
}
