// What a note says, without how it is written: the ground on which drawings remember their passage.
//
// Notes on disk hold lengths and hashes of this text. Any change here makes every stored drawing look as if
// its source had changed.

import { isWhiteSpace } from '#base/common/prose/white-space.ts';
import { frontmatterEnd } from '#vault/common/header/frontmatter.ts';
import { isFenceClose, parseFenceOpen } from './blocks.ts';
import { isBlank, iterateLines, textOf } from './lines.ts';
import { hideMarkup } from './markup.ts';

export interface PlainProjection {
  text: string;
  /** For each unit of `text`, where the note has what it came from. Never decreases. */
  map: Uint32Array;
}

const LONE_EMBED = /^[ \t]*!\[\[[^\]]{0,300}\]\][ \t]*$/;
const RULE = /^(?: {0,3}(?:(?:-[ \t]*){3,}|(?:\*[ \t]*){3,}|(?:_[ \t]*){3,})| {0,3}={3,}[ \t]*)$/;
const TABLE_RULE = /^[ \t]*\|?(?:[ \t]*:?-+:?[ \t]*\|)*[ \t]*(?::?-+:?)?[ \t]*$/;
/** Of a heading, a quote, a list and its tasks. */
export const LINE_MARKERS =
  /^[ \t]*(?:(?:>[ \t]?|#{1,6}[ \t]+|[-*+][ \t]+|\d{1,9}[.)][ \t]+|\[[ xX]\][ \t]+)[ \t]*){0,8}/;
const MARKUP = /[\\`![<*_~=]/;
/** Longer lines are never rules. */
const LONGEST_RULE = 2000;
const BLANK = 32;
const LINE_FEED = 10;
const BAR = 124;

/** Every figure asks for it: the letters stand in plain numbers, not in texts. */
export function projectPlainText(note: string): PlainProjection {
  // Each line adds a line feed at most, and where a paragraph ends there is a blank.
  const room = 2 * note.length + 3;
  const letters = new Uint32Array(room);
  const places = new Uint32Array(room);
  let end = 0;
  let paragraph = 0;
  let isMarked = false;
  let fence: string | undefined;

  function add(letter: number, place: number): void {
    letters[end] = letter;
    places[end++] = place;
  }

  function addText(from: number, to: number, isRow = false): void {
    for (let at = from; at < to; at++) {
      const letter = note.codePointAt(at)!;
      add(isRow && letter === BAR ? BLANK : letter, at);
      if (letter > 0xffff) at++;
    }
  }

  function endParagraph(at: number): void {
    if (isMarked) {
      const hidden = hideMarkup(letters.subarray(paragraph, end));
      let kept = paragraph;
      for (let from = paragraph; from < end; from++) {
        if (hidden[from - paragraph]) continue;
        letters[kept] = letters[from]!;
        places[kept++] = places[from]!;
      }
      end = kept;
    }
    add(BLANK, at);
    paragraph = end;
    isMarked = false;
  }

  for (const line of iterateLines(note, frontmatterEnd(note))) {
    const written = textOf(note, line);
    if (fence !== undefined) {
      if (isFenceClose(written, fence)) fence = undefined;
      else addText(line.start, line.end);
      add(BLANK, fence === undefined ? line.start : line.end);
      paragraph = end;
      continue;
    }
    const open = parseFenceOpen(written);
    if (open || isBlank(written) || isDropped(written)) {
      endParagraph(line.start);
      fence = open?.run;
      continue;
    }
    const start = line.start + LINE_MARKERS.exec(written)![0].length;
    isMarked ||= MARKUP.test(written);
    addText(start, line.end, /^[ \t]*\|/.test(written));
    add(LINE_FEED, line.end);
  }
  endParagraph(note.length);
  return squeezed(note, letters.subarray(0, end), places);
}

function isDropped(line: string): boolean {
  if (LONE_EMBED.test(line)) return true;
  if (line.length > LONGEST_RULE) return false;
  return RULE.test(line) || (line.includes('|') && line.includes('-') && TABLE_RULE.test(line));
}

/** With single blanks, and each letter composed with its marks. */
function squeezed(note: string, letters: Uint32Array, places: Uint32Array): PlainProjection {
  const map = new Uint32Array(2 * letters.length);
  let length = 0;
  let text = '';
  /** What the note has in one piece is taken in one piece. */
  let [from, to] = [0, 0];
  let blankAt = -1;

  function take(place: number, units: number): void {
    if (place !== to) {
      text += note.slice(from, to);
      from = place;
    }
    to = place + units;
    for (let unit = 0; unit < units; unit++) map[length++] = place + unit;
  }
  function insert(piece: string, place: number): void {
    text += note.slice(from, to) + piece;
    from = to = 0;
    for (let unit = 0; unit < piece.length; unit++) map[length++] = place;
  }

  for (let at = 0; at < letters.length; at++) {
    const letter = letters[at]!;
    const place = places[at]!;
    if (letter === 0x200b || letter === 0x2060) continue;
    if (letter === 0x85 || (letter <= 0xffff && isWhiteSpace(letter))) {
      if (blankAt === -1) blankAt = place;
      continue;
    }
    if (blankAt !== -1 && length > 0) {
      if (note.charCodeAt(blankAt) === BLANK) take(blankAt, 1);
      else insert(' ', blankAt);
    }
    blankAt = -1;
    if (!isMark(letters[at + 1])) {
      take(place, letter > 0xffff ? 2 : 1);
      continue;
    }
    const first = at;
    while (isMark(letters[at + 1])) at++;
    const cluster = Array.from(letters.subarray(first, at + 1), (own) =>
      String.fromCodePoint(own),
    ).join('');
    const composed = cluster.normalize('NFC');
    if (composed !== cluster) insert(composed, place);
    else for (let own = first; own <= at; own++) take(places[own]!, letters[own]! > 0xffff ? 2 : 1);
  }
  return { text: text + note.slice(from, to), map: map.subarray(0, length) };
}

function isMark(letter: number | undefined): boolean {
  return letter !== undefined && letter >= 0x300 && /\p{M}/u.test(String.fromCodePoint(letter));
}
