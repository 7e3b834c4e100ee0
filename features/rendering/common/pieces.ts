// Cuts a note into pieces that can be shown one after the other. It is cut at blank lines alone,
// where no block goes on, and never inside code or a formula.

import { frontmatterEnd } from '#vault/common/header/frontmatter.ts';
import { extractFences, groupFences } from './fences.ts';
import { findMath } from './math-spans.ts';

/** A shorter note is one piece. */
const SHORT = 8000;
/** More than what fits on a screen. */
const FIRST = 3500;
const PIECE = 32_000;

/** One that reads in another way without what stands above it: below an item, or counted on from there. */
const BOUND_ITEM = /\s*(?:[ \t](?:[-*+]|\d+[.)])|1[.)])[ \t]/y;

interface Stretch {
  start: number;
  end: number;
}

/**
 * Joined they are the text again; each renders to what it is as part of the whole. A body that was cut
 * `before` is cut at the same places, as far as they are still there.
 */
export function notePieces(
  text: string,
  { short = SHORT, first = FIRST, before = [] as readonly string[] } = {},
): string[] {
  if (text.length < short) return [text];
  const header = text.slice(0, frontmatterEnd(text));
  const body = text.slice(header.length);
  const code = codeIn(body);
  const prose = masked(body, code);
  const formulas = findMath(prose);
  const wholes = [...code, ...formulas].sort((a, b) => a.start - b.start);
  const cuts = [0];
  const known = cutsKept(before, body);
  let [at, search] = [0, next(0) ?? first];
  for (let blank = find(); blank !== -1; blank = find()) {
    const cut = blank + 2;
    while (wholes[at] && wholes[at]!.end <= cut) at++;
    const whole = wholes[at];
    if (whole && whole.start < cut) search = whole.end;
    // What begins a piece would read as a header, or without the list that it is in.
    else if (body.startsWith('---', cut)) search = cut;
    else if (isBoundItem(cut)) search = BOUND_ITEM.lastIndex;
    else {
      cuts.push(cut);
      search = next(cut) ?? cut + PIECE;
    }
  }
  const pieces = (of: string) => cuts.map((cut, index) => of.slice(cut, cuts[index + 1]));
  // Three stray backticks can make code of a dollar far below them.
  const isSame = sourceOf(pieces(prose).flatMap(findMath)) === sourceOf(formulas);
  if (!isSame) return [text];
  const [start = '', ...rest] = pieces(body);
  return [header + start, ...rest];

  function find(): number {
    return body.indexOf('\n\n', search);
  }

  function isBoundItem(at: number): boolean {
    BOUND_ITEM.lastIndex = at;
    return BOUND_ITEM.test(body);
  }

  function next(from: number): number | undefined {
    const cut = known.find((cut) => cut > from);
    return cut !== undefined && cut < from + 2 * PIECE ? cut - 2 : undefined;
  }
}

/** More than what fits on a card; it says when the note goes on. */
export function noteBeginning(text: string): string {
  const start = notePieces(text.slice(0, PIECE))[0]!;
  return start.length < text.length ? `${start}\n\n…` : start;
}

/** Where the pieces of an earlier body begin and end in this one, as far as they are still there. */
function cutsKept(pieces: readonly string[], body: string): number[] {
  let from = 0;
  return pieces.flatMap((piece) => {
    const start = body.indexOf(piece, from);
    if (start === -1) return [];
    from = start + piece.length;
    return [start, from];
  });
}

/** Neighbours that are tabs of one figure are one stretch. */
function codeIn(text: string): Stretch[] {
  return groupFences(text, extractFences(text)).map((run) => ({
    start: run[0]!.start,
    end: run.at(-1)!.end,
  }));
}

function masked(text: string, stretches: readonly Stretch[]): string {
  let result = '';
  for (const { start, end } of stretches) {
    result += text.slice(result.length, start) + 'x'.repeat(end - start);
  }
  return result + text.slice(result.length);
}

function sourceOf(formulas: readonly { tex: string }[]): string {
  return formulas.map(({ tex }) => tex).join('$');
}
