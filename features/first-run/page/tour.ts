// The guided tour: one thing of the window after the other is lit and explained. What a step needs open
// is opened for it and closed again.

import './tour.css';
import { formatShortcut } from '#base/common/shortcuts.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { createFrameGate } from '#base/page/frame-gate.ts';
import { translate } from '#base/page/i18n.ts';
import { writeStoredString } from '#base/page/storage/index.ts';
import { keepTabInside } from '#base/ui/focus-trap.ts';
import { createElement } from '#base/ui/markup.ts';
import { registerOverlay } from '#base/ui/overlays.ts';
import {
  TOUR_ANCHOR_POLL_MS,
  TOUR_ANCHOR_WAIT_MS,
  TOURS,
  type TourStep,
  type TourVariant,
} from './tables.ts';
import { type Box, canPointAt, placeBubble, type Size, spotlightOver } from './tour-layout.ts';

const TREE_TOGGLE = '.vh-rail [data-action="toggle-folder-tree"]';

/** One for the page, for as long as it lives. `onClose` hears of its end. */
export function createGuidedTour(onClose?: () => void) {
  const dom = createElement(`
    <div id="onboarding-tour" class="ot-root">
      <div class="ot-backdrop"></div>
      <div class="ot-spotlight" aria-hidden="true"></div>
      <div class="ot-bubble" role="dialog" aria-modal="true" aria-labelledby="ot-title" aria-describedby="ot-desc" tabindex="-1">
        <i class="ot-arrow" aria-hidden="true"></i>
        <p class="ot-counter"></p>
        <h2 class="ot-title" id="ot-title"></h2>
        <p class="ot-shortcut"><kbd></kbd></p>
        <p class="ot-desc" id="ot-desc"></p>
        <p class="ot-tip ui-hint"></p>
        <footer class="ot-foot">
          <button type="button" class="ot-btn btn-secondary" data-action="skip" data-i18n="tour.skip"></button>
          <span class="ot-foot-right">
            <button type="button" class="ot-btn btn-secondary" data-action="prev" data-i18n="tour.prev"></button>
            <button type="button" class="ot-btn btn-primary" data-action="next"></button>
          </span>
        </footer>
      </div>
    </div>`);
  document.body.append(dom);
  const part = (name: string) => dom.querySelector<HTMLElement>(`.ot-${name}`)!;
  const button = (action: string) =>
    dom.querySelector<HTMLButtonElement>(`[data-action="${action}"]`)!;
  const bubble = part('bubble');

  let steps: readonly TourStep[] = [];
  let at = 0;
  let direction: 1 | -1 = 1;
  let openedAt = 0;
  let hasShown = false;
  /** What the step was last laid out for. */
  let layout = '';
  let hasOpenedTree = false;
  let shownDemo: TourStep | undefined;
  let waiting: ReturnType<typeof setTimeout> | undefined;

  const isOpen = () => dom.classList.contains('on');
  const frames = createFrameGate(() => {
    const step = steps[at]!;
    if ((!step.anchor || anchorOf(step)) && layoutKey(step) !== layout) layOut(step);
  });

  function open(variant: TourVariant = 'first-steps'): void {
    if (isOpen()) return;
    steps = TOURS[variant] ?? TOURS['first-steps'];
    direction = 1;
    hasShown = false;
    openedAt = performance.now();
    document.body.append(dom); // in front of whatever led here
    dom.classList.remove('ot-anchored', 'ot-centered');
    dom.classList.add('on');
    show(0);
    frames.start();
  }

  function close(): void {
    if (!isOpen()) return;
    clearTimeout(waiting);
    frames.stop();
    dom.classList.remove('on');
    if (!closeDemo()) {
      const { key } = shownDemo!;
      console.warn('[tour] démo non refermée — la surface refuse de se fermer :', key);
      shownDemo = undefined;
    }
    closeTree();
    onClose?.();
  }

  function skip(): void {
    writeStoredString('TOUR_SEEN', '1');
    close();
  }

  function finish(): void {
    if (hasShown) writeStoredString('TOUR_SEEN', '1');
    close();
    eventBus.emit('toast:success', { message: translate('tour.toast.done') });
  }

  /** To the next step in that direction which can be shown; behind the last one the tour is over. */
  function move(towards: 1 | -1): void {
    direction = towards;
    const canShow = (step: TourStep) =>
      !step.anchor || step.reveal || step.demo || anchorOf(step) !== undefined;
    const next =
      towards > 0
        ? steps.findIndex((step, index) => index > at && canShow(step))
        : steps.findLastIndex((step, index) => index < at && canShow(step));
    if (next >= 0) show(next);
    else if (towards > 0) finish();
  }

  function show(index: number): void {
    at = index;
    const step = steps[index]!;
    if (step.reveal) openTree();
    else closeTree();
    if (shownDemo !== step) closeDemo();
    if (step.demo && !anchorOf(step)) openDemo(step);
    write(step);
    clearTimeout(waiting);
    const isOpening = (step.reveal && isTreeShown()) || step.demo;
    if (isOpening || (step.anchor && !anchorOf(step))) waitFor(step, performance.now());
    else place(step);
  }

  function waitFor(step: TourStep, since: number): void {
    waiting = setTimeout(() => {
      const isOver = performance.now() - since >= TOUR_ANCHOR_WAIT_MS;
      if (isOver || anchorOf(step)) place(step);
      else waitFor(step, since);
    }, TOUR_ANCHOR_POLL_MS);
  }

  function place(step: TourStep): void {
    if (step.anchor && !anchorOf(step)) {
      move(direction);
      if (direction < 0 && steps[at] === step) move(1); // there was nothing before it
      return;
    }
    hasShown = true;
    layOut(step);
    bubble.focus({ preventScroll: true });
  }

  function write({ key, shortcut }: TourStep): void {
    const tip = translate(`tour.${key}.tip`);
    part('counter').textContent = `${at + 1} / ${steps.length}`;
    part('title').textContent = translate(`tour.${key}.title`);
    part('desc').textContent = translate(`tour.${key}.desc`);
    part('shortcut').hidden = !shortcut;
    part('shortcut').firstElementChild!.textContent = shortcut ? formatShortcut(shortcut) : '';
    part('tip').hidden = tip === `tour.${key}.tip`;
    part('tip').textContent = tip;
    button('prev').disabled = at === 0;
    button('next').textContent = translate(at === steps.length - 1 ? 'tour.done' : 'tour.next');
  }

  function layOut(step: TourStep): void {
    layout = layoutKey(step);
    const anchor = anchorOf(step);
    dom.classList.toggle('ot-anchored', anchor !== undefined);
    dom.classList.toggle('ot-centered', anchor === undefined);
    bubble.removeAttribute('style');
    if (!anchor) {
      bubble.dataset.placement = 'center';
      return;
    }
    const spot = spotlightOver(anchor, view());
    const { offsetWidth: width, offsetHeight: height } = bubble;
    const placed = placeBubble(anchor, { width, height }, view(), step.placement);
    const pixels = (box: object) =>
      Object.fromEntries(Object.entries(box).map(([name, value]) => [name, `${value}px`]));
    Object.assign(part('spotlight').style, pixels(spot));
    Object.assign(bubble.style, pixels({ left: placed.left, top: placed.top }));
    bubble.style.setProperty('--ot-arrow', `${placed.arrow}px`);
    bubble.dataset.placement = placed.side;
  }

  function openTree(): void {
    if (isTreeShown()) return;
    press(TREE_TOGGLE);
    hasOpenedTree = isTreeShown();
  }

  function closeTree(): void {
    if (hasOpenedTree && isTreeShown()) press(TREE_TOGGLE);
    hasOpenedTree = false;
  }

  function openDemo(step: TourStep): void {
    if (step.demo!.open === 'cmdk') {
      window.dispatchEvent(new KeyboardEvent('keydown', { key: 'k', metaKey: true }));
    } else press(step.demo!.open);
    shownDemo = step;
  }

  /** False when it stays open all the same. */
  function closeDemo(): boolean {
    if (shownDemo?.demo && anchorOf(shownDemo)) press(shownDemo.demo.close);
    if (shownDemo && anchorOf(shownDemo)) return false;
    shownDemo = undefined;
    return true;
  }

  function onKey(event: KeyboardEvent): void {
    if (!isOpen() || !event.isTrusted || event.timeStamp <= openedAt) return;
    const { key } = event;
    if (key === 'Tab') {
      keepTabInside(part('foot'), event);
      return;
    }
    const isOnButton = document.activeElement?.matches('.ot-btn') ?? false;
    const step = key === 'ArrowLeft' ? -1 : key === 'ArrowRight' ? 1 : key === 'Enter' ? 1 : 0;
    if (!step || (key === 'Enter' && isOnButton)) return; // Enter presses the button itself
    event.preventDefault();
    event.stopImmediatePropagation();
    move(step);
  }

  dom.addEventListener('click', ({ target }) => {
    const action = (target as Element).closest<HTMLElement>('[data-action]')?.dataset.action;
    if (action === 'skip') skip();
    else if (action) move(action === 'next' ? 1 : -1);
  });
  dom.addEventListener('mousedown', (event) => {
    // A click beside the bubble leaves the keyboard in it: the window below has keys of its own.
    if (!bubble.contains(event.target as Node)) event.preventDefault();
  });
  window.addEventListener('keydown', onKey, true);
  registerOverlay({ el: dom, close: skip });

  return { open, close, replay: open };
}

/** Where the step points, if there is anything to see. */
function anchorOf({ anchor }: TourStep): Box | undefined {
  const box = anchor && document.querySelector(anchor)?.getBoundingClientRect();
  return box && canPointAt(box, view()) ? box : undefined;
}

function layoutKey(step: TourStep): string {
  const { left, top, width, height } = anchorOf(step) ?? { left: 0, top: 0, width: 0, height: 0 };
  return [left, top, width, height, ...Object.values(view())].map(Math.round).join(' ');
}

function view(): Size {
  return { width: window.innerWidth, height: window.innerHeight };
}

function isTreeShown(): boolean {
  return document.body.classList.contains('with-folder-tree');
}

function press(selector: string): void {
  document.querySelector<HTMLElement>(selector)?.click();
}
