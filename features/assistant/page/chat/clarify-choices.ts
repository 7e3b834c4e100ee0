// The answers to a question that Kivo asks back, one press each.

import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import type { ClarifyRequest } from '../plan/clarify.ts';

/** `onPick` takes the request with the choice made. */
export function renderClarifyChoices(
  { choices }: ClarifyRequest,
  onPick: (message: string) => void,
): HTMLElement {
  const dom = createElement('<div class="kchat-clarify" role="group"></div>');
  dom.ariaLabel = translate('kivoChat.contract.choices');
  const buttons = choices.map(({ label, message }) => {
    const button = createElement<HTMLButtonElement>(
      '<button type="button" class="kchat-clarify-choice btn-secondary btn-sm" data-kivo-clarify="true"></button>',
    );
    button.textContent = label;
    button.title = message;
    button.addEventListener('click', () => {
      for (const other of buttons) other.disabled = true;
      button.dataset.picked = 'true';
      onPick(message);
    });
    return button;
  });
  dom.append(...buttons);
  return dom;
}
