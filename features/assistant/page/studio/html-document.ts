// A page as a model writes it: the document in its reply, and what people see of it.

import { validateHtml } from '../../common/html-rules.ts';

/** Empty when the reply holds no document: an excuse is no page. */
export function extractHtmlDocument(reply: string): string {
  const text = reply
    .trim()
    .replace(/^```(?:html)?\s*/i, '')
    .replace(/\s*```$/, '');
  const start = text.search(/<!doctype\b|<html\b/i);
  return start === -1 ? '' : text.slice(start).trim();
}

/** The corrected page, unless it is none or breaks rules that `page` keeps. */
export function correctedPage(page: string, reply: string): string {
  const next = extractHtmlDocument(reply);
  if (next === '') return page;
  return validateHtml(next).ok || !validateHtml(page).ok ? next : page;
}

/** What has no end hides all that follows, as in a browser. */
export function htmlVisibleText(html: string): string {
  return html
    .replace(/<(script|style)\b.*?(?:<\/\1\s*>|$)/gis, ' ')
    .replace(/<!--.*?(?:-->|$)/gs, ' ')
    .replace(/<[^>]*(?:>|$)/g, ' ')
    .replace(/&#?\w+;/g, ' ')
    .replace(/\s+/g, ' ')
    .trim();
}
