// Which notes stand behind a text that somebody thinks about: what a model makes of it stays as private as
// they are.

import { handedNote } from '../common/hand-off.ts';

/** Longer ago nobody works on. */
const MOST = 50;

/** Passages and answers, which do not say themselves where they come from. */
let handed: readonly { text: string; notes: readonly string[] }[] = [];

export function rememberHandedText(text: string, notes: readonly string[]): void {
  const words = text.trim();
  if (words !== '' && notes.length > 0) handed = [...handed, { text: words, notes }].slice(-MOST);
}

/** Their paths. Other words may stand around the text that was handed over. */
export function notesBehind(text: string): string[] {
  const known = handed.filter((passage) => text.includes(passage.text));
  const named = handedNote(text);
  return [...new Set([...(named ? [named] : []), ...known.flatMap(({ notes }) => notes)])];
}
