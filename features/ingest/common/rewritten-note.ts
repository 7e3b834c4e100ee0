// A note that is written anew over one that nobody changed: what came to it since stays.

import type { Language } from '#contract/texts/languages.ts';
import { frontmatterBody, frontmatterSpan } from '#vault/common/header/frontmatter.ts';
import { valueEnd } from '#vault/common/header/properties.ts';
import { findWikilinks, parseWikilinkTarget } from '#vault/common/links/wikilinks.ts';
import { baseName } from '#vault/common/paths/entries.ts';
import { addLinksToNote, keepAcceptedLinks } from './connections.ts';
import { FILING_KEYS, KEPT_KEYS, wordsOf } from './words-of-note.ts';

/**
 * The `fresh` text with the name, the accepted links and the other signs that the note got between
 * `before` and `now`. Words that became a link are gone: their link stays below the text.
 */
export function rewrittenNote(
  fresh: string,
  { before, now, lang }: { before: string; now: string; lang: Language },
): string {
  const text = withKeptKeys(keepAcceptedLinks(fresh, now), before, now);
  if (wordsOf(before) === wordsOf(now)) return text; // its links are the same, wherever they lead
  const known = new Set(findWikilinks(before).map(shownWords));
  const added = findWikilinks(frontmatterBody(now)).filter((link) => !known.has(shownWords(link)));
  const links = added.map((link) => ({ title: parseWikilinkTarget(link) }));
  return addLinksToNote(text, links, lang);
}

function shownWords(link: string): string {
  return baseName(link.slice(link.indexOf('|') + 1));
}

function withKeptKeys(text: string, before: string, now: string): string {
  const [header, kept] = [headerLines(text), headerLines(now)];
  if (!header || !kept) return text;
  const former = headerLines(before) ?? [];
  const isChanged = (key: string) => linesOf(former, key) !== linesOf(kept, key);
  for (const key of [...KEPT_KEYS, ...FILING_KEYS.filter(isChanged)]) {
    const from = spanOf(kept, key);
    if (!from) continue;
    const [start, end] = spanOf(header, key) ?? [header.length, header.length];
    header.splice(start, end - start, ...kept.slice(...from));
  }
  const { yamlFrom, closeFrom } = frontmatterSpan(text);
  const yaml = header.map((line) => `${line}\n`).join('');
  return text.slice(0, yamlFrom) + yaml + text.slice(closeFrom);
}

function linesOf(lines: readonly string[], key: string): string {
  return lines.slice(...(spanOf(lines, key) ?? [0, 0])).join('\n');
}

function headerLines(text: string): string[] | undefined {
  const { kind, yamlFrom, closeFrom } = frontmatterSpan(text);
  return kind === 'ok' ? text.slice(yamlFrom, closeFrom).split(/\r?\n/).slice(0, -1) : undefined;
}

/** Where the key begins and where its value ends. */
function spanOf(lines: readonly string[], key: string): [number, number] | undefined {
  const at = lines.findIndex((line) => new RegExp(`^${key}[ \\t]*:`, 'i').test(line));
  return at === -1 ? undefined : [at, valueEnd(lines, at, lines.length)];
}
