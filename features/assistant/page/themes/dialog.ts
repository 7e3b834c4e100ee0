// What the dialogs about backgrounds have in common: how they open and close, and the line in which they
// say how things went.

import './dialog.css';
import { registerOverlay } from '#base/ui/overlays.ts';
import { failureText, ThemeRefusal } from './failures.ts';

/** `dom` comes into the page when it is first shown, and stays. */
export function createThemeDialog(dom: HTMLElement, onClose: () => void) {
  const status = dom.querySelector<HTMLElement>('.kbg-status')!;
  const isOpen = () => dom.classList.contains('on');
  dom.addEventListener('click', ({ target }) => {
    if ((target as Element).closest('[data-act="close"]')) close();
  });

  function say(text: string, tone: 'ok' | 'error' = 'ok'): void {
    status.textContent = text;
    status.dataset.tone = tone;
  }

  function close(): void {
    if (!isOpen()) return;
    dom.classList.remove('on');
    onClose();
  }

  return {
    isOpen,
    close,
    say,
    show(): void {
      if (!dom.isConnected) {
        document.body.append(dom);
        registerOverlay({ el: dom, close });
      }
      say('');
      dom.classList.add('on');
    },
    /** Does what the user asked for. What fails is said, and thrown to nobody. */
    async attempt(action: () => Promise<void>): Promise<void> {
      say('');
      try {
        await action();
      } catch (error) {
        if (!(error instanceof ThemeRefusal)) console.error('[backgrounds]', error);
        say(failureText(error), 'error');
      }
    },
  };
}
