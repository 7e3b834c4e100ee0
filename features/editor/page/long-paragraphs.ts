// For each link, the parser goes through all marks that stand before it in the paragraph. One of
// thousands of lines is therefore read in pieces.

import type { Element, MarkdownParser } from '@lezer/markdown';

type Tree = Element & { children?: Tree[] };

/** Characters of a piece, at least. */
const PIECE_LENGTH = 1000;

/** Makes the parser quicker; what it finds stays the same. */
export function readInPieces(parser: MarkdownParser, pieceLength = PIECE_LENGTH): MarkdownParser {
  const parseInline = parser.parseInline.bind(parser);
  const codeType = parser.nodeSet.types.findIndex(({ name }) => name === 'InlineCode');
  parser.parseInline = (text, offset) => {
    const elements: Element[] = [];
    let length = pieceLength;
    for (let from = 0; from < text.length; ) {
      const to = text.indexOf('\n', from + length) + 1 || text.length;
      const piece = text.slice(from, to);
      const found = parseInline(piece, offset + from);
      if (to < text.length && isUnfinished(piece, found, offset + from, codeType)) {
        length *= 2;
        continue;
      }
      for (const element of found) elements.push(element);
      from = to;
      length = pieceLength;
    }
    return elements;
  };
  return parser;
}

/** What may begin something that ends further down: emphasis, or a struck passage. */
const OPEN_MARK = /\*(?=[^\s*])|(?<![\p{L}\p{N}_])_+(?=[^\s_])|~~(?=\S)/u;
/** Code, HTML tags, and the address and title of links would even break up what stands around them. */
const STRONGER_OPEN_MARK = /`|<[a-z/!?]|[\]\0]\(\s*(?:\S*\s*$|(?:<[^\n>]*>|\S+?)[\s\0]+["'(])/i;

function isUnfinished(piece: string, found: Tree[], offset: number, codeType: number): boolean {
  if (OPEN_MARK.test(besides(found, piece, offset))) return true;
  const rest = besides(found, piece, offset, codeType);
  if (STRONGER_OPEN_MARK.test(rest)) return true;
  let openBrackets = 0;
  for (const [bracket] of rest.matchAll(/[[\]]/g)) {
    openBrackets = bracket === '[' ? openBrackets + 1 : Math.max(0, openBrackets - 1);
  }
  return openBrackets > 0;
}

/**
 * The text without what the parser understood, for which a NUL stands. Given the type of code, the
 * text within all else counts too.
 */
function besides(found: Tree[], text: string, offset: number, codeType?: number): string {
  let rest = '';
  let end = 0;
  for (const { type, from, to, children = [] } of found) {
    rest += text.slice(end, from - offset);
    end = to - offset;
    const isOpened = codeType !== undefined && type !== codeType && children.length > 0;
    rest += isOpened ? besides(children, text.slice(from - offset, end), from, codeType) : '\0';
  }
  return rest + text.slice(end);
}
