// What a text says, whatever its spelling: the words that a reader, or a program, finds in it.

import { oneLine } from '#base/common/prose/cuts.ts';
import { decodeEntities, withoutTags } from '#features/extraction/common/markup.ts';

/** Tags that part words. */
const BLOCKS = 'p h1 h2 h3 h4 h5 h6 li div article section br blockquote pre tr td th'.split(' ');

const BASIC_ENTITIES: Readonly<Record<string, string>> = {
  '&amp;': '&',
  '&lt;': '<',
  '&gt;': '>',
  '&quot;': '"',
  '&#39;': "'",
};

/** Soft hyphens and joints, which copied texts carry inside their words. */
const UNSEEN = /[\u00ad\u200b-\u200d\u2060\ufeff]/g;

/** Keys of the site's data files: texts of the export, not of the vault. */
const SCHEMA_KEYS: ReadonlySet<string> = new Set(
  [
    'v title description lang notes id file slug origin nodes edges connections tags frontmatter',
    'outgoing_links incoming_links outgoing backlinks layer_index mtime source target',
  ]
    .join(' ')
    .split(' '),
);

/** Runs of letters and digits, in lower case. Nothing is left out as markup: comments are served too. */
export function words(text: string): string[] {
  return writtenWords(text.includes('&') ? decodeEntities(text) : text);
}

/** The words as they are spelled, so that `&eacute;` is one of them. */
export function writtenWords(text: string): string[] {
  return (
    plainCase(text)
      .replace(UNSEEN, '')
      .match(/[\p{L}\p{N}]+/gu) ?? []
  );
}

/** The same for two spellings that differ in capitals or composed letters only. */
export function plainCase(text: string): string {
  return text.normalize('NFC').toLowerCase();
}

export function htmlText(text: string): string {
  return text.replace(/&(?:amp|lt|gt|quot|#39);/g, (entity) => BASIC_ENTITIES[entity]!);
}

/** The text of markup as a page shows it, on one line. */
export function visibleHtmlText(html: string): string {
  return oneLine(htmlText(withoutTags(html, ({ name }) => (BLOCKS.includes(name) ? ' ' : ''))));
}

/** Every text in a piece of JSON, in order. */
export function jsonStrings(json: string): string[] {
  const texts: string[] = [];
  const waiting: unknown[] = [JSON.parse(json)];
  while (waiting.length > 0) {
    const value = waiting.pop();
    if (typeof value === 'string') texts.push(value);
    if (typeof value !== 'object' || value === null) continue;
    const inner = Array.isArray(value)
      ? value
      : Object.entries(value).flatMap(([key, held]) =>
          SCHEMA_KEYS.has(key) ? [held] : [key, held],
        );
    for (const next of inner.toReversed()) waiting.push(next);
  }
  return texts;
}
