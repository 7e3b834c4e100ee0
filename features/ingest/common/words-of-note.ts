// Whether somebody changed a note since Orvane wrote it: the one answer for all who write over it. What
// Orvane changes there by itself is no sign of a person.

import { KIVO_SUMMARY_CHECKED_KEY, KIVO_SUMMARY_KEY } from '#vault/common/header/fields.ts';
import { frontmatterEnd } from '#vault/common/header/frontmatter.ts';
import { withoutKeys } from '#vault/common/header/properties.ts';
import { ADDRESS_PATTERN, parseAddress } from '#vault/common/links/addresses.ts';
import { maskCodeSpans, unmaskCodeSpans } from '#vault/common/links/code-mask.ts';
import { baseName } from '#vault/common/paths/entries.ts';
import { MADE_FROM_KEY } from '#vault/common/registry/kept-private.ts';
import { withoutStamp } from '#vault/common/registry/provenance-stamp.ts';
import { withoutAcceptedLinks } from './connections.ts';

/** What accepted links, the library, quizzes and the editor of properties keep in a header. */
const OWN_KEYS = [
  ...['connects_to', 'bio', 'bio_checked', 'key_ideas', 'key_ideas_checked'],
  ...[KIVO_SUMMARY_KEY, KIVO_SUMMARY_CHECKED_KEY, 'quiz_last', 'quiz_last_at', 'updated'],
];

/** Chosen for a note whatever it says. A new name of its file is its title, too. */
const CHOSEN_KEYS = ['title', 'publish', MADE_FROM_KEY, 'cover'];

/** People change them, or leave them to whoever writes the note. */
export const FILING_KEYS: readonly string[] = ['tags', 'domain', 'aliases'];

/** What stays in the header of a note that is written anew. */
export const KEPT_KEYS: readonly string[] = [...CHOSEN_KEYS, ...OWN_KEYS];

/**
 * True when nobody changed the words between the two, though the note may have another name, other tags
 * or another domain, and links may have followed their notes, been accepted, or been made of words that stood there.
 */
export function hasSameWords(before: string, after: string): boolean {
  const [a, b] = [before, after].map((text) =>
    withoutKeys(text, [...CHOSEN_KEYS, ...FILING_KEYS]),
  ) as [string, string];
  return wordsOf(a) === wordsOf(b) || plainWords(a, shownBy) === plainWords(b, shownBy);
}

/**
 * Only for comparing, also by a hash: links do not say where they lead, and white space does not count.
 * What a person had a link show does, and so does each new link.
 */
export function wordsOf(text: string): string {
  return plainWords(text, (_target, label = '') => `[[${label}]]`);
}

function plainWords(text: string, wordsOfLink: (target: string, label?: string) => string): string {
  const plain = withoutStamp(withoutKeys(withoutAcceptedLinks(text), OWN_KEYS));
  const start = frontmatterEnd(plain);
  const { text: body, store } = maskCodeSpans(plain.slice(start));
  const words = body
    .replace(WIKILINK, (_link, target: string, label?: string) => wordsOfLink(target, label))
    .replace(ADDRESS, (link, address: string) => (parseAddress(address) ? ']()' : link));
  return (plain.slice(0, start).replace(WIKILINK, '[[]]') + unmaskCodeSpans({ text: words, store }))
    .replace(/\s+/g, ' ')
    .trim();
}

const WIKILINK = /\[\[([^\]|\r\n]+?)(?:\\?\|([^\]\r\n]*))?\]\]/g;
const ADDRESS = new RegExp(`\\]\\((${ADDRESS_PATTERN})\\)`, 'g');

/** As a reader sees the link. */
function shownBy(target: string, label = baseName(target)): string {
  return label;
}
