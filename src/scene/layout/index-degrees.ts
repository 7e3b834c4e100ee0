// The links of each note as the note index counts them.

/** Null until the page has an index. */
export function noteIndexDegrees(): ReadonlyMap<string, number> | null {
  return null;
}
