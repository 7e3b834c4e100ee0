// What a web research and its pages are called, wherever they are shown.

import { fnv1a32 } from '#base/common/fnv1a.ts';
import { cutText } from '#base/common/prose/cuts.ts';

let researches = 0;

export function newResearchId(now = Date.now()): string {
  return `r-${now.toString(36)}-${++researches}`;
}

/** One page has one id, whoever found it and whatever was added to its address to follow readers. */
export function sourceIdForUrl(url: string): string {
  return `s-${fnv1a32(normaliseSourceUrl(url)).toString(36)}`;
}

function normaliseSourceUrl(text: string): string {
  const url = URL.parse(text.trim());
  if (!url) return cutText(text.trim(), 500);
  url.hash = '';
  const kept = [...url.searchParams].filter(([name]) => !/^utm_/i.test(name));
  url.search = new URLSearchParams(kept).toString();
  return url.pathname === '/' && url.search === '' ? url.href.replace(/\/$/, '') : url.href;
}
