// When frames are drawn: never in the hub, nor while nobody can see them, and less often while nothing
// happens.

import { onPageEvent } from '#base/page/page-events.ts';
import { isTypingTarget } from '#base/page/typing.ts';

export interface FrameLoopOptions {
  canvas: HTMLElement;
  drawFrame(dt: number, t: number): void;
  /** Whether the page rests when its window has no focus. Defaults to true. */
  suspendOnBlur?: boolean | undefined;
}

/** Milliseconds without anything happening after which fewer frames are drawn. */
const IDLE_AFTER = 500;
const IDLE_FRAME = 1000 / 30;
/** In a frozen universe nothing moves by itself, once all has come to rest. */
const FROZEN_FRAME = 400;
const FROZEN_AFTER = 2000;
const LONGEST_STEP = 0.05;
const SIGNS = ['pointerdown', 'pointermove', 'pointerup', 'wheel', 'touchstart', 'touchmove'];

const LONGEST_PAUSE = 1000;
let pausedUntil = 0;

/** No universe is drawn until the answer is called, or a second is over: something else comes first. */
export function pauseFrames(): () => void {
  pausedUntil = performance.now() + LONGEST_PAUSE;
  return () => {
    // After the next frame, which shows what came first.
    requestAnimationFrame(() => {
      pausedUntil = 0;
    });
  };
}

export function createFrameLoop({ canvas, drawFrame, suspendOnBlur = true }: FrameLoopOptions) {
  let request = 0;
  let isStarted = false;
  let isInHub = document.body.classList.contains('tx-mode-hub');
  let lastFrame = 0;
  let lastActivity = 0;
  let t = 0;
  const controller = new AbortController();
  const { signal } = controller;

  const isUnseen = () => document.hidden || (suspendOnBlur && !document.hasFocus());
  let isSuspended = isUnseen();

  for (const sign of SIGNS) {
    canvas.addEventListener(sign, markSign, { signal, passive: true });
  }
  window.addEventListener('keydown', markKey, { signal });
  const stopFollowingMode = onPageEvent('orvane:mode-change', changeMode);
  window.addEventListener('resize', followSize, { signal });
  window.addEventListener('focus', () => suspend(false), { signal });
  window.addEventListener('blur', () => suspend(isUnseen() || suspendOnBlur), { signal });
  document.addEventListener('visibilitychange', () => suspend(isUnseen()), { signal });

  return {
    start(): void {
      isStarted = true;
      evaluate();
    },
    /** Something moves: draw at the full rate for a while. */
    markActivity,
    destroy(): void {
      isStarted = false;
      evaluate();
      controller.abort();
      stopFollowingMode();
    },
  };

  /** Milliseconds from one frame to the next when nothing has happened for so long. */
  function pauseAfter(quiet: number): number {
    if (quiet < IDLE_AFTER) return 0;
    return isFrozen() && quiet >= FROZEN_AFTER ? FROZEN_FRAME : IDLE_FRAME;
  }

  function isFrozen(): boolean {
    return document.body.classList.contains('tx-frozen');
  }

  function markActivity(): void {
    lastActivity = performance.now();
  }

  function markSign(event: Event): void {
    const isHovering = event.type === 'pointermove' && (event as PointerEvent).buttons === 0;
    if (!isHovering || isFrozen()) markActivity();
  }

  /** The canvas is empty now, also in a window that rests beside the one in use. */
  function followSize(): void {
    markActivity();
    if (!isStarted || isInHub || request !== 0) return;
    requestAnimationFrame(() => {
      if (isStarted && !document.body.classList.contains('tx-view-hub')) drawFrame(0, t);
    });
  }

  /** An arrow key that is only tapped would be up again before the next frame. */
  function markKey(): void {
    if (isFrozen() && !isTypingTarget()) markActivity();
  }

  function changeMode({ mode }: { mode: string }): void {
    isInHub = mode === 'hub';
    markActivity();
    evaluate();
  }

  function suspend(next: boolean): void {
    isSuspended = next;
    evaluate();
  }

  function evaluate(): void {
    const isRunning = request !== 0;
    const shouldRun = isStarted && !isInHub && !isSuspended;
    if (shouldRun === isRunning) return;
    if (shouldRun) {
      lastFrame = performance.now();
      t = 0;
      request = requestAnimationFrame(frame);
    } else {
      cancelAnimationFrame(request);
      request = 0;
    }
  }

  function frame(now: number): void {
    request = requestAnimationFrame(frame);
    if (now < pausedUntil) return;
    // One can look at the hub without leaving the mode.
    if (document.body.classList.contains('tx-view-hub')) return;
    // Display frames come a little early or late: half a frame of tolerance keeps the rate even.
    if (now - lastFrame < pauseAfter(now - lastActivity) - 8) return;
    const dt = Math.min(LONGEST_STEP, Math.max(0, now - lastFrame) / 1000);
    lastFrame = now;
    t += dt;
    drawFrame(dt, t);
  }
}
