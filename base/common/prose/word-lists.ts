// Lists of words and phrases as they stand in the code, over several lines.

/** Words with blanks between them. */
export function wordSet(list: string): ReadonlySet<string> {
  return new Set(list.trim().split(/\s+/));
}

/** Phrases with commas between them. */
export function phraseList(list: string): readonly string[] {
  return list.trim().split(/,\s+/);
}
