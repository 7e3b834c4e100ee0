// An article as its page marks it: title, author, date and paragraphs, without what stands around them.

import { Parser } from 'htmlparser2';
import { oneLine } from '#base/common/prose/cuts.ts';

export interface ReadablePage {
  title: string;
  /** Paragraphs, with an empty line between them. */
  text: string;
  author?: string;
  /** As the page writes it. */
  date?: string;
}

const CHROME = new Set([
  ...['script', 'style', 'noscript', 'nav', 'aside', 'header', 'footer', 'form', 'iframe', 'svg'],
  'button',
]);

/** Elements of which the first one counts. */
const LANDMARKS = new Set(['article', 'main', 'h1']);

/** Behind them a line ends, however the page is written. */
const BLOCKS = new Set([
  ...['p', 'div', 'section', 'li', 'dt', 'dd', 'tr', 'td', 'th', 'blockquote', 'pre', 'br', 'hr'],
  ...['h1', 'h2', 'h3', 'h4', 'h5', 'h6', 'figcaption', 'article', 'main'],
]);

/** With fewer characters the page does not mark its paragraphs. */
const MIN_PARAGRAPHS_CHARS = 200;

/** From one piece of text to another. */
interface Range {
  from: number;
  to: number;
}

/** A hostile page can keep it busy for minutes: call it in a thread that has a deadline. */
export function extractReadable(html: string): ReadablePage {
  const { pieces, paragraphs, firstOf, title, time, fact } = readPage(html);
  const textOf = ({ from, to }: Range) => pieces.slice(from, to).join('');
  const textsIn = (outer: Range) =>
    paragraphs.filter(({ from, to }) => from >= outer.from && to <= outer.to).map(textOf);

  const body = { from: 0, to: pieces.length };
  const containers = [firstOf('article'), firstOf('main'), body].filter(
    (range) => range !== undefined,
  );
  const sizes = containers.map((range) => textsIn(range).join('').length);
  const container = containers[sizes.indexOf(Math.max(...sizes))]!;
  const text = textsIn(container)
    .map((paragraph) => oneLine(paragraph))
    .filter((paragraph) => paragraph !== '')
    .join('\n\n');

  const heading = firstOf('h1');
  const author = (fact('author') || fact('article:author')).trim();
  const date = (fact('article:published_time') || fact('date') || time).trim();
  return {
    title: (fact('og:title') || title || (heading ? textOf(heading) : '')).trim(),
    text: text.length < MIN_PARAGRAPHS_CHARS ? looseText(textOf(container)) : text,
    ...(author && { author }),
    ...(date && { date }),
  };
}

function looseText(text: string): string {
  return text
    .replace(/[ \t]+/g, ' ')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
}

/** Notes where things stand, instead of building a tree as large as a page would like it. */
function readPage(html: string) {
  const pieces: string[] = [];
  const paragraphs: Range[] = [];
  const landmarks = new Map<string, Range & { depth: number }>();
  const properties = new Map<string, string>();
  const names = new Map<string, string>();
  const titles: string[] = [];
  let isInTitle = false;
  let time = '';
  let chromeDepth = 0;
  let paragraph: number | undefined;
  let isLineOver = false;

  function endParagraph(): void {
    if (paragraph !== undefined) paragraphs.push({ from: paragraph, to: pieces.length });
    paragraph = undefined;
  }

  const parser = new Parser({
    onopentag(name, attributes) {
      if (CHROME.has(name)) chromeDepth++;
      if (BLOCKS.has(name)) isLineOver = true;
      if (chromeDepth > 0) return;
      if (name === 'p') {
        endParagraph(); // as in a browser, whatever stands between the two
        paragraph = pieces.length;
      } else if (name === 'meta') {
        const { property, name: key, content = '' } = attributes;
        if (property !== undefined && !properties.has(property)) properties.set(property, content);
        if (key !== undefined && !names.has(key)) names.set(key, content);
      } else if (name === 'time') {
        time ||= attributes.datetime ?? '';
      } else if (name === 'title') {
        isInTitle = true;
        titles.push('');
      } else if (LANDMARKS.has(name)) {
        const first = landmarks.get(name);
        if (!first)
          landmarks.set(name, { from: pieces.length, to: Number.POSITIVE_INFINITY, depth: 1 });
        else if (first.depth > 0) first.depth++;
      }
    },
    ontext(text) {
      if (chromeDepth > 0) return;
      if (isInTitle) {
        titles.push(titles.pop() + text);
        return;
      }
      const isJoined = isLineOver && /\S$/.test(pieces.at(-1) ?? '') && /^\S/.test(text);
      pieces.push(isJoined ? `\n${text}` : text);
      isLineOver = false;
    },
    onclosetag(name) {
      if (BLOCKS.has(name)) isLineOver = true;
      if (chromeDepth > 0) {
        if (CHROME.has(name)) chromeDepth--;
        return;
      }
      if (name === 'p') endParagraph();
      if (name === 'title') isInTitle = false;
      const first = landmarks.get(name);
      if (first && first.depth > 0 && --first.depth === 0) first.to = pieces.length;
    },
  });
  parser.end(html);
  return {
    pieces,
    paragraphs,
    firstOf: (name: string): Range | undefined => landmarks.get(name),
    title: titles[0],
    time,
    fact: (key: string) => properties.get(key) || names.get(key) || '',
  };
}
