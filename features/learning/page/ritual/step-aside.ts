// A window makes way for another one that it opens, and comes back when that is gone.

import { topOverlayElement } from '#base/ui/overlays.ts';

const POLL_MS = 120;
/** Whatever is opened is there by then. */
const PANEL_MS = 900;

export function createStepAside(dom: HTMLElement) {
  let polling: ReturnType<typeof setInterval> | undefined;
  let comeBack = () => {};

  function stay(): void {
    clearInterval(polling);
    polling = undefined;
    dom.classList.remove('dr-awaiting');
  }

  return {
    isAside: () => polling !== undefined,
    /** `onBack` is not called once the window is told to stay. */
    openBeside(open: () => void, onBack: () => void): void {
      const start = Date.now();
      let wasCovered = false;
      dom.classList.add('dr-awaiting');
      comeBack = () => {
        stay();
        onBack();
      };
      polling = setInterval(() => {
        const top = topOverlayElement();
        if (top !== null && top !== dom) wasCovered = true;
        else if (wasCovered || Date.now() - start >= PANEL_MS) comeBack();
      }, POLL_MS);
      open();
    },
    /** For whoever asks for the window again. */
    comeBack: () => comeBack(),
    stay,
  };
}
