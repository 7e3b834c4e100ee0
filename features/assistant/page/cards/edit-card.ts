// What a proposed edit changes in a note, word by word, with what makes it risky said first.

import './edit-card.css';
import { iconHtml } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import type { EditHunk, EditWarning } from '../tools/edit/report.ts';

/**
 * Builds the card for a proposed edit: the warnings that have words come first, then one group
 * holding a block per hunk. Each hunk body is drawn by fillHunkBody, which caps the changed text,
 * trims the unchanged text around it and returns how much it held back. That count decides whether
 * a button appears, and clicking it draws the same body again without limits. The card keeps no
 * state beyond its elements.
 */
export interface EditPreview {
  hunks: readonly EditHunk[];
  warnings: readonly EditWarning[];
}

/** Characters of unchanged text beside a change. */
const CONTEXT = 80;
/** Unchanged text up to that length is shown whole. */
const SHORT_CONTEXT = 2 * CONTEXT + 3;
/**
 * Budget of changed characters for one hunk, shared by its inserted and deleted parts. Unchanged
 * text does not draw on it.
 */
const MOST_CHANGED = 1600;

export function renderEditCard({ hunks, warnings }: EditPreview): HTMLElement {
  const card = createElement('<div class="kchat-edit"></div>');
  const diff = createElement(
    '<div class="kchat-edit-diff" role="group" data-i18n-aria-label="kivoChat.edit.diffLabel"></div>',
  );
  diff.append(...hunks.map(renderEditHunk));
  for (const warning of warnings) {
    const text = editWarningText(warning);
    if (!text) continue;
    const line = createElement(
      `<div class="kchat-edit-warn">${iconHtml('warn')}<span></span></div>`,
    );
    line.dataset.kind = warning.kind;
    // Set as text, not markup, because the words can contain note paths and link names.
    line.lastElementChild!.textContent = text;
    card.append(line);
  }
  card.append(diff);
  return card;
}

export function renderEditHunk(hunk: EditHunk): HTMLElement {
  const block = createElement(`
    <div class="kchat-edit-hunk"><div class="kchat-edit-label"></div><div class="kchat-edit-body"></div></div>`);
  block.dataset.op = hunk.op;
  const [label, body] = [...block.children] as [HTMLElement, HTMLElement];
  label.textContent = hunk.label;
  const n = fillHunkBody(body, hunk, false);
  if (n > 0) {
    const more = createElement<HTMLButtonElement>(
      '<button type="button" class="kchat-diff-more btn-ghost btn-sm"></button>',
    );
    more.textContent = translate('kivoChat.edit.showAll', { n });
    more.addEventListener('click', () => {
      // The full drawing empties the body first, so it replaces the shortened one instead of
      // following it.
      fillHunkBody(body, hunk, true);
      more.remove();
    });
    block.append(more);
  }
  return block;
}

/** Answers how many changed characters were left out. */
export function fillHunkBody(
  body: HTMLElement,
  { removed, parts }: Pick<EditHunk, 'removed' | 'parts'>,
  isFull: boolean,
): number {
  let room = isFull ? Number.POSITIVE_INFINITY : MOST_CHANGED;
  let hidden = 0;
  body.replaceChildren();
  for (const [at, part] of parts.entries()) {
    // With nothing removed, line breaks that lead an insertion would show as blank space, so they
    // go. This happens before counting, so they are not reported as hidden.
    const text = part.kind === 'ins' && !removed ? part.text.replace(/^[\r\n]+/, '') : part.text;
    if (part.kind === 'eq') {
      // The first part has no change before it and the last none after it, so their position tells
      // which end of the text lies next to a change.
      body.append(isFull ? text : shortenContext(text, at > 0, at < parts.length - 1));
      continue;
    }
    // With parts of 1000 and 900 characters, the first is shown whole and leaves room for 600; the
    // second shows 600 and adds 300 to the hidden count. An infinite room cuts nothing.
    const shown = text.slice(0, room);
    room -= shown.length;
    hidden += text.length - shown.length;
    // Once the room is used up, later changes still count as hidden but leave no empty element
    // behind.
    if (!shown) continue;
    const change = document.createElement(part.kind);
    change.className = `kchat-diff-${part.kind}`;
    change.textContent = shown;
    body.append(change);
  }
  return hidden;
}

/**
 * Cuts unchanged text down to the ends that touch a change. Up to 163 characters it stays whole,
 * since 80 + 3 + 80 would be no shorter. A last part keeps its start, a first part its end, and a
 * part between two changes keeps both.
 */
export function shortenContext(text: string, hasBefore: boolean, hasAfter: boolean): string {
  if (text.length <= SHORT_CONTEXT) return text;
  const [start, end] = [text.slice(0, CONTEXT), text.slice(-CONTEXT)];
  if (!hasAfter) return `${start} …`;
  return hasBefore ? `${start} … ${end}` : `… ${end}`;
}

/** Empty for a warning without words. */
function editWarningText(warning: EditWarning): string {
  const say = (key: string, values?: Record<string, string | number>) =>
    translate(`kivoChat.edit.warn.${key}`, values);
  switch (warning.kind) {
    case 'whole_body':
      return say('wholeBody');
    case 'links_removed': {
      const links = warning.links.map((link) => `[[${link}]]`).join(', ');
      return say('linksRemoved', { n: warning.links.length, links });
    }
    case 'removes_most':
      return say('removesMost', { percent: warning.percent });
    case 'removes_large':
      return say('removesLarge', { n: warning.chars });
    case 'empties_note':
      return say('emptiesNote');
    case 'other_note':
      return say('otherNote', { path: warning.path });
    case 'frontmatter_repaired':
      return say('frontmatterRepaired');
    // A kind not listed here gives an empty text, and renderEditCard then skips the line.
    default:
      return '';
  }
}

export function editCountText({ hunks }: EditPreview): string {
  const n = hunks.length;
  return translate(`kivoChat.edit.count.${n === 1 ? 'one' : 'other'}`, { n });
}
