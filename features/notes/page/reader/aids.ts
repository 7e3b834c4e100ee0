// Around the text of a note: its folders above, its links and its size below.

import { escapeHtml } from '#base/common/escape-html.ts';
import { translate, translatePlural } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { backlinksOf } from '#features/graph/common/backlinks.ts';
import { baseName } from '#vault/common/paths/entries.ts';
import type { NoteNode, NoteNodes } from '../note/note-lists.ts';
import { renderedBlocks } from '../note/place.ts';

const MOST_CHIPS = 24;

/** The folders of a note: its own name stands in its title. */
export function renderBreadcrumb(
  container: HTMLElement,
  id: string | null,
  { onPick }: { onPick(folder: string): void },
): void {
  container.replaceChildren();
  container.ariaLabel = translate('noteReader.crumb.tip', { name: '' });
  const folders = (id ?? '').split('/').slice(0, -1).filter(Boolean);
  if (folders.length === 0) {
    container.append(
      createElement(
        '<span class="zr-crumb-seg zr-crumb-root" data-i18n="noteReader.crumb.root"></span>',
      ),
    );
  }
  for (const [at, name] of folders.entries()) {
    const path = folders.slice(0, at + 1).join('/');
    const button = document.createElement('button');
    button.type = 'button';
    button.className = 'zr-crumb-seg';
    button.dataset.crumbPath = path;
    button.textContent = name;
    button.title = translate('noteReader.crumb.tip', { name });
    button.addEventListener('click', (event) => {
      event.preventDefault();
      event.stopPropagation();
      onPick(path);
    });
    if (at > 0) {
      container.append(createElement('<span class="zr-crumb-sep" aria-hidden="true">/</span>'));
    }
    container.append(button);
  }
}

/** The notes that a note leads to, and those that lead to it. */
export function renderLinks(
  meta: HTMLElement,
  node: NoteNode | undefined,
  nodeById: NoteNodes,
): void {
  const sides = [
    ['.zr-out', node?.outgoing_links],
    ['.zr-in', backlinksOf(node)],
  ] as const;
  for (const [side, ids] of sides) {
    const section = meta.querySelector<HTMLElement>(side)!;
    section.hidden = !renderLinkChips(section.querySelector('.zr-chips')!, ids, nodeById);
  }
  meta.hidden = meta.querySelector('.zr-section:not([hidden])') === null;
}

/** Notes that do not exist are left out. False when none is left. */
function renderLinkChips(
  row: HTMLElement,
  ids: readonly string[] | undefined,
  nodeById: NoteNodes,
): boolean {
  const known = (ids ?? []).filter((id) => nodeById.has(id));
  const chips = known.slice(0, MOST_CHIPS).map((id) => {
    const chip = document.createElement('button');
    chip.type = 'button';
    chip.className = 'zr-chip ctl-chip';
    chip.value = chip.title = id;
    chip.textContent = nodeById.get(id)?.title || baseName(id);
    return chip;
  });
  row.replaceChildren(...chips);
  const rest = known.length - chips.length;
  if (rest > 0) row.append(createElement(`<span class="zr-chip-more">+${rest}</span>`));
  return known.length > 0;
}

/** Words, backlinks and properties of the note that `content` shows. */
export function renderFootnote(
  footnote: HTMLElement,
  content: HTMLElement,
  node: NoteNode | undefined,
  nodeById: NoteNodes,
): void {
  const properties = content.querySelectorAll('.zr-prop-row').length;
  const words = countWords(content);
  const backlinks = backlinksOf(node).filter((id) => nodeById.has(id)).length;
  const items = [count('words', words), count('backlinks', backlinks)];
  if (properties > 0) items.push(count('props', properties));
  footnote.innerHTML = items
    .map((text) => `<span class="zr-fn-item">${escapeHtml(text)}</span>`)
    .join('<span class="zr-fn-sep">·</span>');
  footnote.hidden = words === 0;
}

function count(what: 'words' | 'backlinks' | 'props', n: number): string {
  return translatePlural(`noteReader.footnote.${what}`, n);
}

function countWords(content: HTMLElement): number {
  let words = 0;
  for (const block of renderedBlocks(content)) {
    const text =
      block.querySelector(`${NOT_PLAIN}, ${STANDS_APART}`) || block.matches(NOT_PLAIN)
        ? writtenText(block)
        : block.textContent;
    words += text.match(/\S+/g)?.length ?? 0;
  }
  return words;
}

/** Labels, buttons and drawings, which come and go around what somebody wrote. */
const FURNITURE =
  '.zr-code-head, .zr-code-more, .zr-codegroup-tabs, .zr-preview-bar, .zr-sci-render, .ui-copy-rail, .zv-figure, .zv-mini, .qz-place';
const NOT_PLAIN = `${FURNITURE}, .zr-math`;
/** No white space need stand between these and their neighbours. */
const STANDS_APART = 'br, li, td, th, p, div, summary, h1, h2, h3, h4, h5, h6';

/** A formula counts as its source, so that the number stays once it is typeset. */
function writtenText(node: Node): string {
  if (!(node instanceof HTMLElement))
    return node.nodeType === Node.TEXT_NODE ? node.textContent! : '';
  if (node.matches(FURNITURE)) return '';
  if (node.dataset.tex !== undefined) return node.dataset.tex;
  const text = Array.from(node.childNodes, writtenText).join('');
  return node.matches(STANDS_APART) ? ` ${text} ` : text;
}
