// What a note says, without how it is written: the ground on which drawings remember their passage.
//
// Notes on disk hold lengths and hashes of this text. Any change here makes every stored drawing look as if
// its source had changed.

import { isWhiteSpace } from '#base/common/prose/white-space.ts';
import { frontmatterEnd } from '#vault/common/header/frontmatter.ts';
import { isFenceClose, parseFenceOpen } from './blocks.ts';
import { isBlank, iterateLines, textOf } from './lines.ts';

export interface PlainProjection {
  text: string;
  /** For each unit of `text`, where the note has what it came from. Never decreases. */
  map: readonly number[];
}

/** Whole characters, each with where it stands in the note. */
interface Characters {
  signs: string[];
  places: number[];
  /** Some of them may be markup. */
  isMarked?: boolean;
}

const LONE_EMBED = /^[ \t]*!\[\[[^\]]{0,300}\]\][ \t]*$/;
const RULE = /^(?: {0,3}(?:(?:-[ \t]*){3,}|(?:\*[ \t]*){3,}|(?:_[ \t]*){3,})| {0,3}={3,}[ \t]*)$/;
const TABLE_RULE = /^[ \t]*\|?(?:[ \t]*:?-+:?[ \t]*\|)*[ \t]*(?::?-+:?)?[ \t]*$/;
const LINE_MARKERS =
  /^[ \t]*(?:(?:>[ \t]?|#{1,6}[ \t]+|[-*+][ \t]+|\d{1,9}[.)][ \t]+|\[[ xX]\][ \t]+)[ \t]*){0,8}/;
/** Longer lines are never rules. */
const LONGEST_RULE = 2000;

export function projectPlainText(note: string): PlainProjection {
  const plain: Characters = { signs: [], places: [] };
  let paragraph: Characters = { signs: [], places: [] };
  let fence: string | undefined;

  function endParagraph(at: number): void {
    if (paragraph.signs.length > 0) {
      addVisible(paragraph, plain);
      paragraph = { signs: [], places: [] };
    }
    add(plain, ' ', at);
  }

  for (const line of iterateLines(note, frontmatterEnd(note))) {
    const written = textOf(note, line);
    if (fence !== undefined) {
      if (isFenceClose(written, fence)) {
        fence = undefined;
        add(plain, ' ', line.start);
      } else {
        add(plain, written, line.start);
        add(plain, '\n', line.end);
      }
      continue;
    }
    const open = parseFenceOpen(written);
    if (open || isBlank(written) || isDropped(written)) {
      endParagraph(line.start);
      fence = open?.run;
      continue;
    }
    const markers = LINE_MARKERS.exec(written)![0].length;
    const words = written.slice(markers);
    const isRow = /^[ \t]*\|/.test(written);
    if (SYNTAX.test(words)) paragraph.isMarked = true;
    add(paragraph, isRow ? words.replaceAll('|', ' ') : words, line.start + markers);
    add(paragraph, '\n', line.end);
  }
  endParagraph(note.length);
  return squeezed(plain);
}

function isDropped(line: string): boolean {
  if (LONE_EMBED.test(line)) return true;
  if (line.length > LONGEST_RULE) return false;
  return RULE.test(line) || (line.includes('|') && line.includes('-') && TABLE_RULE.test(line));
}

function add({ signs, places }: Characters, text: string, at: number): void {
  let place = at;
  for (const sign of text) {
    signs.push(sign);
    places.push(place);
    place += sign.length;
  }
}

const SYNTAX = /[\\`![<*_~=]/;
const ESCAPABLE = new Set('\\`*_{}[]()#+-.!|~>=<"\'&%$@^:;,/?');
const HTML_TAG =
  /^<\/?(?:a|abbr|b|big|blockquote|br|center|cite|code|del|details|div|em|font|h[1-6]|hr|i|img|ins|kbd|li|mark|ol|p|pre|s|small|span|strike|strong|sub|summary|sup|table|td|th|tr|u|ul)(?=[>/\s]|$)/i;

/** Adds what a reader sees of a paragraph. */
function addVisible({ signs, places, isMarked }: Characters, plain: Characters): void {
  const length = signs.length;
  const hidden = new Uint8Array(length);
  if (isMarked) {
    const literal = new Uint8Array(length);
    hideSyntax(signs, hidden, literal);
    hideEmphasis(signs, hidden, literal);
  }
  for (let at = 0; at < length; at++) {
    if (hidden[at]) continue;
    plain.signs.push(signs[at]!);
    plain.places.push(places[at]!);
  }
}

function hideSyntax(signs: readonly string[], hidden: Uint8Array, literal: Uint8Array): void {
  /** Where `wanted` comes next on this line, within so many characters. */
  function find(wanted: string, from: number, within: number): number {
    const last = Math.min(signs.length - wanted.length, from + within);
    for (let at = from; at <= last && signs[at] !== '\n'; at++) {
      if (signs[at] === wanted[0] && (wanted.length === 1 || signs[at + 1] === wanted[1]))
        return at;
    }
    return -1;
  }
  const hide = (from: number, to: number) => hidden.fill(1, from, to);
  const runAt = (from: number) => {
    let to = from;
    while (signs[to] === '`') to++;
    return to - from;
  };

  /** What begins at `at`: where the scan goes on. */
  function readSign(at: number): number {
    const [sign, next] = [signs[at], signs[at + 1]];
    if (sign === '\\' && next !== undefined && ESCAPABLE.has(next)) {
      hide(at, at + 1);
      literal[at + 1] = 1;
      return at + 2;
    }
    if (sign === '`') {
      const length = runAt(at);
      const start = at + length;
      for (let close = start; close < signs.length && close - start <= 2000; close++) {
        if (signs[close] !== '`') continue;
        const closing = runAt(close);
        if (closing === length) {
          hide(at, start);
          literal.fill(1, start, close);
          hide(close, close + length);
          return close + length;
        }
        close += closing - 1;
      }
      return start;
    }
    if (sign === '!' && next === '[' && signs[at + 2] === '[') {
      const close = find(']]', at + 3, 300);
      if (close !== -1) hide(at, close + 2);
      return close === -1 ? at + 1 : close + 2;
    }
    if (sign === '[' && next === '[') {
      const close = find(']]', at + 2, 300);
      if (close === -1) return at + 2;
      const pipe = find('|', at + 2, close - at - 2);
      const shown = pipe === -1 || pipe > close ? at + 2 : pipe + 1;
      hide(at, shown);
      hide(close, close + 2);
      return shown;
    }
    if (sign === '[' && next === '^') {
      const close = find(']', at + 2, 40);
      if (close !== -1) hide(at, close + 1);
      return close === -1 ? at + 1 : close + 1;
    }
    if (sign === '[' || (sign === '!' && next === '[')) {
      const start = sign === '!' ? at + 2 : at + 1;
      const close = find(']', start, 300);
      const end = close !== -1 && signs[close + 1] === '(' ? find(')', close + 2, 500) : -1;
      if (end === -1) return at + 1;
      if (sign === '!') {
        hide(at, end + 1);
        return end + 1;
      }
      hide(at, start);
      hide(close, end + 1);
      return start;
    }
    if (sign === '<' && HTML_TAG.test(signs.slice(at, at + 15).join(''))) {
      const close = find('>', at + 1, 200);
      if (close !== -1) hide(at, close + 1);
      return close === -1 ? at + 1 : close + 1;
    }
    return at + 1;
  }

  for (let at = 0; at < signs.length; ) at = hidden[at] ? at + 1 : readSign(at);
}

function hideEmphasis(signs: readonly string[], hidden: Uint8Array, literal: Uint8Array): void {
  const openers = new Map<string, number[]>();
  const isFree = (at: number) => !hidden[at] && !literal[at];
  for (let at = 0; at < signs.length; ) {
    const sign = signs[at]!;
    if (!isFree(at) || !'*_~='.includes(sign)) {
      at++;
      continue;
    }
    let end = at + 1;
    while (signs[end] === sign && isFree(end)) end++;
    const [before, after] = [signs[at - 1], signs[end]];
    const isWord = (letter: string | undefined) =>
      sign !== '*' && letter !== undefined && /[\p{L}\p{N}]/u.test(letter);
    const opens = after !== undefined && /\S/.test(after) && !isWord(before);
    const closes = before !== undefined && /\S/.test(before) && !isWord(after);
    for (const size of piecesOf(sign, end - at, closes)) {
      const piece = sign.repeat(size);
      const waiting = openers.get(piece) ?? [];
      openers.set(piece, waiting);
      const opener = closes ? waiting.pop() : undefined;
      if (opener !== undefined) {
        hidden.fill(1, opener, opener + size);
        hidden.fill(1, at, at + size);
      } else if (opens) waiting.push(at);
      at += size;
    }
    at = end;
  }
}

/** The delimiters that a run of one sign stands for. */
function piecesOf(sign: string, length: number, closes: boolean): readonly number[] {
  if (sign === '~' || sign === '=') return length === 2 ? [2] : [];
  if (length === 3) return closes ? [1, 2] : [2, 1];
  return length < 3 ? [length] : [];
}

/** With single blanks, and each letter composed with its marks. */
function squeezed({ signs, places }: Characters): PlainProjection {
  const text: string[] = [];
  const map: number[] = [];
  let blankAt = -1;
  for (let at = 0; at < signs.length; at++) {
    const sign = signs[at]!;
    const place = places[at]!;
    if (sign === '\u200b' || sign === '\u2060') continue;
    if (isWhiteSpace(sign.charCodeAt(0)) || sign === '\u0085') {
      if (blankAt === -1) blankAt = place;
      continue;
    }
    if (blankAt !== -1 && text.length > 0) {
      text.push(' ');
      map.push(blankAt);
    }
    blankAt = -1;
    let cluster = sign;
    while (isMark(signs[at + 1])) cluster += signs[++at];
    const composed = cluster === sign ? sign : cluster.normalize('NFC');
    text.push(composed);
    const isSame = composed === cluster;
    for (let unit = 0; unit < composed.length; unit++) map.push(isSame ? place + unit : place);
  }
  return { text: text.join(''), map };
}

function isMark(sign: string | undefined): boolean {
  return sign !== undefined && sign >= '\u0300' && /\p{M}/u.test(sign);
}
