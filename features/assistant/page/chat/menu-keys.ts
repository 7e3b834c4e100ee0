// A small menu that opens from its button, and gives the focus back to it.

import { stepFocus } from '#base/ui/step-focus.ts';

export interface ButtonMenuOptions {
  /** Holds the button and the menu. */
  root: HTMLElement;
  button: HTMLButtonElement;
  menu: HTMLElement;
  /** Fills the menu that is about to open. */
  onOpen(): void;
  onClose?(): void;
  /** Answering true says that there was something to leave inside the menu. */
  onBack?(): boolean;
}

export function createButtonMenu({
  root,
  button,
  menu,
  onOpen,
  onClose,
  onBack = () => false,
}: ButtonMenuOptions) {
  const isOpen = () => !menu.hidden;
  const items = () =>
    [...menu.querySelectorAll<HTMLElement>('button:not([aria-disabled="true"])')].filter(
      (item) => item.getClientRects().length > 0,
    );

  function open(): void {
    menu.hidden = false;
    button.ariaExpanded = 'true';
    onOpen();
    focusCurrent();
  }

  function close(): void {
    if (!isOpen()) return;
    const hadFocus = menu.contains(document.activeElement);
    menu.hidden = true;
    button.ariaExpanded = 'false';
    onClose?.();
    if (hadFocus) button.focus();
  }

  /** The chosen item, else the first; the way back only when there is nothing else. */
  function focusCurrent(): void {
    const all = items();
    const choices = all.filter(({ dataset }) => dataset.item !== 'back');
    const chosen = choices.find(
      (item) => item.ariaChecked === 'true' && item.role === 'menuitemradio',
    );
    (chosen ?? choices[0] ?? all[0])?.focus();
  }

  button.addEventListener('click', () => (isOpen() ? close() : open()));
  root.addEventListener('keydown', (event) => {
    const { key } = event;
    if (isOpen()) {
      if (key === 'Escape') {
        if (!onBack()) {
          close();
          button.focus();
        }
      } else if (key === 'ArrowDown') stepFocus(items(), 1);
      else if (key === 'ArrowUp') stepFocus(items(), -1);
      else if (key === 'Home') items()[0]?.focus();
      else if (key === 'End') items().at(-1)?.focus();
      else if (key !== 'ArrowLeft' || !onBack()) return;
    } else if (key === 'ArrowDown' || key === 'ArrowUp') open();
    else return;
    event.preventDefault();
    event.stopPropagation();
  });
  root.addEventListener('focusout', () => {
    setTimeout(() => {
      if (!root.contains(document.activeElement)) close();
    });
  });
  menu.addEventListener('mousedown', (event) => event.preventDefault()); // between two items nothing happens

  return { open, close, isOpen, focusCurrent };
}

export interface MenuItem {
  id: string;
  label: string;
  role?: 'menuitem' | 'menuitemradio' | 'menuitemcheckbox';
  icon?: string;
  hint?: string;
  isChecked?: boolean;
  /** Markup after the label. */
  aside?: string;
  className?: string;
  onClick(item: HTMLButtonElement): void;
}

/** What is chosen has a check; texts go in as text. */
export function menuItem({
  id,
  label,
  role = 'menuitem',
  icon = '',
  hint = '',
  isChecked,
  aside = '',
  className = '',
  onClick,
}: MenuItem): HTMLButtonElement {
  const item = document.createElement('button');
  item.type = 'button';
  item.className = `kchat-add-item ctl-item ${className}`.trim();
  item.dataset.item = id;
  item.setAttribute('role', role);
  if (hint) item.title = hint;
  if (isChecked !== undefined) item.ariaChecked = String(isChecked);
  item.innerHTML = `${icon && `<span class="kchat-add-ic ctl-item-ico" aria-hidden="true">${icon}</span>`}<span class="kchat-add-label ctl-item-title"></span>${aside}`;
  item.querySelector('.kchat-add-label')!.textContent = label;
  item.addEventListener('click', () => onClick(item));
  return item;
}
