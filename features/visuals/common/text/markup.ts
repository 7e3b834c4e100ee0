// Which signs of a paragraph are markup: a reader does not see them.

const signs = (list: string) => new Set(Array.from(list, (sign) => sign.codePointAt(0)!));
const ESCAPABLE = signs('\\`*_{}[]()#+-.!|~>=<"\'&%$@^:;,/?');
const [BACKSLASH, BACKTICK, BANG, OPEN, CLOSE, PIPE, CARET, LESS, MORE, LEFT, RIGHT, FEED] = [
  ...signs('\\`![]|^<>()\n'),
] as [
  number,
  number,
  number,
  number,
  number,
  number,
  number,
  number,
  number,
  number,
  number,
  number,
];
const [STAR, UNDERSCORE, TILDE, EQUALS] = [...signs('*_~=')] as [number, number, number, number];
const HTML_TAG =
  /^<\/?(?:a|abbr|b|big|blockquote|br|center|cite|code|del|details|div|em|font|h[1-6]|hr|i|img|ins|kbd|li|mark|ol|p|pre|s|small|span|strike|strong|sub|summary|sup|table|td|th|tr|u|ul)(?=[>/\s]|$)/i;

/** 1 for each letter that is hidden. Looks only so far ahead, so that long notes stay quick. */
export function hideMarkup(letters: Uint32Array): Uint8Array {
  const hidden = new Uint8Array(letters.length);
  /** What stands in code, or behind a backslash, marks nothing. */
  const literal = new Uint8Array(letters.length);
  hideSyntax(letters, hidden, literal);
  hideEmphasis(letters, hidden, literal);
  return hidden;
}

function hideSyntax(letters: Uint32Array, hidden: Uint8Array, literal: Uint8Array): void {
  /** Where a sign comes next on this line, once or twice, within so many characters. */
  function find(sign: number, from: number, within: number, count = 1): number {
    const last = Math.min(letters.length - count, from + within);
    for (let at = from; at <= last && letters[at] !== FEED; at++) {
      if (letters[at] === sign && (count === 1 || letters[at + 1] === sign)) return at;
    }
    return -1;
  }
  const hide = (from: number, to: number) => hidden.fill(1, from, to);
  const runAt = (from: number) => {
    let to = from;
    while (letters[to] === BACKTICK) to++;
    return to - from;
  };

  /** What begins at `at`: where the scan goes on. */
  function readSign(at: number): number {
    const [sign, next] = [letters[at], letters[at + 1]];
    if (sign === BACKSLASH && next !== undefined && ESCAPABLE.has(next)) {
      hide(at, at + 1);
      literal[at + 1] = 1;
      return at + 2;
    }
    if (sign === BACKTICK) return readCode(at);
    if (sign === BANG && next === OPEN && letters[at + 2] === OPEN) {
      const close = find(CLOSE, at + 3, 300, 2);
      if (close !== -1) hide(at, close + 2);
      return close === -1 ? at + 1 : close + 2;
    }
    if (sign === OPEN && next === OPEN) {
      const close = find(CLOSE, at + 2, 300, 2);
      if (close === -1) return at + 2;
      const pipe = find(PIPE, at + 2, close - at - 2);
      const shown = pipe === -1 ? at + 2 : pipe + 1;
      hide(at, shown);
      hide(close, close + 2);
      return shown;
    }
    if (sign === OPEN && next === CARET) {
      const close = find(CLOSE, at + 2, 40);
      if (close !== -1) hide(at, close + 1);
      return close === -1 ? at + 1 : close + 1;
    }
    if (sign === OPEN || (sign === BANG && next === OPEN)) return readLink(at, sign === BANG);
    if (sign === LESS && HTML_TAG.test(String.fromCodePoint(...letters.subarray(at, at + 15)))) {
      const close = find(MORE, at + 1, 200);
      if (close !== -1) hide(at, close + 1);
      return close === -1 ? at + 1 : close + 1;
    }
    return at + 1;
  }

  function readCode(at: number): number {
    const length = runAt(at);
    const start = at + length;
    for (let close = start; close < letters.length && close - start <= 2000; close++) {
      if (letters[close] !== BACKTICK) continue;
      const closing = runAt(close);
      if (closing !== length) {
        close += closing - 1;
        continue;
      }
      hide(at, start);
      literal.fill(1, start, close);
      hide(close, close + length);
      return close + length;
    }
    return start;
  }

  function readLink(at: number, isImage: boolean): number {
    const start = isImage ? at + 2 : at + 1;
    const close = find(CLOSE, start, 300);
    const end = close !== -1 && letters[close + 1] === LEFT ? find(RIGHT, close + 2, 500) : -1;
    if (end === -1) return at + 1;
    if (isImage) {
      hide(at, end + 1);
      return end + 1;
    }
    hide(at, start);
    hide(close, end + 1);
    return start;
  }

  for (let at = 0; at < letters.length; ) at = hidden[at] ? at + 1 : readSign(at);
}

function hideEmphasis(letters: Uint32Array, hidden: Uint8Array, literal: Uint8Array): void {
  /** By sign and length. */
  const openers = new Map<number, number[]>();
  const isFree = (at: number) => !hidden[at] && !literal[at];
  for (let at = 0; at < letters.length; ) {
    const sign = letters[at]!;
    const isDelimiter = sign === STAR || sign === UNDERSCORE || sign === TILDE || sign === EQUALS;
    if (!isDelimiter || !isFree(at)) {
      at++;
      continue;
    }
    let end = at + 1;
    while (letters[end] === sign && isFree(end)) end++;
    const [before, after] = [letters[at - 1], letters[end]];
    const isWord = (letter: number | undefined) =>
      sign !== STAR && isLetter(letter, /[\p{L}\p{N}]/u);
    const opens = isLetter(after, /\S/) && !isWord(before);
    const closes = isLetter(before, /\S/) && !isWord(after);
    for (const size of piecesOf(sign, end - at, closes)) {
      const key = 4 * sign + size;
      const waiting = openers.get(key) ?? [];
      openers.set(key, waiting);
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

function isLetter(letter: number | undefined, kind: RegExp): boolean {
  return letter !== undefined && kind.test(String.fromCodePoint(letter));
}

/** The delimiters that a run of one sign stands for. */
function piecesOf(sign: number, length: number, closes: boolean): readonly number[] {
  if (sign === TILDE || sign === EQUALS) return length === 2 ? [2] : [];
  if (length === 3) return closes ? [1, 2] : [2, 1];
  return length < 3 ? [length] : [];
}
