// Finds what a note refers to: links, embeds and pictures, outside its blocks of code.
//
// A line may be two million characters long. So nothing is looked for twice: when no `]` follows one
// bracket, none follows the next.

import { frontmatterEnd } from '#vault/common/header/frontmatter.ts';

interface Place {
  start: number;
  end: number;
}

export type Reference =
  | (Place & { kind: 'embed' | 'wikilink'; inner: string })
  | (Place & { kind: 'image' | 'link'; label: string; target: string })
  /** A picture that is a link. */
  | (Place & { kind: 'linked-image'; label: string; image: string; target: string });

/** Every reference of a note, in order. */
export function* referencesOf(source: string): Generator<Reference> {
  for (const [from, to] of proseOf(source)) {
    for (const reference of referencesIn(source.slice(from, to))) {
      yield { ...reference, start: from + reference.start, end: from + reference.end };
    }
  }
}

/** `Plan|the plan` in its parts; in a table the bar is written `\|`. */
export function splitInner(inner: string): { target: string; alias?: string; separator: string } {
  const bar = inner.indexOf('|');
  if (bar === -1) return { target: inner, separator: '|' };
  const separator = inner[bar - 1] === '\\' ? '\\|' : '|';
  const target = inner.slice(0, bar + 1 - separator.length);
  return { target, alias: inner.slice(bar + 1), separator };
}

/** The target without the heading or block that it names. */
export function linkTarget(raw: string): string {
  return raw.replace(/[#^].*/s, '').trim();
}

/** The header, then the body between its fences. An opening fence that nothing closes protects nothing. */
function* proseOf(source: string): Generator<[from: number, to: number]> {
  let from = frontmatterEnd(source);
  if (from > 0) yield [0, from];
  for (;;) {
    const open = source.indexOf('```', from);
    const close = open === -1 ? -1 : source.indexOf('```', open + 3);
    if (close === -1) return yield [from, source.length];
    yield [from, open];
    from = close + 3;
  }
}

/** Behind a picture that is a link: where it leads. */
const LEADS_TO = /\]\(([^)\s]{1,2000})\)/y;

function* referencesIn(text: string): Generator<Reference> {
  const nextClose = finder(text, /[\]\n]/g);
  const nextStop = finder(text, /[)\s]/g);
  const nextWord = finder(text, /\S/g);
  const nextQuote = finder(text, /"/g);

  function wikilink(open: number): { inner: string; end: number } | undefined {
    if (text[open + 1] !== '[') return undefined;
    const close = nextClose(open + 2);
    if (close === open + 2 || !text.startsWith(']]', close)) return undefined;
    return { inner: text.slice(open + 2, close), end: close + 2 };
  }

  function link(open: number): { label: string; target: string; end: number } | undefined {
    const close = nextClose(open + 1);
    if (!text.startsWith('](', close)) return undefined;
    const stop = nextStop(close + 2);
    if (stop === close + 2 || stop === text.length) return undefined;
    const end = text[stop] === ')' ? stop : -1;
    return {
      label: text.slice(open + 1, close),
      target: text.slice(close + 2, stop),
      end: end + 1,
    };
  }

  function linkedImage(open: number) {
    const image = link(open + 2);
    if (!image?.end) return undefined;
    LEADS_TO.lastIndex = image.end;
    const target = LEADS_TO.exec(text)?.[1];
    if (target === undefined) return undefined;
    return { label: image.label, image: image.target, target, end: LEADS_TO.lastIndex };
  }

  /** Behind the title of a picture, which starts after its target; 0 when it has none. */
  function titleEnd(from: number): number {
    const opening = nextWord(from);
    const closing = text[opening] === '"' ? nextQuote(opening + 1) : text.length;
    return text[closing + 1] === ')' ? closing + 2 : 0;
  }

  let done = 0;
  for (
    let open = text.indexOf('[');
    open !== -1;
    open = text.indexOf('[', Math.max(done, open + 1))
  ) {
    const isEmbed = open > done && text[open - 1] === '!';
    const start = isEmbed ? open - 1 : open;
    const inner = wikilink(open);
    const target = inner ? undefined : link(open);
    if (inner) {
      yield { kind: isEmbed ? 'embed' : 'wikilink', start, ...inner };
      done = inner.end;
    } else if (target) {
      const { label } = target;
      if (label.startsWith('![')) {
        const linked = linkedImage(open);
        if (linked) yield { kind: 'linked-image', start, ...linked };
        done = linked?.end ?? done; // else the picture comes next, by itself
        continue;
      }
      const end =
        target.end || (isEmbed ? titleEnd(open + label.length + 3 + target.target.length) : 0);
      if (end === 0 || (label === '' && !isEmbed)) continue;
      yield { kind: isEmbed ? 'image' : 'link', start, ...target, end };
      done = end;
    }
  }
}

/** Finds the next place of a pattern from places that only go forward. */
function finder(text: string, pattern: RegExp): (from: number) => number {
  let found = -1;
  return (from) => {
    if (found < from) {
      pattern.lastIndex = from;
      found = pattern.exec(text)?.index ?? text.length;
    }
    return found;
  };
}
