// Parts that every sheet and dialog shares.

import { iconHtml } from '../common/icons.ts';
import { createElement } from './markup.ts';

/** The head stays in view while the content scrolls below it. Answers the element. */
export function makeStickyHead<Head extends HTMLElement>(head: Head, background?: string): Head {
  head.classList.add('ui-sticky-head');
  if (background) head.style.setProperty('--ui-sticky-head-bg', background);
  return head;
}

export function makeCloseButton(onClose: () => void): HTMLButtonElement {
  const button = createElement<HTMLButtonElement>(
    `<button type="button" class="ctl-close ui-close" data-i18n-aria-label="common.close">${iconHtml('close')}</button>`,
  );
  button.addEventListener('click', (event) => {
    event.stopPropagation();
    onClose();
  });
  return button;
}
