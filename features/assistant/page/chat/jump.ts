// Keeps a list at its end while the user reads there, and else offers the way down.

import './jump.css';
import { translate } from '#base/page/i18n.ts';
import { prefersStillness } from '#base/page/motion.ts';
import { createElement } from '#base/ui/markup.ts';

const NEAR_BOTTOM_PX = 48;
const GAP_PX = 12;
/** A smooth scroll takes about that long. */
const SETTLE_MS = 600;
/** One step of the wheel takes about that long. */
const LEAVE_MS = 250;

export type JumpToLatest = ReturnType<typeof createJumpToLatest>;

export function createJumpToLatest(list: HTMLElement, host: HTMLElement) {
  const button = createElement<HTMLButtonElement>(`
    <button type="button" class="ui-jump" data-state="idle" hidden>
      <span class="ui-jump-label"></span><span class="ui-jump-arrow" aria-hidden="true">↓</span>
    </button>`);
  host.append(button);
  let isAtBottom = true;
  let isStreaming = false;
  let hasNews = false;
  /** Nobody has touched the list since it went to its end. */
  let isLeftAlone = true;
  let settling: ReturnType<typeof setTimeout> | undefined;
  let leaving: ReturnType<typeof setTimeout> | undefined;

  function update(): void {
    button.hidden = isAtBottom || list.scrollHeight <= list.clientHeight + 1;
    if (button.hidden) return;
    const below = host.getBoundingClientRect().bottom - list.getBoundingClientRect().bottom;
    button.style.setProperty('--ui-jump-bottom', `${Math.max(0, below) + GAP_PX}px`);
    const isNew = hasNews && isStreaming;
    button.dataset.state = isNew ? 'new' : 'idle';
    button.firstElementChild!.textContent = isNew ? translate('ui.newMessage') : '';
    button.title = button.ariaLabel = translate(isNew ? 'ui.newMessage' : 'ui.scrollBottom');
  }

  function jump(behavior: 'smooth' | 'instant'): void {
    stay();
    clearTimeout(settling);
    settling = setTimeout(() => {
      settling = undefined;
    }, SETTLE_MS);
    isAtBottom = true;
    isLeftAlone = true;
    hasNews = false;
    list.scrollTo({ top: list.scrollHeight, behavior });
    update();
  }

  function scrolled(): void {
    const isNear = list.scrollHeight - list.scrollTop - list.clientHeight <= NEAR_BOTTOM_PX;
    if (settling !== undefined && !isNear) return; // on its way down
    if (leaving !== undefined && isNear) return; // on its way up
    isAtBottom = isNear;
    if (isNear) hasNews = false;
    update();
  }

  /** Whoever scrolls while the list goes down by itself has the last word. */
  function takeOver(): void {
    isLeftAlone = false;
    clearTimeout(settling);
    settling = undefined;
  }

  /** The wheel moves the list little by little: words that come meanwhile must not pull it back. */
  function leave({ deltaY }: WheelEvent): void {
    if (deltaY >= 0 || list.scrollTop === 0) return;
    clearTimeout(leaving);
    isAtBottom = false;
    const own = setTimeout(() => {
      // Where a busy page has been scrolled to shows with its next frame.
      requestAnimationFrame(() => {
        if (leaving !== own) return;
        leaving = undefined;
        scrolled();
      });
    }, LEAVE_MS);
    leaving = own;
  }

  function stay(): void {
    clearTimeout(leaving);
    leaving = undefined;
  }

  list.addEventListener('scroll', scrolled, { passive: true });
  for (const sign of ['wheel', 'pointerdown', 'keydown']) {
    list.addEventListener(sign, takeOver, { passive: true });
  }
  list.addEventListener('wheel', leave, { passive: true });
  // The field below grows: the end stays in sight.
  const resizing = new ResizeObserver(() => (isAtBottom ? jump('instant') : update()));
  resizing.observe(list);
  // So it does when a drawing appears or a formula gets its letters, but not when the user unfolds something.
  const growing = new ResizeObserver(() => {
    if (isAtBottom && isLeftAlone) list.scrollTop = list.scrollHeight;
  });
  const arriving = new MutationObserver((changes) => {
    for (const added of changes.flatMap(({ addedNodes }) => [...addedNodes])) {
      if (added instanceof Element) growing.observe(added);
    }
  });
  arriving.observe(list, { childList: true });
  button.addEventListener('click', () => {
    jump(prefersStillness() ? 'instant' : 'smooth');
    list.focus({ preventScroll: true });
  });

  return {
    /** After something was added. Forced, it goes down wherever the user is. */
    follow({ force = false }: { force?: boolean } = {}): void {
      if (force || isAtBottom) {
        jump('instant');
        return;
      }
      hasNews = true;
      update();
    },
    /** Back to where the user was, however long ago the list moved by itself. */
    restore(scrollTop: number): void {
      takeOver();
      stay();
      list.scrollTop = scrollTop;
      scrolled();
    },
    setStreaming(on: boolean): void {
      isStreaming = on;
      if (!on) hasNews = false;
      update();
    },
    destroy(): void {
      takeOver();
      stay();
      for (const observer of [resizing, growing, arriving]) observer.disconnect();
      list.removeEventListener('scroll', scrolled);
      button.remove();
    },
  };
}
