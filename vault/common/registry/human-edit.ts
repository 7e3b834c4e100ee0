// How much of a text a person changed.

import { isWhiteSpace, squeezedLength } from '#base/common/prose/white-space.ts';
import { provenanceBody } from '../header/provenance.ts';

/**
 * Whether a person changed enough of a text to share its authorship: at least 20 characters and one
 * in twenty of the longer body, blanks aside. An edit that would take too long to measure does not
 * count; the user can still validate the note.
 */
export function isMeaningfulHumanEdit(before: string, after: string): boolean {
  const [a, b] = [provenanceBody(before), provenanceBody(after)];
  // Most edits of a long note are short: only what lies between the common ends is looked at.
  const ends = commonEnds(a, b);
  while (ends.start > 0 && isWhiteSpace(a.charCodeAt(ends.start - 1))) ends.start--;
  while (ends.end > 0 && isWhiteSpace(a.charCodeAt(a.length - ends.end))) ends.end--;
  const [from, to] = [a, b].map((text) => squeeze(text, ends)) as [string, string];
  const longer = Math.max(from.length, to.length);
  if (from === to || longer < LEAST_EDIT) return false;

  const shared =
    squeezedLength(a.slice(0, ends.start)) + squeezedLength(a.slice(a.length - ends.end));
  const threshold = Math.max(LEAST_EDIT, Math.ceil((shared + longer) * 0.05));
  if (Math.abs(from.length - to.length) >= threshold) return true;
  const { start, end } = commonEnds(from, to);
  const [old, now] = [from.slice(start, from.length - end), to.slice(start, to.length - end)];
  if (old.length < threshold && now.length < threshold) return false;
  if (old.length * Math.min(now.length, 2 * threshold + 1) > 2_000_000) return false;
  return isDistanceAtLeast(threshold, old, now);
}

/** Characters that a person must change at least to share the authorship of a short text. */
const LEAST_EDIT = 20;

interface Ends {
  /** Characters that two texts have in common at their beginning, and at their end. */
  start: number;
  end: number;
}

function commonEnds(a: string, b: string): Ends {
  const shorter = Math.min(a.length, b.length);
  let start = 0;
  while (start < shorter && a.charCodeAt(start) === b.charCodeAt(start)) start++;
  let end = 0;
  const [lastA, lastB] = [a.length - 1, b.length - 1];
  while (end < shorter - start && a.charCodeAt(lastA - end) === b.charCodeAt(lastB - end)) end++;
  return { start, end };
}

/** The text between its ends, each run of white space one blank, none at the edges of a note. */
function squeeze(text: string, { start, end }: Ends): string {
  const squeezed = text.slice(start, text.length - end).replace(/\s+/g, ' ');
  const trimmed = start === 0 ? squeezed.trimStart() : squeezed;
  return end === 0 ? trimmed.trimEnd() : trimmed;
}

/** Whether the two texts are that many single-character edits apart, looking no further. */
function isDistanceAtLeast(threshold: number, a: string, b: string): boolean {
  let previous = new Int32Array(b.length + 2).fill(threshold);
  let current = previous.slice();
  for (let column = 0; column <= Math.min(threshold, b.length); column++) previous[column] = column;
  for (let row = 1; row <= a.length; row++) {
    const first = Math.max(1, row - threshold);
    const last = Math.min(b.length, row + threshold);
    current[first - 1] = first === 1 ? Math.min(row, threshold) : threshold;
    let nearest = current[first - 1]!;
    for (let column = first; column <= last; column++) {
      const same = a.charCodeAt(row - 1) === b.charCodeAt(column - 1);
      const replaced = previous[column - 1]! + (same ? 0 : 1);
      const added = Math.min(previous[column]!, current[column - 1]!) + 1;
      const steps = Math.min(replaced, added, threshold);
      current[column] = steps;
      if (steps < nearest) nearest = steps;
    }
    current[last + 1] = threshold;
    if (row > threshold && nearest === threshold) return true;
    [previous, current] = [current, previous];
  }
  return previous[b.length] === threshold;
}
