// Keeps the core of the universe in the middle of what the panels leave free.

import type { PerspectiveCamera } from 'three';
import { prefersStillness } from '../scene/motion.ts';

const MOVE_MS = 320;
/** Panels at the edges of the window; what covers nearly all of it moves nothing. */
const AT_LEFT = '.vh-rail, .ft-root.ft-on';
const AT_RIGHT = '#note-reader.on > *, .wm-win.on[data-wm-snap="right"] > .wm-modal';
const LEAST_FREE = 240; // pixels

export function centreInFreeView(camera: PerspectiveCamera): void {
  let shown = freeCentre();
  let from = shown;
  let to = shown;
  let startedAt = 0;

  function apply(): void {
    const { innerWidth: width, innerHeight: height } = window;
    camera.setViewOffset(width, height, width / 2 - shown, 0, width, height);
  }

  function move(now: number): void {
    const t = prefersStillness() ? 1 : Math.min(1, (now - startedAt) / MOVE_MS);
    shown = from + (to - from) * (1 - (1 - t) ** 3);
    apply();
    if (t < 1) requestAnimationFrame(move);
  }

  function follow(): void {
    const centre = freeCentre();
    if (centre === to) return;
    from = shown;
    to = centre;
    startedAt = performance.now();
    requestAnimationFrame(move);
  }

  apply();
  // The widths stand on the root and the body, what is open on the panels themselves.
  const observer = new MutationObserver(() => requestAnimationFrame(follow));
  const reader = document.getElementById('note-reader');
  for (const element of [document.documentElement, document.body, ...(reader ? [reader] : [])]) {
    observer.observe(element, { attributeFilter: ['class', 'style', 'data-wm-snap'] });
  }
  window.addEventListener('resize', () => {
    shown = from = to = freeCentre();
    apply();
  });
}

function freeCentre(): number {
  const edges = (selector: string) =>
    [...document.querySelectorAll(selector)]
      .map((panel) => panel.getBoundingClientRect())
      .filter(({ width }) => width > 0);
  const left = Math.max(0, ...edges(AT_LEFT).map(({ right }) => right));
  const right = Math.min(innerWidth, ...edges(AT_RIGHT).map(({ left }) => left));
  return right - left < LEAST_FREE ? innerWidth / 2 : (left + right) / 2;
}
