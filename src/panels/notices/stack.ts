// The corner where the vault speaks up: notes that arrived, objectives, a history that is blocked.

import './stack.css';

export const NOTE_TOAST_STACK_MAX = 3;

/** The first notice stands nearest the corner. One stack for the page. */
export function ensureToastStack(): HTMLElement {
  const existing = document.getElementById('new-note-toast-stack');
  if (existing) return existing;
  const dom = document.createElement('div');
  dom.id = 'new-note-toast-stack';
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
