// A panel beside a note, in the note's own sheet: drawings are chosen, edited and remembered in one.

import './panel.css';
import { iconHtml } from '#base/common/icons.ts';
import { createElement } from '#base/ui/markup.ts';
import { registerOverlay } from '#base/ui/overlays.ts';

export interface PanelOptions {
  /** Holds the panel. */
  sheet: HTMLElement;
  className?: string;
  titleKey: string;
  /** Between the title and the buttons. */
  content: string;
  /** Buttons, the one that leaves first. */
  buttons: string;
  /** Its close button, its first button and Escape. */
  onClose(): void;
  /** Answering true keeps it open when somebody presses Escape. */
  keepsOpen?(): boolean;
  /** Gives the focus back to the note. */
  restoreFocus(): void;
}

export function createSheetPanel(options: PanelOptions) {
  const { sheet, className = '', titleKey, onClose } = options;
  const el =
    createElement(`<aside class="zv-drawer ${className} ctl-menu" role="dialog" tabindex="-1" hidden data-i18n-aria-label="${titleKey}">
    <header class="zv-drawer__head">
      <b class="zv-drawer__title" data-i18n="${titleKey}"></b>
      <span class="zv-drawer__scope"></span>
      <button type="button" class="zv-drawer__close tx-btn ctl-close" data-i18n-title="common.closeEsc" data-i18n-aria-label="common.close">${iconHtml('close')}</button>
    </header>
    ${options.content}
    <footer class="zv-actions">${options.buttons}</footer>
  </aside>`);
  const find = <Kind extends HTMLElement>(selector: string) => el.querySelector<Kind>(selector)!;
  find('.zv-drawer__close').addEventListener('click', onClose);
  find('.zv-actions button').addEventListener('click', onClose);
  el.addEventListener('click', (event) => event.stopPropagation());
  // The selection in the note stays while one decides.
  find('.zv-actions').addEventListener('mousedown', (event) => event.preventDefault());
  sheet.append(el);
  const unregister = registerOverlay({
    el,
    close: onClose,
    isOpen: () => !el.hidden,
    onEscape: () => options.keepsOpen?.() ?? false,
  });

  return {
    el,
    find,
    isOpen: () => !el.hidden,
    show(scope = ''): void {
      find('.zv-drawer__scope').textContent = scope;
      el.hidden = false;
      makeRoom();
      el.focus();
    },
    hide(): void {
      const hadFocus = el.contains(document.activeElement);
      el.hidden = true;
      makeRoom();
      if (hadFocus) options.restoreFocus();
    },
    setBusy(isBusy: boolean): void {
      el.classList.toggle('is-busy', isBusy);
      el.ariaBusy = String(isBusy);
    },
    destroy(): void {
      unregister();
      el.remove();
      makeRoom();
    },
  };
}

/** What floats over the window would lie on the buttons. */
function makeRoom(): void {
  const isOpen = document.querySelector('.zv-drawer:not([hidden])') !== null;
  document.body.classList.toggle('zv-panel-open', isOpen);
}

/** For the buttons of a panel. */
export function buttonMarkup(className: string, key: string, more = ''): string {
  return `<button type="button" class="${className}" data-i18n="${key}" ${more}></button>`;
}
