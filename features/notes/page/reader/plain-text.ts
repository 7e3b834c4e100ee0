// A note as plain text: what one reads, without its marks.

import { renderMarkdown } from '#features/rendering/common/markdown.ts';
import { VISUAL_NOTE_NAME_RE } from '#vault/common/paths/index-infra.ts';

const BLOCKS = new Set(
  'P DIV H1 H2 H3 H4 H5 H6 UL OL PRE BLOCKQUOTE TABLE TR FIGURE DETAILS SUMMARY HR'.split(' '),
);
const CONTROLS = '.zr-code-head, .zr-codegroup-tabs';

export function markdownToPlainText(markdown: string): string {
  // An inert document: nothing in it loads.
  const { body } = new DOMParser().parseFromString(renderMarkdown(markdown), 'text/html');
  for (const control of body.querySelectorAll(CONTROLS)) control.remove();
  for (const link of body.querySelectorAll<HTMLElement>('a.zr-wiki')) leaveOutDrawing(link);
  return textOf(body)
    .replace(/[ \t]+$/gm, '')
    .replace(/\n{3,}/g, '\n\n')
    .replace(/^\n+|\n+$/g, '')
    .replaceAll('\n\n- ', '\n- ');
}

/** Where a note shows a drawing, its text has only the name of a file. */
function leaveOutDrawing(link: HTMLElement): void {
  const before = link.previousSibling;
  const isEmbed = before?.textContent?.endsWith('!') ?? false;
  if (!before || !isEmbed || !VISUAL_NOTE_NAME_RE.test(link.dataset.target ?? '')) return;
  before.textContent = before.textContent!.slice(0, -1);
  link.remove();
}

function textOf(node: Node): string {
  if (node.nodeType === Node.TEXT_NODE) return layoutFree(node);
  const text = [...node.childNodes].map(textOf).join('');
  if (node.nodeName === 'BR') return '\n';
  if (node.nodeName === 'LI') return `\n- ${text}`;
  if (node.nodeName === 'TD' || node.nodeName === 'TH') return `\t${text}`;
  return BLOCKS.has(node.nodeName) ? `\n\n${text}\n\n` : text;
}

/** Line feeds between blocks only lay out the markup. */
function layoutFree({ textContent, parentElement }: Node): string {
  const text = textContent ?? '';
  return text.trim() === '' && text.includes('\n') && !parentElement?.closest('pre') ? '' : text;
}
