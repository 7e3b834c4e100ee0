// The corner where the vault speaks up: notes that arrived, objectives, a history that is blocked.

import './stack.css';

export const NOTE_TOAST_STACK_MAX = 3;
const TOAST_EXIT_MS = 280;
const STACK_ID = 'new-note-toast-stack';

/** The first notice stands nearest the corner. One stack for the page. */
export function ensureToastStack(): HTMLElement {
  const existing = document.getElementById(STACK_ID);
  if (existing) return existing;
  const dom = document.createElement('div');
  dom.id = STACK_ID;
  document.body.append(dom);
  return dom;
}

/** Makes room for one more. What the user has to answer stays, however many there are. */
export function trimToastStack(stack: HTMLElement, max = NOTE_TOAST_STACK_MAX): void {
  while (stack.childElementCount >= max) {
    const oldest = stack.querySelector(':scope > :not([data-persistent="1"])');
    if (!oldest) return;
    oldest.remove();
  }
}

/** Shows a notice for `duration`, and makes room for it. */
export function showNotice(notice: HTMLElement, duration: number): void {
  const stack = ensureToastStack();
  trimToastStack(stack);
  stack.append(notice);
  requestAnimationFrame(() => notice.classList.add('on'));
  setTimeout(() => leaveStack(notice), duration);
}

export function leaveStack(notice: HTMLElement): void {
  notice.classList.remove('on');
  setTimeout(() => notice.remove(), TOAST_EXIT_MS);
}

/** With all that it shows. The next notice makes a new one. */
export function removeToastStack(): void {
  document.getElementById(STACK_ID)?.remove();
}
