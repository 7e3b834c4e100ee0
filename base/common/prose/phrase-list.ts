/** The phrases of a list that stands in the code, over several lines, with commas between them. */
export function phraseList(text: string): readonly string[] {
  return text.trim().split(/,\s+/);
}
