// What a figure adds up to. Some sources tell each day the total of the month so far: their days cannot be
// added.

export interface MetricPoint {
  /** "2026-03-05", in UTC. */
  date: string;
  value: number;
  bySource: readonly { source: string; value: number }[];
}

const TELLS_MONTH_SO_FAR = new Set(['gumroad', 'stripe', 'anthropic', 'openai', 'computed']);

/** `month` is "2026-03". Without a source, those of all. */
export function monthTotal(points: readonly MetricPoint[], month: string, source?: string): number {
  return totalBetween(points, `${month}-01`, `${month}-31`, source);
}

/**
 * Of the days from `from` to `to`, both included. Points of the same month that lie before are needed to
 * know what a total of the month held by then.
 */
export function totalBetween(
  points: readonly MetricPoint[],
  from: string,
  to: string,
  source?: string,
): number {
  let total = 0;
  /** By source and month, the newest total told before and within the days. */
  const soFar = new Map<string, { before: number; within: number }>();
  for (const { date, bySource } of points.toSorted((a, b) => (a.date < b.date ? -1 : 1))) {
    if (date > to) break;
    for (const part of bySource) {
      if (source !== undefined && part.source !== source) continue;
      if (!TELLS_MONTH_SO_FAR.has(part.source)) {
        if (date >= from) total += part.value;
        continue;
      }
      const key = `${part.source} ${date.slice(0, 7)}`;
      const told = soFar.get(key) ?? { before: 0, within: 0 };
      if (date < from) told.before = told.within = part.value;
      else told.within = part.value;
      soFar.set(key, told);
    }
  }
  for (const { before, within } of soFar.values()) total += within - before;
  return total;
}
