// Keeps the universe in the middle of what the panels leave free, small enough to be seen whole, and
// its controls in reach.

import type { PerspectiveCamera } from 'three';
import { prefersStillness } from '../scene/motion.ts';

const MOVE_MS = 320;
/** Panels at the edges of the window; what covers nearly all of it moves nothing. */
const AT_LEFT = '.vh-rail, .ft-root.ft-on';
const AT_RIGHT = '#note-reader.on > *, .wm-win.on[data-wm-snap="right"] > .wm-modal';
const CONTROLS = '.bar-scene, .tx-3d-freeze-btn, .tx-frozen-badge, #palace-suggestions, #perf-hud';
const LEAST_FREE = 240; // pixels
/** Of the window's height: as wide is the universe from where one first sees it. */
const UNIVERSE_WIDTH = 0.95;
const LEAST_ZOOM = 0.5;

interface FreePart {
  centre: number;
  width: number;
  /** What is taken at the right. */
  right: number;
}

export function centreInFreeView(camera: PerspectiveCamera): void {
  let shown = freePart();
  let from = shown;
  let to = shown;
  let startedAt = 0;

  function apply(): void {
    const { innerWidth: width, innerHeight: height } = window;
    camera.zoom = Math.min(1, Math.max(LEAST_ZOOM, shown.width / (height * UNIVERSE_WIDTH)));
    camera.setViewOffset(width, height, width / 2 - shown.centre, 0, width, height);
  }

  function move(now: number): void {
    const t = prefersStillness() ? 1 : Math.min(1, (now - startedAt) / MOVE_MS);
    const eased = 1 - (1 - t) ** 3;
    shown = {
      centre: from.centre + (to.centre - from.centre) * eased,
      width: from.width + (to.width - from.width) * eased,
      right: to.right,
    };
    apply();
    if (t < 1) requestAnimationFrame(move);
  }

  function follow(): void {
    const free = freePart();
    if (free.centre === to.centre && free.width === to.width) return;
    from = shown;
    to = free;
    placeControls(free);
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
    shown = from = to = freePart();
    placeControls(to);
    apply();
  });
}

function placeControls({ right }: FreePart): void {
  for (const control of document.querySelectorAll<HTMLElement>(CONTROLS)) {
    control.style.marginRight = `${right}px`;
  }
}

function freePart(): FreePart {
  const edges = (selector: string) =>
    [...document.querySelectorAll(selector)]
      .map((panel) => panel.getBoundingClientRect())
      .filter(({ width }) => width > 0);
  const left = Math.max(0, ...edges(AT_LEFT).map(({ right }) => right));
  const right = Math.min(innerWidth, ...edges(AT_RIGHT).map(({ left }) => left));
  if (right - left < LEAST_FREE) return { centre: innerWidth / 2, width: innerWidth, right: 0 };
  return { centre: (left + right) / 2, width: right - left, right: innerWidth - right };
}
