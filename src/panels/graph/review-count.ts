// How many notes and cards are due for review, in the window's bar.

import './review-count.css';
import { iconHtml } from '../../../common/icons.ts';
import { translate } from '../../core/i18n.ts';
import { createElement } from '../../core/markup.ts';
import { registerRelocalizer } from '../../core/relocalize.ts';
import { fireSrOpen } from '../../core/reviews.ts';

/**
 * The panel needs nothing but the number, which it asks for at each refresh.
 */
export interface SrStatusOptions {
  srSys: { dueCount(): number };
}

export function createSrStatusPanel({ srSys }: SrStatusOptions) {
  const dom = createElement(`
    <button type="button" id="sr-due" class="btn-ghost" data-i18n-title="topbar.srDue.tip">
      ${iconHtml('sunrise')}<span id="sr-due-count"></span>
    </button>`);
  // Without a bar the button stays outside the page, and the count is still found, since it is
  // looked up in the button itself.
  document.querySelector('.bar-side')?.append(dom);
  const count = dom.querySelector<HTMLElement>('#sr-due-count')!;
  dom.addEventListener('click', () => fireSrOpen());

  function refreshCount(): void {
    const n = srSys.dueCount();
    count.textContent = translate('sr.dueCount', { n });
    count.classList.toggle('zero', n === 0);
  }
  registerRelocalizer(refreshCount);
  // Nothing here watches the number, so whoever changes it has to call `refreshCount`.
  return { refreshCount };
}
