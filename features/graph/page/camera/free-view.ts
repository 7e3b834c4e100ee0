// Keeps the universe in the middle of what the panels leave free, small enough to be seen whole, and
// its controls in reach.

import type { PerspectiveCamera } from 'three';
import { prefersStillness } from '#base/page/motion.ts';

const MOVE_MS = 320;
/** Panels at the edges of the window; what covers nearly all of it moves nothing. */
const AT_LEFT = '.vh-rail, .ft-root.ft-on, .wm-win.on[data-wm-snap="left"] > .tx-modal';
const AT_RIGHT =
  '.wm-win.on:not([data-wm-snap="left"]) > .tx-modal, .zr-side-panel.on:not(.wm-win), .kivo-dock-open .kchat-window, .proc-panel.on';
/** The controls stand above it, so it takes only room from the universe. */
const BESIDE = 'body.info-open:not(.heatmap-on) #info.on, #kivo-panel.on';
const CONTROLS = '.bar-scene, .tx-3d-freeze-btn, .tx-frozen-badge, #palace-suggestions, #perf-hud';
/** They stay in reach when a panel leaves no room: then they lie over its corner. */
const ALWAYS_SHOWN = '.kivo-orb, .proc-reminder';
const LEAST_FREE = 200; // pixels
/** Of the window's height: as wide is the universe from where one first sees it. */
const UNIVERSE_WIDTH = 0.95;
const LEAST_ZOOM = 0.5;

interface FreePart {
  centre: number;
  width: number;
  /** What is taken at both sides. */
  left: number;
  right: number;
  /** Of that, where no controls can stand either. */
  covered: number;
}

/** `onFree` learns how much of the window is taken at the left and at the right. */
export function centreInFreeView(
  camera: PerspectiveCamera,
  onFree: (left: number, right: number) => void,
): void {
  let to = freePart();
  let from: Pick<FreePart, 'centre' | 'width'> = to;
  let shown = from;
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
    };
    apply();
    if (t < 1) requestAnimationFrame(move);
  }

  function follow(): void {
    const free = freePart();
    if (free.centre === to.centre && free.width === to.width) return;
    from = shown;
    to = free;
    tell();
    startedAt = performance.now();
    requestAnimationFrame(move);
  }

  function tell(): void {
    placeControls(to);
    onFree(to.left, to.right);
  }

  apply();
  tell();
  // The widths stand on the root and the body, what is open on the panels themselves.
  const observer = new MutationObserver(() => requestAnimationFrame(follow));
  const reader = document.getElementById('note-reader');
  for (const element of [document.documentElement, document.body, ...(reader ? [reader] : [])]) {
    observer.observe(element, { attributeFilter: ['class', 'style', 'data-wm-snap'] });
  }
  window.addEventListener('resize', () => {
    shown = from = to = freePart();
    tell();
    apply();
  });
}

function placeControls({ covered }: FreePart): void {
  const isRoom = covered < innerWidth;
  for (const control of document.querySelectorAll<HTMLElement>(CONTROLS)) {
    control.style.marginRight = `${covered}px`;
    control.style.visibility = isRoom ? '' : 'hidden';
  }
  for (const control of document.querySelectorAll<HTMLElement>(ALWAYS_SHOWN)) {
    control.style.marginRight = isRoom ? `${covered}px` : '';
  }
}

function freePart(): FreePart {
  const edges = (selector: string) =>
    [...document.querySelectorAll(selector)]
      .map((panel) => panel.getBoundingClientRect())
      .filter(({ width }) => width > 0);
  const left = Math.max(0, ...edges(AT_LEFT).map(({ right }) => right));
  const end = Math.min(innerWidth, ...edges(AT_RIGHT).map(({ left }) => left));
  const beside = Math.min(end, ...edges(BESIDE).map(({ left }) => left));
  const right = beside - left < LEAST_FREE ? end : beside;
  if (right - left < LEAST_FREE) {
    return { centre: innerWidth / 2, width: innerWidth, left: 0, right: 0, covered: innerWidth };
  }
  return {
    centre: (left + right) / 2,
    width: right - left,
    left,
    right: innerWidth - right,
    covered: innerWidth - end,
  };
}
