// Reads markup that nobody vouches for as text. It goes forward only: the time grows with the length of
// the markup, whatever is opened and never closed in it.

import { decodeHTMLStrict } from 'entities/decode';

export interface Tag {
  /** In lower case. */
  name: string;
  isClosing: boolean;
  /** As written, from `<` to `>`. */
  source: string;
  start: number;
  end: number;
}

/** A tag ends with the next `>`. */
export function* tagsOf(markup: string): Generator<Tag> {
  const opening = /<(\/?)([a-z][\w:-]*)/gi;
  for (;;) {
    const found = opening.exec(markup);
    if (!found) return;
    const end = markup.indexOf('>', opening.lastIndex) + 1;
    if (end === 0) return;
    opening.lastIndex = end;
    const [, slash, name = ''] = found;
    const source = markup.slice(found.index, end);
    yield { name: name.toLowerCase(), isClosing: slash !== '', source, start: found.index, end };
  }
}

export interface Element {
  tag: Tag;
  inner: string;
  /** Behind its closing tag. */
  end: number;
}

/**
 * The elements whose opening tag is wanted, one after the other and never one in another, each up to the
 * first closing tag of its name, or of `closedBy`. What is never closed is none.
 */
export function* elementsOf(
  markup: string,
  isWanted: (tag: Tag) => boolean,
  closedBy?: string,
): Generator<Element> {
  const neverClosed = new Set<string>();
  let last = 0;
  for (const tag of tagsOf(markup)) {
    const name = closedBy ?? tag.name;
    if (tag.start < last || tag.isClosing || neverClosed.has(name) || !isWanted(tag)) continue;
    const closing = closingTag(markup, name, tag.end);
    if (closing) {
      last = closing.end;
      yield { tag, inner: markup.slice(tag.end, closing.start), end: last };
    } else {
      neverClosed.add(name); // looked for once: a page may open a million
    }
  }
}

function closingTag(markup: string, name: string, from: number) {
  const closing = new RegExp(`</${name}(?=[\\s/>])`, 'gi');
  closing.lastIndex = from;
  const found = closing.exec(markup);
  const end = found ? markup.indexOf('>', found.index) + 1 : 0;
  return found && end > 0 ? { start: found.index, end } : undefined;
}

export function firstElement(markup: string, name: string): Element | undefined {
  const [first] = elementsOf(markup, (tag) => tag.name === name);
  return first;
}

/** A space stands for each element of these names. */
export function withoutElements(markup: string, names: readonly string[]): string {
  const kept: string[] = [];
  let last = 0;
  for (const { tag, end } of elementsOf(markup, ({ name }) => names.includes(name))) {
    kept.push(markup.slice(last, tag.start));
    last = end;
  }
  return [...kept, markup.slice(last)].join(' ');
}

/** A space stands for each comment. */
export function withoutComments(markup: string): string {
  const kept: string[] = [];
  let last = 0;
  for (;;) {
    const start = markup.indexOf('<!--', last);
    const end = start === -1 ? -1 : markup.indexOf('-->', start + 4);
    if (end === -1) return [...kept, markup.slice(last)].join(' ');
    kept.push(markup.slice(last, start));
    last = end + 3;
  }
}

/** A space stands for each tag, or what `textOf` gives for it. */
export function withoutTags(markup: string, textOf: (tag: Tag) => string = () => ' '): string {
  const parts: string[] = [];
  let last = 0;
  for (const tag of tagsOf(markup)) {
    parts.push(markup.slice(last, tag.start), textOf(tag));
    last = tag.end;
  }
  return parts.join('') + markup.slice(last);
}

/** Whether a line ends where this tag stands. */
export function endsLine({ name, isClosing }: Tag, blocks: readonly string[]): boolean {
  return name === 'br' || (isClosing && blocks.includes(name));
}

/** An attribute's value as written; undefined without one. */
export function attributeOf({ source }: Tag, name: string): string | undefined {
  const found = new RegExp(`[\\s"']${name}=(?:"([^"]*)"|'([^']*)'|([^\\s"'>]+))`, 'i').exec(source);
  return found?.[1] ?? found?.[2] ?? found?.[3];
}

/**
 * Every name that a browser knows, and numbers but for those of no character. A no-break space becomes a
 * plain one.
 */
export function decodeEntities(text: string): string {
  return decodeHTMLStrict(text).replaceAll('\ufffd', '').replaceAll('\u00a0', ' ');
}
