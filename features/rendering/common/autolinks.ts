// Bare addresses in running text: where each begins and ends, and how it shows.
//
// The bounds are those of the live editor, so a note has the same links in reading and in editing.

import { escapeHtml } from '#base/common/escape-html.ts';
import { MARK_START } from './tape.ts';

export interface Autolink {
  start: number;
  end: number;
  html: string;
}

/** Nothing in the text is an address without one of these. */
const HINT = /:\/\/|www\.|@|<|mailto:|xmpp:/;

const LABEL = '[a-zA-Z0-9](?:[a-zA-Z0-9-]{0,61}[a-zA-Z0-9])?';
const ANGLED = [
  `[a-zA-Z][a-zA-Z0-9+.-]{1,31}:[^\\s<>${MARK_START}]*`,
  `[\\w.!#$%&'*+/=?^{|}~\`-]+@${LABEL}(?:\\.${LABEL})*`,
].join('|');

/** An address between angle brackets, or the start of a bare one. Emphasis may open before it. */
const START = new RegExp(
  [
    `<(?<angled>${ANGLED})>`,
    '(?<![a-zA-Z0-9]_{0,3})(?<web>www\\.|https?://)',
    '(?<![\\w.+-])(?=[\\w.+-]{1,100}@)',
    '(?<!\\w)(?<scheme>mailto:|xmpp:)',
  ].join('|'),
  'g',
);

/** At least two labels: "localhost" is no address. */
const HOST_AND_PATH = new RegExp(
  `[\\w-]{1,63}(?:\\.[\\w-]{1,63}){1,10}(?:/[^\\s<${MARK_START}]*)?`,
  'y',
);
const EMAIL = /[\w.+-]+@[\w-]+(?:\.[\w.-]+)+/y;
const XMPP_RESOURCE = /\/[a-zA-Z0-9@.]+/y;

export function findAutolinks(text: string): Autolink[] {
  const links: Autolink[] = [];
  if (!HINT.test(text)) return links;
  const starts = new RegExp(START);
  for (let found = starts.exec(text); found; found = starts.exec(text)) {
    const start = found.index;
    const { angled, web, scheme = '' } = found.groups!;
    const from = start + (web ?? scheme).length;
    let end =
      angled !== undefined ? starts.lastIndex : web ? webEnd(text, from) : emailEnd(text, from);
    if (scheme === 'xmpp:' && end !== -1) end = matchEnd(XMPP_RESOURCE, text, end) ?? end;
    if (end !== -1) {
      const shown = angled ?? text.slice(start, end);
      const prefix =
        web === 'www.' ? 'http://' : /^[a-z][a-z0-9+.-]{1,31}:/i.test(shown) ? '' : 'mailto:';
      links.push({ start, end, html: addressHtml(prefix + shown, shown) });
    }
    starts.lastIndex = end === -1 ? start + 1 : end;
  }
  return links;
}

/** The markup of a link that leaves the note; without an address that is safe to open, its ink. */
export function linkTags(address: string, isSafe: RegExp): { open: string; close: string } {
  if (!isSafe.test(address)) return { open: '<span class="zr-link">', close: '</span>' };
  const href = escapeHtml(address);
  return {
    open: `<a class="zr-link" href="${href}" target="_blank" rel="noreferrer">`,
    close: '</a>',
  };
}

function addressHtml(address: string, shown: string): string {
  const { open, close } = linkTags(address, /^(?:https?|mailto):/i);
  return open + escapeHtml(shown) + close;
}

/** Where a web address ends whose host begins at `from`; -1 when that is no host. */
function webEnd(text: string, from: number): number {
  const match = text.slice(from, matchEnd(HOST_AND_PATH, text, from) ?? from);
  const end = withoutClosingSigns(match);
  const host = match.slice(0, end).split('/', 1)[0]!;
  const labels = host.split('.').slice(-2);
  return labels.length < 2 || labels.some((label) => label.includes('_')) ? -1 : from + end;
}

/** Signs that end a sentence, and brackets that opened before the address, are not part of it. */
function withoutClosingSigns(address: string): number {
  let end = address.length;
  let unopened = count(address, ')') - count(address, '(');
  for (;;) {
    const last = address[end - 1]!;
    if (last === ')' && unopened > 0) unopened--;
    else if (last === ';') {
      const entity = /&(?:#\d+|#x[\da-f]+|\w+);$/.exec(address.slice(Math.max(0, end - 40), end));
      if (!entity) return end;
      end -= entity[0].length - 1;
    } else if (!/[?!.,:*_~]/.test(last)) return end;
    end--;
  }
}

/** Where an e-mail address ends that begins at `from`; -1 when there is none. */
function emailEnd(text: string, from: number): number {
  const end = matchEnd(EMAIL, text, from);
  const last = text[(end ?? 0) - 1];
  if (end === undefined || last === '_' || last === '-') return -1;
  return last === '.' ? end - 1 : end;
}

/** Where a sticky pattern ends that begins at `from`, if it matches there. */
function matchEnd(pattern: RegExp, text: string, from: number): number | undefined {
  pattern.lastIndex = from;
  return pattern.test(text) ? pattern.lastIndex : undefined;
}

function count(text: string, character: string): number {
  return text.split(character).length - 1;
}
