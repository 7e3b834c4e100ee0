// Notes that Orvane itself has just written: their change is no work of the user's, and ticks nothing.

const SELF_WRITE_MS = 15_000;
/** When each mark ends. */
const marks = new Map<string, number>();

/** Call it right before or after a feature writes notes by itself. */
export function markSelfWrites(paths: readonly string[], now = Date.now()): void {
  for (const path of paths) if (path !== '') marks.set(path, now + SELF_WRITE_MS);
}

export function isSelfWrite(path: string, now = Date.now()): boolean {
  const end = marks.get(path);
  if (end === undefined) return false;
  if (end >= now) return true;
  marks.delete(path);
  return false;
}

export function withoutSelfWrites(paths: readonly string[], now = Date.now()): string[] {
  return paths.filter((path) => !isSelfWrite(path, now));
}
