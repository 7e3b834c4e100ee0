// How long the ritual has taken, in its corner.

import { translate } from '#base/page/i18n.ts';

const WARN_S = 90;
const LATE_S = 120;

export function createRitualTimer(dom: HTMLElement) {
  let ticking: ReturnType<typeof setInterval> | undefined;

  function stop(): void {
    clearInterval(ticking);
    ticking = undefined;
  }

  return {
    start(since: number): void {
      const tick = () => {
        const n = Math.max(0, Math.floor((Date.now() - since) / 1000));
        dom.textContent = translate('resurface.timer.seconds', { n });
        dom.classList.toggle('warn', n >= WARN_S && n < LATE_S);
        dom.classList.toggle('late', n >= LATE_S);
      };
      stop();
      tick();
      ticking = setInterval(() => document.hidden || tick(), 1000);
    },
    stop,
  };
}
