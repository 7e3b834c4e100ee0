// A link to a page that a research found. Its address comes from outside: only web pages open.

import { isHttpUrl } from '#features/commands/common/tools.ts';
import { siteOf } from './figures.ts';

export function createPageLink(className: string): HTMLAnchorElement {
  const link = document.createElement('a');
  link.className = className;
  link.target = '_blank';
  link.rel = 'noopener noreferrer';
  return link;
}

export function showPageLink(
  link: HTMLAnchorElement,
  { url, title }: { url: string; title: string },
): void {
  if (isHttpUrl(url)) link.href = url;
  else link.removeAttribute('href');
  link.title = url;
  link.textContent = title || siteOf(url);
}
