// What stands in place of a file that cannot be shown: an icon, what it is, what to do.

import { iconHtml, type UiIcon } from '#base/common/icons.ts';
import { createElement } from '#base/ui/markup.ts';

/** Title and message are plain text. */
export function previewStateBlock(icon: UiIcon, title: string, message: string): HTMLElement {
  const block = createElement(`<div class="fpv-state">
    <span class="fpv-state-icon">${iconHtml(icon)}</span>
    <p class="fpv-state-title"></p>
    <p class="fpv-state-msg"></p>
  </div>`);
  block.querySelector('.fpv-state-title')!.textContent = title;
  block.querySelector('.fpv-state-msg')!.textContent = message;
  return block;
}
