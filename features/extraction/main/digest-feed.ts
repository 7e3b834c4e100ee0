// What a feed, or a page, has to say to the morning: a few titles, each with where it leads and how it
// begins.

import { cutText, oneLine } from '#base/common/prose/cuts.ts';
import type { WebHit } from '#contract/channels/web.ts';
import { attributeOf, elementsOf, firstElement, tagsOf } from '../common/markup.ts';
import { fragmentText, plainPage } from './web-text.ts';

const TITLE_MAX_CHARS = 200;
const URL_MAX_CHARS = 400;
const SNIPPET_MAX_CHARS = 280;

/** The items of a feed, at most `limit`; any other page is one result. */
export function digestHits(body: string, url: string, limit: number): WebHit[] {
  return /<(?:rss|feed|item|entry)\b/i.test(body)
    ? extractFeedItems(body, limit)
    : [extractPageResult(body, url)];
}

function extractFeedItems(feed: string, limit: number): WebHit[] {
  const items: WebHit[] = [];
  for (const { inner } of elementsOf(feed, ({ name }) => name === 'item' || name === 'entry')) {
    const item = readItem(inner);
    if (item) items.push(item);
    if (items.length === limit) break;
  }
  return items;
}

function readItem(block: string): WebHit | undefined {
  const title = firstElement(block, 'title')?.inner;
  const url =
    firstElement(block, 'link')?.inner || linkTarget(block) || firstElement(block, 'guid')?.inner;
  const [text] = elementsOf(block, ({ name }) =>
    ['description', 'summary', 'content'].includes(name),
  );
  if (!title && !url && !text?.inner) return undefined;
  return {
    title: cutText(feedText(title ?? ''), TITLE_MAX_CHARS) || '(sans titre)',
    url: cutText(feedText(url ?? ''), URL_MAX_CHARS),
    snippet: cutText(feedText(text?.inner ?? ''), SNIPPET_MAX_CHARS),
  };
}

/** Some feeds write the address into the tag. */
function linkTarget(block: string): string | undefined {
  for (const tag of tagsOf(block)) {
    const target = tag.name === 'link' ? attributeOf(tag, 'href') : undefined;
    if (target) return target;
  }
  return undefined;
}

function extractPageResult(page: string, url: string): WebHit {
  const { title, text } = plainPage(page);
  return { title: title || url, url, snippet: cutText(oneLine(text), SNIPPET_MAX_CHARS) };
}

/** Feeds write their texts plainly, escaped or in sections of their own, with markup in any of them. */
function feedText(markup: string): string {
  return fragmentText(fragmentText(markup.replaceAll('<![CDATA[', '').replaceAll(']]>', '')));
}
