// What a fetched page says, as plain text: quick, and for pages of any kind.

import { oneLine } from '#base/common/prose/cuts.ts';
import {
  decodeEntities,
  endsLine,
  firstElement,
  withoutComments,
  withoutElements,
  withoutTags,
} from '../common/markup.ts';

const MAIN_MIN_CHARS = 600;
export const TITLE_MAX_CHARS = 200;

const CHROME = ['nav', 'header', 'footer', 'aside', 'form'];
const BLOCKS = ['p', 'div', 'li', 'h1', 'h2', 'h3', 'h4', 'h5', 'h6', 'tr', 'section'];

export function plainPage(html: string): { title: string; text: string } {
  return { title: pageTitle(html), text: htmlToText(html) };
}

export function pageTitle(html: string): string {
  const title = firstElement(html, 'title')?.inner ?? '';
  return oneLine(decodeEntities(title)).slice(0, TITLE_MAX_CHARS);
}

/** The main part where the page marks one; without menus, headers and forms. */
export function htmlToText(html: string): string {
  const readable = withoutComments(withoutElements(html, ['script', 'style', 'noscript'])).replace(
    /^(?:\s*<[!?][^>]*>)+/,
    '',
  ); // what it says of its own kind
  const text = withoutTags(withoutElements(mainContent(readable), CHROME), (tag) =>
    endsLine(tag, BLOCKS) ? '\n' : ' ',
  );
  return decodeEntities(text)
    .replace(/[ \t\u00a0]+/g, ' ')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}

function mainContent(html: string): string {
  for (const name of ['main', 'article']) {
    const content = firstElement(html, name)?.inner ?? '';
    if (oneLine(withoutTags(content)).length >= MAIN_MIN_CHARS) return content;
  }
  return html;
}

/** What a piece of a page says, on one line. */
export function fragmentText(html: string): string {
  return oneLine(decodeEntities(withoutTags(html)));
}
