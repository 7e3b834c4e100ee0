// One line at the foot of the Studio about something that failed, and the way to try it again.

import { createElement } from '#base/ui/markup.ts';

export function createWarning(className: string) {
  const dom = createElement(`
    <div class="np-warning ${className}" role="alert" hidden>
      <span class="tx-status err"></span>
      <button type="button" class="btn-ghost btn-sm" data-i18n="kivoPages.retry"></button>
    </div>`);
  let retry: (() => unknown) | undefined;
  dom.querySelector('button')!.addEventListener('click', () => retry?.());
  return {
    dom,
    show(text: string, onRetry: () => unknown): void {
      dom.querySelector('span')!.textContent = text;
      retry = onRetry;
      dom.hidden = false;
    },
    hide(): void {
      dom.hidden = true;
    },
  };
}
