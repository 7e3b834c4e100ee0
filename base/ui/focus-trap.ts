// Keeps the keyboard inside a dialog that covers the page, and the rest of the page out of reach.

const FOCUSABLE =
  ':is(button, input, select, textarea):not(:disabled), a[href], summary, [tabindex], [contenteditable="true"]';

export interface FocusTrapOptions {
  /** What the dialog covers. Defaults to the whole page. */
  host?: HTMLElement;
  onEscape(): void;
}

export function createFocusTrap(
  root: HTMLElement,
  { host = document.body, onEscape }: FocusTrapOptions,
) {
  let isActive = false;
  let focusedBefore: HTMLElement | null = null;
  let inertBefore = new Map<HTMLElement, boolean>();

  /** Tab leads from the last control to the first, and back. */
  function pressKey(event: KeyboardEvent): void {
    if (event.key !== 'Tab' && event.key !== 'Escape') return;
    event.stopImmediatePropagation();
    if (event.key === 'Tab') {
      keepTabInside(root, event);
    } else {
      event.preventDefault();
      onEscape();
    }
  }

  return {
    activate(): void {
      if (isActive) return;
      isActive = true;
      window.addEventListener('keydown', pressKey, true);
      focusedBefore = document.activeElement as HTMLElement | null;
      host.append(root);
      const others = [...host.children].filter((child) => child !== root) as HTMLElement[];
      inertBefore = new Map(others.map((child) => [child, child.inert]));
      for (const child of others) child.inert = true;
      root.inert = false;
      root.querySelector<HTMLElement>('[data-slot="close"]')?.focus();
    },

    deactivate(): void {
      root.inert = true;
      if (!isActive) return;
      isActive = false;
      window.removeEventListener('keydown', pressKey, true);
      for (const [child, inert] of inertBefore) child.inert = inert;
      inertBefore.clear();
      if (focusedBefore?.isConnected && !focusedBefore.closest('[inert]')) focusedBefore.focus();
      focusedBefore = null;
    },
  };
}

/** For a press of Tab: behind the last control of `root` comes the first, and back. */
export function keepTabInside(root: HTMLElement, event: KeyboardEvent): void {
  const controls = [...root.querySelectorAll<HTMLElement>(FOCUSABLE)].filter(
    (control) => control.tabIndex >= 0 && control.getClientRects().length > 0,
  );
  const edge = event.shiftKey ? controls[0] : controls.at(-1);
  const focused = document.activeElement;
  if (focused !== edge && root.contains(focused)) return;
  event.preventDefault();
  (event.shiftKey ? controls.at(-1) : controls[0])?.focus();
}
