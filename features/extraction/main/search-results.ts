// Results out of the pages of web search engines.

import type { WebHit } from '#contract/channels/web.ts';
import { attributeOf, decodeEntities, elementsOf, type Tag, tagsOf } from '../common/markup.ts';
import { isHttpUrl } from './public-web.ts';
import { fragmentText, TITLE_MAX_CHARS } from './web-text.ts';

const SNIPPET_MAX_CHARS = 320;

export function parseDuckLite(html: string, limit: number): WebHit[] {
  const snippets = elementsOf(html, (tag) => tag.name === 'td' && hasClass(tag, 'result-snippet'));
  return duckHits(html, 'result-link', snippets, limit);
}

export function parseDuckHtml(html: string, limit: number): WebHit[] {
  const snippets = elementsOf(html, (tag) => hasClass(tag, 'result__snippet'), 'a');
  return duckHits(html, 'result__a', snippets, limit);
}

/** The first link belongs to the first snippet, the second to the second. */
function duckHits(
  html: string,
  linkClass: string,
  snippets: Iterable<{ inner: string }>,
  limit: number,
): WebHit[] {
  const texts = Array.from(snippets, ({ inner }) => inner);
  const links = elementsOf(html, (tag) => tag.name === 'a' && hasClass(tag, linkClass));
  const hits: WebHit[] = [];
  let index = -1;
  for (const { tag, inner } of links) {
    const href = attributeOf(tag, 'href');
    if (href === undefined) continue;
    index++;
    const url = unwrapDuckUrl(decodeEntities(href));
    const title = fragmentText(inner);
    if (!url || !isHttpUrl(url) || !title) continue;
    hits.push(hit(title, url, fragmentText(texts[index] ?? '')));
    if (hits.length === limit) break;
  }
  return hits;
}

/** Results lead through the engine, which knows where they go. */
function unwrapDuckUrl(href: string): string | undefined {
  const url = URL.parse(href, 'https://duckduckgo.com/');
  if (!url) return undefined;
  const target = url.searchParams.get('uddg');
  return target || (/^https?:$/.test(url.protocol) ? url.href : undefined);
}

export function parseBrave(html: string, limit: number): WebHit[] {
  const starts = Array.from(tagsOf(html))
    .filter(({ source }) => /^<div\s+class=["']?snippet[^>]*\sdata-type=["']?web\b/i.test(source))
    .map(({ start }) => start);
  const hits: WebHit[] = [];
  for (const [index, start] of starts.entries()) {
    const found = braveHit(html.slice(start, starts[index + 1]));
    if (found) hits.push(found);
    if (hits.length === limit) break;
  }
  return hits;
}

function braveHit(block: string): WebHit | undefined {
  const url = firstAddress(block);
  if (!url || !isHttpUrl(url)) return undefined;
  const isTitle = (tag: Tag) => hasClass(tag, 'search-snippet-title');
  const [titled] = elementsOf(block, isTitle, 'div');
  const titleTag = titled ? undefined : tagsOf(block).find(isTitle);
  const title = fragmentText(titled?.inner ?? (titleTag && attributeOf(titleTag, 'title')) ?? '');
  if (!title) return undefined;
  const isContent = (tag: Tag) => attributeOf(tag, 'class')?.startsWith('content') === true;
  const [content] = elementsOf(block, isContent, 'div');
  return hit(title, url, fragmentText(content?.inner ?? ''));
}

function firstAddress(block: string): string | undefined {
  for (const tag of tagsOf(block)) {
    const href = tag.name === 'a' ? attributeOf(tag, 'href') : undefined;
    if (href && /^https?:\/\//.test(href)) return decodeEntities(href);
  }
  return undefined;
}

function hasClass(tag: Tag, part: string): boolean {
  return !tag.isClosing && attributeOf(tag, 'class')?.includes(part) === true;
}

function hit(title: string, url: string, snippet: string): WebHit {
  return {
    title: title.slice(0, TITLE_MAX_CHARS),
    url,
    snippet: snippet.slice(0, SNIPPET_MAX_CHARS),
  };
}
