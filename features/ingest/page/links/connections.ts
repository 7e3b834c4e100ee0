// Links between notes as a note holds them: a section of its own at the end, and a list in the header.

import { markdownLines, readHeading } from '#base/common/prose/markdown-lines.ts';
import type { Language } from '#contract/texts/languages.ts';
import {
  frontmatterBody,
  frontmatterSpan,
  repairFrontmatter,
} from '#vault/common/header/frontmatter.ts';
import { valueEnd } from '#vault/common/header/properties.ts';
import { linkedNames, wikilinkKey } from '#vault/common/links/wikilinks.ts';
import {
  CONNECTIONS_HEADING,
  formatConnectionLine,
  type LinkSuggestion,
} from '../../common/connection-lines.ts';

const HEADINGS: Readonly<Record<Language, string>> = {
  fr: '## 🔗 Connexions automatiques',
  en: '## 🔗 Automatic connections',
  es: '## 🔗 Conexiones automáticas',
};

/** Those that the note does not have yet, each once. */
export function newLinkSuggestions(
  content: string,
  links: readonly LinkSuggestion[],
): LinkSuggestion[] {
  const known = new Set(linkedNames(content).map(wikilinkKey));
  return links.filter(({ title }) => {
    const key = wikilinkKey(title);
    if (key === '' || known.has(key)) return false;
    known.add(key);
    return true;
  });
}

export function addLinksToNote(
  content: string,
  links: readonly LinkSuggestion[],
  lang: Language = 'fr',
): string {
  const added = newLinkSuggestions(content, links);
  if (content === '' || added.length === 0) return content;
  return mergeConnectsTo(appendConnectionLinks(content, added, lang), added);
}

function appendConnectionLinks(
  content: string,
  links: readonly LinkSuggestion[],
  lang: Language,
): string {
  const added = links.map(formatConnectionLine);
  const lines = [...markdownLines(content)];
  const isHeading = ({ text, isCode }: (typeof lines)[number]) =>
    !isCode && readHeading(text) !== undefined;
  const start = lines.findIndex((line) => isHeading(line) && CONNECTIONS_HEADING.test(line.text));
  if (start === -1) {
    return `${[content.trimEnd(), '', '---', '', HEADINGS[lang], '', ...added].join('\n')}\n`;
  }
  const next = lines.findIndex(
    (line, index) => index > start && (isHeading(line) || /^---\s*$/.test(line.text)),
  );
  const section = lines.slice(start, next === -1 ? undefined : next);
  const at = section.findLast(({ text }) => text.trim() !== '')!.end;
  return [content.slice(0, at), ...added].join('\n') + content.slice(at);
}

/** A header that is not plain is left as it is. */
function mergeConnectsTo(content: string, links: readonly LinkSuggestion[]): string {
  const text =
    frontmatterSpan(content).kind === 'fused' ? repairFrontmatter(content)?.text : content;
  const span = frontmatterSpan(text);
  if (text === undefined || span.kind !== 'ok' || span.bom || span.eol !== '\n') return content;
  const lines = text.slice(span.yamlFrom, span.yamlTo).replace(/\n$/, '').split('\n');
  const found = lines.findIndex((line) => /^connects_to[ \t]*:/.test(line));
  const at = found === -1 ? lines.length : found;
  const end = found === -1 ? at : valueEnd(lines, at, lines.length);
  const known = linkedNames(lines.slice(at, end).join('\n')).map((title) => ({ title }));
  const items = newLinkSuggestions('', [...known, ...links]);
  const list = [
    'connects_to:',
    ...items.map(({ title }) => `  - ${JSON.stringify(`[[${title}]]`)}`),
  ];
  const yaml = lines.toSpliced(at, end - at, ...list).filter((line, index) => line || index > 0);
  const merged = `${text.slice(0, span.yamlFrom)}${yaml.join('\n')}\n${text.slice(span.closeFrom)}`;
  return frontmatterBody(merged) === frontmatterBody(text) ? merged : content;
}
