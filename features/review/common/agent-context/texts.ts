// Lists of what a vault holds, short enough for an agent to read them all.

import { utcDateIso } from '#base/common/local-date.ts';
import { oneLine } from '#base/common/prose/cuts.ts';
import { countWords } from '#base/common/prose/white-space.ts';

export interface BudgetedSection {
  title?: string;
  items: readonly string[];
}

/** Kept free at each step, for the line that says what is missing. */
const MARGIN = 14;
const ABSOLUTE_PATH = /(?:\/(?:Users|home|private|var|tmp)\/|[A-Za-z]:\\)[^\s`)]*/g;

export function buildBudgetedFile(
  head: readonly string[],
  sections: readonly BudgetedSection[],
  budget: number,
  empty: string,
): string {
  const lines = [...head];
  let count = countWords(head.join('\n'));
  let omitted = 0;
  const filled = sections.filter(({ items }) => items.length > 0);
  for (const { title = '', items } of filled) {
    const first = countWords(title) + countWords(items[0]!);
    if (count + first + MARGIN > budget) {
      omitted += items.length;
      continue;
    }
    if (title) lines.push('', title);
    count += countWords(title);
    lines.push('');
    for (const item of items) {
      const words = countWords(item);
      if (count + words + MARGIN <= budget) {
        lines.push(item);
        count += words;
      } else omitted++;
    }
  }
  if (filled.length === 0) lines.push('', empty);
  if (omitted > 0) {
    const rest = `_${omitted} more not listed (word budget of this file); open the notes to see them._`;
    lines.push('', rest);
  }
  return `${lines.join('\n')}\n`;
}

/** Where the vault lies on this machine is nobody's business. */
export function truncateWords(text: string, most: number): string {
  const words = oneLine(text).replace(ABSOLUTE_PATH, '[path]').split(' ');
  return words.length > most ? `${words.slice(0, most).join(' ')}…` : words.join(' ');
}

export function codeSpan(text: string): string {
  return text.includes('`') ? `\`\` ${text} \`\`` : `\`${text}\``;
}

export function isoDay(time: number | undefined): string {
  return time !== undefined && Number.isFinite(time) ? utcDateIso(time) : 'unknown date';
}

export function countOf(count: number, noun: string): string {
  return `${count} ${noun}${count === 1 ? '' : 's'}`;
}
