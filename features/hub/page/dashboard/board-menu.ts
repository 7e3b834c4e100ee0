// What can be done with a whole board, in a menu below its number.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml, type UiIcon } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { registerTransientOverlay } from '#base/ui/overlays.ts';

export interface BoardMenuOptions {
  label: string;
  /** False for the last one. */
  canRemove: boolean;
  duplicate(): void;
  settings(): void;
  remove(): void;
}

const STEPS: Readonly<Record<string, number>> = { ArrowDown: 1, ArrowUp: -1 };

let closeOpen: (() => void) | undefined;

export function openBoardMenu(
  pill: HTMLElement,
  host: HTMLElement,
  options: BoardMenuOptions,
): void {
  closeOpen?.();
  let isConfirming = false;
  const label = escapeHtml(translate('dashgrid.board.menu.aria', { name: options.label }));
  const menu = createElement(
    `<div class="dash-menu ctl-menu ctl-pop" role="menu" tabindex="-1" aria-label="${label}"></div>`,
  );
  const backdrop = createElement('<div class="dash-menu-backdrop"></div>');
  const draw = () => {
    menu.innerHTML = menuHtml(options, isConfirming);
  };
  draw();
  host.append(backdrop, menu);
  const [from, to] = [pill, host].map((element) => element.getBoundingClientRect()) as [
    DOMRect,
    DOMRect,
  ];
  menu.style.left = `${Math.round(from.left - to.left)}px`;
  menu.style.top = `${Math.round(from.bottom - to.top + 6)}px`;
  const unregister = registerTransientOverlay({ el: menu, close });
  const items = () => [...menu.querySelectorAll('button')];
  items()[0]!.focus();
  closeOpen = close;

  function close(): void {
    if (closeOpen !== close) return;
    closeOpen = undefined;
    backdrop.remove();
    menu.remove();
    unregister();
    pill.focus({ preventScroll: true });
  }

  backdrop.addEventListener('pointerdown', (event) => {
    event.preventDefault();
    close();
  });
  menu.addEventListener('click', (event) => {
    event.stopPropagation();
    const choice = (event.target as Element).closest('button')?.value as
      | 'duplicate'
      | 'settings'
      | 'remove'
      | undefined;
    if (choice === 'remove' && !isConfirming) {
      isConfirming = true;
      draw();
      items().at(-1)!.focus();
    } else if (choice) {
      close();
      options[choice]();
    }
  });
  menu.addEventListener('keydown', (event) => {
    const step = event.key === 'Tab' ? (event.shiftKey ? -1 : 1) : STEPS[event.key];
    if (!step) return;
    event.preventDefault();
    event.stopPropagation();
    const all = items();
    const at = all.indexOf(document.activeElement as HTMLButtonElement);
    all[(at + step + all.length) % all.length]!.focus();
  });
}

function menuHtml({ label, canRemove }: BoardMenuOptions, isConfirming: boolean): string {
  const item = (value: string, icon: UiIcon, text: string, className = '') => `
    <button type="button" class="ctl-item ${className}" role="menuitem" value="${value}">
      <span class="ctl-item-ico">${iconHtml(icon)}</span><span class="ctl-item-title">${escapeHtml(translate(text))}</span>
    </button>`;
  const remove = isConfirming
    ? item('remove', 'trash', 'dashgrid.board.removeConfirm', 'ctl-item-danger is-confirming')
    : item('remove', 'trash', 'dashgrid.board.remove', 'ctl-item-danger');
  const last = `<p class="ctl-pop-head">${escapeHtml(translate('dashgrid.board.removeLast'))}</p>`;
  return `
    <p class="ctl-pop-head">${escapeHtml(label)}</p>
    ${item('duplicate', 'copy', 'dashgrid.board.duplicate')}
    ${item('settings', 'settings', 'dashgrid.board.settings')}
    ${canRemove ? remove : last}`;
}
