// The menu at the end of a panel's head, and its entries.

import { iconHtml, type UiIcon } from '#base/common/icons.ts';
import { createElement } from '#base/ui/markup.ts';
import { createPopover } from '../note/menu.ts';

export interface MenuItemOptions {
  key: string;
  icon: UiIcon;
  title: string;
  sub?: string;
  /** Makes the entry one that is on or off. */
  checked?: boolean;
}

export function createMenuItem({
  key,
  icon,
  title,
  sub,
  checked,
}: MenuItemOptions): HTMLButtonElement {
  const check = `<span class="ctl-item-aside" data-slot="check" aria-hidden="true">${iconHtml('check')}</span>`;
  const item = createElement<HTMLButtonElement>(`<button type="button" class="ctl-item"
    role="${checked === undefined ? 'menuitem' : 'menuitemcheckbox'}">
    <span class="ctl-item-ico" aria-hidden="true">${iconHtml(icon)}</span>
    <span class="ctl-item-title"></span><span class="ctl-item-sub"></span>${checked === undefined ? '' : check}
  </button>`);
  item.dataset.more = key;
  setMenuItemText(item, title, sub);
  if (checked !== undefined) setMenuItemChecked(item, checked);
  return item;
}

export function setMenuItemText(item: HTMLElement, title: string, sub = ''): void {
  item.querySelector('.ctl-item-title')!.textContent = title;
  const below = item.querySelector<HTMLElement>('.ctl-item-sub')!;
  below.textContent = sub;
  below.hidden = sub === '';
}

export function setMenuItemChecked(item: HTMLElement, checked: boolean): void {
  item.ariaChecked = String(checked);
  const check = item.querySelector<HTMLElement>('[data-slot="check"]');
  if (check) check.hidden = !checked;
}

let menus = 0;

export function createMoreMenu({ onBeforeOpen }: { onBeforeOpen?(): void | Promise<void> } = {}) {
  const id = `zr-more-pop-${++menus}`;
  const button = createElement<HTMLButtonElement>(`<button type="button"
    class="zr-chrome-btn zr-more-btn btn-icon btn-ghost" data-action="toggle-more"
    aria-haspopup="menu" aria-controls="${id}"
    data-i18n-title="noteReader.more.label" data-i18n-aria-label="noteReader.more.label">
    ${iconHtml('more')}<span class="zr-chrome-dot" data-slot="dot" aria-hidden="true" hidden></span>
  </button>`);
  const popover = createElement(`<div id="${id}" class="zr-chrome-pop zr-more-pop ctl-menu ctl-pop"
    role="menu" data-i18n-aria-label="noteReader.more.label"></div>`);
  const dot = button.querySelector<HTMLElement>('[data-slot="dot"]')!;
  const hasVisibleItems = () => popover.querySelector('.ctl-item:not([hidden])') !== null;
  const menu = createPopover({
    button,
    popover,
    async onOpen() {
      await onBeforeOpen?.();
      syncSeparators();
      return hasVisibleItems();
    },
  });

  // An entry closes the menu before it acts.
  popover.addEventListener(
    'click',
    ({ target }) => {
      if ((target as Element).closest('.ctl-item:enabled')) menu.close({ focusButton: true });
    },
    true,
  );
  popover.addEventListener('click', (event) => event.stopPropagation());

  return {
    button,
    popover,
    isOpen: menu.isOpen,
    open: menu.open,
    close: menu.close,
    syncSeparators,
    hasVisibleItems,
    setDot(on: boolean): void {
      dot.hidden = !on;
    },
    destroy(): void {
      menu.close();
      button.remove();
      popover.remove();
    },
  };

  /** A line stands only between two groups of entries. */
  function syncSeparators(): void {
    let pending: HTMLElement | undefined;
    let hasEntry = false;
    for (const child of popover.children as HTMLCollectionOf<HTMLElement>) {
      if (child.matches('.ctl-pop-sep')) {
        child.hidden = true;
        if (hasEntry) pending = child;
      } else if (child.matches('.ctl-item:not([hidden])')) {
        if (pending) pending.hidden = false;
        pending = undefined;
        hasEntry = true;
      }
    }
  }
}
