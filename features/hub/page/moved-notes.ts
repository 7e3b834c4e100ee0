// What the times of the notes tell: which moved last, and how much did on each day.

export interface MovedNote {
  id: string;
  title?: string;
  /** In seconds. */
  mtime?: number;
}

/** Newest first. */
export function latestNotes(notes: readonly MovedNote[], limit: number): MovedNote[] {
  return notes
    .filter(({ mtime }) => mtime !== undefined)
    .sort((a, b) => b.mtime! - a.mtime!)
    .slice(0, limit);
}

/** Notes that last moved on each of the past days, today last. */
export function movedByDay(notes: readonly MovedNote[], days: number, now: Date): number[] {
  const counts = new Array<number>(days).fill(0);
  const starts = counts.map((_, i) => startOfDay(now, days - 1 - i));
  for (const { mtime = 0 } of notes) {
    const day = starts.findLastIndex((start) => mtime * 1000 >= start);
    if (day !== -1) counts[day]!++;
  }
  return counts;
}

/** Steps by the calendar: a day may have 23 or 25 hours. */
function startOfDay(now: Date, daysAgo: number): number {
  return new Date(now.getFullYear(), now.getMonth(), now.getDate() - daysAgo).getTime();
}
