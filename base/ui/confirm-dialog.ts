// Asks whether to go on, where going on cannot be a slip of the hand.

import './confirm-dialog.css';
import { createElement } from './markup.ts';

export interface ConfirmQuestion {
  title: string;
  body: string;
  okLabel: string;
  /** Going on costs time at most. Defaults to false. */
  isHarmless?: boolean;
}

/** Asks once. */
export async function askToConfirm(question: ConfirmQuestion): Promise<boolean> {
  const dialog = createConfirmModal();
  try {
    return await dialog.ask(question);
  } finally {
    dialog.destroy();
  }
}

export function createConfirmModal() {
  // Other dialogs may be open, which let nothing below them answer.
  const dom = createElement<HTMLDialogElement>(`
    <dialog class="tx-modal-root np-confirm-root" aria-labelledby="np-confirm-title" aria-describedby="np-confirm-body">
      <div class="tx-backdrop"></div>
      <div class="tx-modal np-confirm">
        <h2 id="np-confirm-title" class="np-confirm-title"></h2>
        <p id="np-confirm-body" class="np-confirm-body"></p>
        <div class="np-confirm-actions">
          <button type="button" class="btn-secondary" data-i18n="common.cancel"></button>
          <button type="button" class="btn-danger"></button>
        </div>
      </div>
    </dialog>`);
  document.body.append(dom);
  const [title, body] = dom.querySelectorAll<HTMLElement>('h2, p');
  const [cancel, ok] = dom.querySelectorAll('button');
  const listeners = new AbortController();
  let answer: ((goesOn: boolean) => void) | undefined;
  let focusedBefore: Element | null = null;

  cancel!.addEventListener('click', () => settle(false));
  ok!.addEventListener('click', ({ detail }) => {
    if (detail < 2) settle(true); // a double click was meant for the question before this one
  });
  dom.querySelector('.tx-backdrop')!.addEventListener('click', () => settle(false));
  dom.addEventListener('close', () => settle(false));
  // Before everything else: an Escape for this question must close nothing below it.
  window.addEventListener('keydown', pressKey, { capture: true, signal: listeners.signal });

  return {
    /** A question still open gets false. */
    ask(question: ConfirmQuestion): Promise<boolean> {
      settle(false);
      title!.textContent = question.title;
      body!.textContent = question.body;
      ok!.textContent = question.okLabel;
      ok!.className = question.isHarmless ? 'btn-primary' : 'btn-danger';
      focusedBefore = document.activeElement;
      dom.showModal();
      dom.classList.add('on');
      requestAnimationFrame(() => (question.isHarmless ? ok : cancel)!.focus());
      return new Promise((resolve) => {
        answer = resolve;
      });
    },
    destroy(): void {
      settle(false);
      listeners.abort();
      dom.remove();
    },
  };

  function settle(goesOn: boolean): void {
    if (!answer) return;
    answer(goesOn);
    answer = undefined;
    dom.classList.remove('on');
    dom.close();
    (focusedBefore as HTMLElement | null)?.focus?.({ preventScroll: true });
  }

  function pressKey(event: KeyboardEvent): void {
    if (!answer || event.isComposing) return;
    if (event.key === 'Tab') {
      event.preventDefault();
      (document.activeElement === cancel ? ok : cancel)!.focus();
    } else if (event.key === 'Escape' || event.key === 'Enter') {
      event.preventDefault();
      settle(event.key === 'Enter' && document.activeElement !== cancel);
    }
    event.stopImmediatePropagation();
  }
}
