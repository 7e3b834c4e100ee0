// Cuts a long note into pieces that can be shown one after the other. It is cut at blank lines alone,
// where no block goes on, and never inside code or a formula.

import { extractFences, groupFences } from '../../../common/render/fences.ts';
import { findMath, maskFences } from '../../../common/render/math-spans.ts';

/** Shorter notes are there at once. */
export const LONG_NOTE = 120_000;
const PIECE = 32_000;

/** Joined they are the text again; each renders to what it is as part of the whole. */
export function notePieces(text: string): string[] {
  if (text.length < LONG_NOTE) return [text];
  const wholes = unbroken(text);
  const pieces: string[] = [];
  let [from, at, search] = [0, 0, PIECE];
  for (let blank = find(); blank !== -1; blank = find()) {
    const cut = blank + 2;
    while (wholes[at] && wholes[at]!.end <= cut) at++;
    const whole = wholes[at];
    if (whole && whole.start < cut) search = whole.end;
    else if (text.startsWith('---', cut))
      search = cut; // would read as a header
    else {
      pieces.push(text.slice(from, cut));
      from = cut;
      search = cut + PIECE;
    }
  }
  return [...pieces, text.slice(from)];

  function find(): number {
    return text.indexOf('\n\n', search);
  }
}

/** What blank lines do not end: code, neighbours that are tabs of one figure, and formulas. */
function unbroken(text: string): { start: number; end: number }[] {
  const runs = groupFences(text, extractFences(text)).map((run) => ({
    start: run[0]!.start,
    end: run.at(-1)!.end,
  }));
  const formulas = text.includes('$$')
    ? findMath(runs.length > 0 ? maskFences(text) : text).filter(({ display }) => display)
    : [];
  return [...runs, ...formulas].sort((a, b) => a.start - b.start);
}
