// Where a passage that was selected in the rendered note stands in the note's source.

import { escapePattern } from '#base/common/escape-pattern.ts';

export const LONGEST_PASSAGE = 8000;
const MOST_CANDIDATES = 200;

export interface SourceRange {
  from: number;
  to: number;
}

/** The occurrence nearest to `expected`; null when formatting stands between its words. */
export function pickSourceRange(
  text: string,
  selected: string,
  expected: number,
): SourceRange | null {
  if (selected === '' || selected.length > LONGEST_PASSAGE) return null;
  const exact = nearest(findAll(text, RegExp(escapePattern(selected), 'g')), expected);
  if (exact) return exact;
  const words = selected.split(/\s+/).filter(Boolean);
  if (words.length < 2) return null;
  return nearest(findAll(text, RegExp(words.map(escapePattern).join('\\s+'), 'g')), expected);
}

function findAll(text: string, pattern: RegExp): SourceRange[] {
  const found: SourceRange[] = [];
  for (let match = pattern.exec(text); match; match = pattern.exec(text)) {
    found.push({ from: match.index, to: match.index + match[0].length });
    if (found.length === MOST_CANDIDATES) break;
    pattern.lastIndex = match.index + 1;
  }
  return found;
}

function nearest(ranges: readonly SourceRange[], expected: number): SourceRange | null {
  const distance = ({ from }: SourceRange) => Math.abs(from - expected);
  return ranges.reduce<SourceRange | null>(
    (best, range) => (best && distance(best) <= distance(range) ? best : range),
    null,
  );
}
