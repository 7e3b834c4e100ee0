// A window that answers a question from the notes. It steps aside while one of them is read, and only
// the answer to the latest question shows.

import { createElement } from '#base/ui/markup.ts';
import { registerOverlay } from '#base/ui/overlays.ts';
import { onceNoteCloses } from '#features/notes/page/note-closed.ts';

export interface AnswerWindow {
  dom: HTMLElement;
  find(slot: string): HTMLElement;
  isOpen(): boolean;
  /** Answers whether this question still counts; null while another one is open. */
  open(): (() => boolean) | null;
  close(): void;
}

/** Buttons with a `data-open` open the note at that path. */
export function createAnswerWindow(html: string, openNote: (path: string) => void): AnswerWindow {
  const dom = createElement(html);
  const find = (slot: string) => dom.querySelector<HTMLElement>(`[data-slot="${slot}"]`)!;
  document.body.append(dom);
  let isOpen = false;
  let question = 0;
  let stopWaiting: (() => void) | undefined;

  function show(isShown: boolean): void {
    dom.classList.toggle('on', isShown);
    dom.hidden = !isShown;
  }

  function close(): void {
    isOpen = false;
    question++;
    stopWaiting?.();
    stopWaiting = undefined;
    show(false);
  }

  function read(path: string, button: HTMLElement): void {
    if (stopWaiting) return;
    stopWaiting = onceNoteCloses(() => {
      stopWaiting = undefined;
      show(true);
      const target = button.isConnected ? button : dom.querySelector<HTMLElement>('.ctl-close');
      target?.focus();
    });
    show(false);
    openNote(path);
  }

  dom.addEventListener('click', ({ target }) => {
    const element = target as Element;
    const button = element.closest<HTMLButtonElement>('button');
    if (button?.dataset.open) read(button.dataset.open, button);
    else if (button?.matches('.ctl-close') || element.matches('.tx-backdrop')) close();
  });
  show(false);
  registerOverlay({ el: dom, close, isOpen: () => isOpen && !dom.hidden });

  return {
    dom,
    find,
    close,
    isOpen: () => isOpen,
    open() {
      if (isOpen) return null;
      isOpen = true;
      const own = ++question;
      show(true);
      dom.querySelector<HTMLElement>('.ctl-close')?.focus();
      return () => own === question;
    },
  };
}
