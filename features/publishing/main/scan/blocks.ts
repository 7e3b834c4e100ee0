// A private note in the pieces within which its words belong together: paragraphs, headings, list items,
// lines of code and of the header. As written, and as shown: either may have been copied.

import { withoutTags } from '#features/extraction/common/markup.ts';
import { stripFrontmatter } from '#features/rendering/common/body.ts';
import { renderMarkdown } from '#features/rendering/common/markdown.ts';
import { frontmatterSpan, repairFrontmatter } from '#vault/common/header/frontmatter.ts';
import { visibleHtmlText } from './text.ts';

const CUTS =
  'p h1 h2 h3 h4 h5 h6 li div article section br blockquote pre tr td th table ul ol hr'.split(' ');

/** No text that is shown holds it. */
const CUT = '\0';

/** A longer note is read in pieces: as a whole it would take minutes and gigabytes. */
const PIECE = 500_000;
/** No passage is cut by the end of a piece: the next begins so much earlier. */
const OVERLAP = 1000;

export function noteBlocks(source: string): string[] {
  if (source.length <= PIECE) return blocksOf(source);
  const count = Math.ceil(source.length / PIECE);
  const pieces = Array.from({ length: count }, (_, i) =>
    source.slice(Math.max(0, i * PIECE - OVERLAP), (i + 1) * PIECE),
  );
  // One that begins inside a list or code would be parted elsewhere: so each counts as a block, too.
  return pieces.flatMap((piece) => [...blocksOf(piece), piece]);
}

function blocksOf(source: string): string[] {
  const shown = renderedBlocks(source);
  return [...new Set([...textBlocks(source), ...shown, ...shown.map(visibleHtmlText)])];
}

export function textBlocks(markdown: string): string[] {
  const text = markdown.replace(/^\uFEFF/, '');
  const whole =
    frontmatterSpan(text).kind === 'fused' ? (repairFrontmatter(text)?.text ?? text) : text;
  const lines = whole.split(/\r?\n/);
  const { kind, closeLine } = frontmatterSpan(whole);
  const bodyFrom = kind === 'ok' ? closeLine + 1 : 0;
  const values = lines
    .slice(1, Math.max(1, bodyFrom - 1))
    .map((line) => line.trimStart().replace(/^(?:[^:\s-][^:]*:\s*|-\s+)/, ''));
  return [...values, ...bodyBlocks(lines.slice(bodyFrom))];
}

function bodyBlocks(lines: readonly string[]): string[] {
  const blocks: string[] = [];
  let paragraph: string[] = [];
  let isCode = false;
  const endParagraph = () => {
    if (paragraph.length > 0) blocks.push(paragraph.join(' '));
    paragraph = [];
  };
  for (const line of lines.map((line) => line.trim())) {
    const isFence = /^(?:```|~~~)/.test(line);
    const standsAlone = isCode || /^(?:#{1,6}\s|[-*+]\s|\d+[.)]\s|>|\|)/.test(line);
    if (isFence || standsAlone || line === '') endParagraph();
    if (isFence) isCode = !isCode;
    else if (line !== '') (standsAlone ? blocks : paragraph).push(line);
  }
  endParagraph();
  return blocks;
}

function renderedBlocks(source: string): string[] {
  const html = renderMarkdown(stripFrontmatter(source)).replaceAll(CUT, ' ');
  return withoutTags(html, ({ name, source }) => (CUTS.includes(name) ? CUT : source))
    .split(CUT)
    .map(visibleHtmlText)
    .filter((text) => text !== '');
}
