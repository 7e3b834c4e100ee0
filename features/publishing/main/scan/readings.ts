// The forms in which a part of a site can be read: as it is written, and as it is shown.

import { inflateSync } from 'node:zlib';
import { renderMarkdown } from '#features/rendering/common/markdown.ts';
import { renderFrontmatterProperties } from '#features/rendering/common/properties.ts';
import {
  hasAddress,
  plainCase,
  visibleHtmlText,
  words,
  wordsAndAddresses,
  writtenWords,
} from './text.ts';
import type { Vocabulary, WordNumbers } from './vocabulary.ts';

export interface Reading {
  words: WordNumbers;
  /** The same with each web address as one word, where there is any. */
  wordsAndAddresses: WordNumbers | undefined;
  /** In lower case, character references as they are. */
  written: string;
  /** The words of `written`, where they are others. */
  writtenWords: WordNumbers | undefined;
  /** Part of an address, whose blanks and accents were spelled as `%20`. */
  isAddress: boolean;
}

/** Of the labels around a note's properties, none is the note's. */
const NO_LABELS = { title: '', count: () => '' };

export function readMarkdown(markdown: string, vocabulary: Vocabulary): Reading[] {
  const properties = renderFrontmatterProperties(markdown, null, { labels: NO_LABELS });
  const visible = visibleHtmlText(`${properties}<br>${renderMarkdown(markdown)}`);
  // A page shows the tags that people write as they stand, and one reads past them.
  const withoutTheirs = visibleHtmlText(visible);
  const texts = new Set([markdown, visible, withoutTheirs]);
  return [...texts].flatMap((text) => readText(text, vocabulary));
}

/** The text as it is, then each piece of it that may be an address, decoded. */
export function readText(text: string, vocabulary: Vocabulary): Reading[] {
  const pieces = text.includes('%') ? text.split(/\s+/).filter((piece) => ENCODED.test(piece)) : [];
  const read = (text: string, isAddress: boolean): Reading => ({
    words: vocabulary.numbersOf(words(text)),
    wordsAndAddresses: hasAddress(text) ? vocabulary.numbersOf(wordsAndAddresses(text)) : undefined,
    written: plainCase(text),
    writtenWords: /&#?\w+;/.test(text) ? vocabulary.numbersOf(writtenWords(text)) : undefined,
    isAddress,
  });
  return [read(text, false), ...pieces.map((piece) => read(decodeAddress(piece), true))];
}

export function readBytes(bytes: Uint8Array, vocabulary: Vocabulary): Reading[] {
  return readText(textOfBytes(bytes), vocabulary);
}

const ENCODED = /%[\da-f]{2}/i;

function decodeAddress(text: string): string {
  return text.replace(/(?:%[\da-f]{2})+/gi, (bytes) =>
    decode(Buffer.from(bytes.replaceAll('%', ''), 'hex')),
  );
}

const PNG_SIGNATURE = [0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a];

/** In compressed pixels every short word occurs by chance: of a picture only its texts are read. */
function textOfBytes(bytes: Uint8Array): string {
  if (PNG_SIGNATURE.some((byte, at) => bytes[at] !== byte)) return decode(bytes);
  const texts: string[] = [];
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length);
  let at = PNG_SIGNATURE.length;
  while (at + 12 <= bytes.length) {
    const end = at + 12 + view.getUint32(at);
    if (end > bytes.length) break;
    const kind = decode(bytes.subarray(at + 4, at + 8));
    const data = bytes.subarray(at + 8, end - 4);
    if (/^(?:tEXt|zTXt|iTXt|eXIf)$/.test(kind)) texts.push(chunkText(kind, data));
    at = end;
    if (kind === 'IEND') break;
  }
  return [...texts, decode(bytes.subarray(at))].join(' '); // nothing should follow: read it if it does
}

/** A name, then the text, which may be compressed. */
function chunkText(kind: string, data: Uint8Array): string {
  const nameEnd = data.indexOf(0);
  const name = decode(data.subarray(0, nameEnd));
  if (kind === 'zTXt') return `${name} ${inflated(data.subarray(nameEnd + 2))}`;
  if (kind !== 'iTXt' || data[nameEnd + 1] !== 1) return decode(data);
  const languageEnd = data.indexOf(0, nameEnd + 3);
  const titleEnd = data.indexOf(0, languageEnd + 1);
  return `${decode(data.subarray(0, titleEnd))} ${inflated(data.subarray(titleEnd + 1))}`;
}

function inflated(data: Uint8Array): string {
  return decode(inflateSync(data, { maxOutputLength: 16_000_000 }));
}

function decode(bytes: Uint8Array): string {
  return new TextDecoder().decode(bytes);
}
