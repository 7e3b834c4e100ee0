// One tooltip for the whole page: anything with a `title` or a `data-tip` gets it, with the key
// that does the same. It takes the place of the browser's own.

import { shortcutLabel } from '../common/shortcuts.ts';

const SHOW_DELAY_MS = 1000;
/** Whoever looks around among controls need not wait again for each. */
const WARM_MS = 500;
const JITTER_PX = 6;
const MARGIN_PX = 8;

const installed = new WeakMap<Document, () => void>();

/** Answers what uninstalls it; a second call on one document answers the same. */
export function installTooltips(page: Document = document): () => void {
  const existing = installed.get(page);
  if (existing) return existing;

  const tip = page.createElement('div');
  tip.className = 'tx-tip';
  tip.setAttribute('role', 'tooltip');
  tip.ariaHidden = 'true';

  let anchor: HTMLElement | null = null;
  let swapped: { title: string; hadTip: boolean } | undefined;
  let timer = 0;
  let rested = { x: 0, y: 0 };
  let isShown = false;
  /** What was pressed, or typed beside, under the pointer. */
  let pressed: HTMLElement | null = null;
  let hiddenAt = Number.NEGATIVE_INFINITY;

  const observer = new MutationObserver((changes) => {
    if (changes.every(({ target }) => tip.contains(target))) return;
    takeTitle();
    if (isShown) refresh();
  });

  const listeners = new AbortController();
  const listen = { capture: true, passive: true, signal: listeners.signal };
  const view = page.defaultView ?? window;
  page.addEventListener('pointerover', enter, listen);
  page.addEventListener('pointermove', rest, listen);
  page.addEventListener('pointerout', leave, listen);
  for (const type of ['pointerdown', 'keydown']) page.addEventListener(type, press, listen);
  for (const type of ['pointerup', 'keyup']) page.addEventListener(type, release, listen);
  page.addEventListener('scroll', ({ target }) => scrolled(target as Node), listen);
  view.addEventListener('blur', hide, { signal: listeners.signal });

  const uninstall = () => {
    listeners.abort();
    hide();
    tip.remove();
    installed.delete(page);
  };
  installed.set(page, uninstall);
  return uninstall;

  function enter({ target, clientX, clientY }: PointerEvent): void {
    const next = tooltipTarget(target as Element | null, page.activeElement);
    if (next === anchor) return;
    hide();
    if (!next || !tooltipText(next)) return;
    anchor = next;
    takeTitle();
    observer.observe(next, { attributeFilter: ['title', 'data-tip'] });
    schedule(clientX, clientY);
  }

  function press(): void {
    const under = anchor;
    hide();
    pressed = under;
  }

  /** The pointer is still there: no tooltip until it comes again, the browser's neither. */
  function release(): void {
    if (anchor || !pressed?.matches(':hover')) return;
    anchor = pressed;
    takeTitle();
    observer.observe(anchor, { attributeFilter: ['title', 'data-tip'] });
  }

  function schedule(x: number, y: number): void {
    rested = { x, y };
    clearTimeout(timer);
    const isWarm = performance.now() - hiddenAt < WARM_MS;
    timer = setTimeout(show, isWarm ? 0 : SHOW_DELAY_MS) as unknown as number;
  }

  function rest({ clientX: x, clientY: y }: PointerEvent): void {
    if (!anchor || isShown || anchor === pressed) return;
    if (Math.abs(x - rested.x) > JITTER_PX || Math.abs(y - rested.y) > JITTER_PX) schedule(x, y);
  }

  function leave({ relatedTarget }: PointerEvent): void {
    if (anchor && !anchor.contains(relatedTarget as Node | null)) hide();
  }

  function scrolled(area: Node): void {
    if (!anchor || !area.contains(anchor)) return;
    if (isShown) hide();
    else if (anchor !== pressed) schedule(rested.x, rested.y);
  }

  function show(): void {
    if (!anchor) return;
    page.body.append(tip);
    isShown = true;
    refresh();
    if (!isShown) return;
    tip.classList.add('on');
    observer.observe(page.body, {
      subtree: true,
      childList: true,
      attributeFilter: ['style', 'class', 'hidden'],
    });
  }

  function refresh(): void {
    const text = anchor ? tooltipText(anchor) : '';
    if (!anchor || !text || anchor.getClientRects().length === 0) {
      hide();
      return;
    }
    const keys = shortcutLabelOf(anchor);
    const before = tip.textContent;
    setTooltipContent(tip, text, keys);
    if (tip.textContent !== before || !tip.classList.contains('on')) place(anchor);
  }

  function place(at: HTMLElement): void {
    Object.assign(tip.style, { left: '0px', top: '0px' });
    const { width, height } = tip.getBoundingClientRect();
    const viewport = { width: view.innerWidth, height: view.innerHeight };
    const { left, top, side } = placeTooltip(
      at.getBoundingClientRect(),
      { width, height },
      viewport,
    );
    Object.assign(tip.style, { left: `${left}px`, top: `${top}px` });
    tip.dataset.side = side;
  }

  function hide(): void {
    clearTimeout(timer);
    observer.disconnect();
    if (isShown) {
      isShown = false;
      tip.classList.remove('on');
      hiddenAt = performance.now();
    }
    giveTitleBack();
    anchor = null;
    pressed = null;
  }

  /** While the pointer is there, or the browser would show its own tooltip too. */
  function takeTitle(): void {
    const title = anchor?.title.trim() && anchor.title;
    if (!anchor || !title) return;
    swapped = { title, hadTip: swapped?.hadTip ?? anchor.dataset.tip !== undefined };
    anchor.removeAttribute('title');
    if (!swapped.hadTip) anchor.dataset.tip = title;
    observer.takeRecords();
  }

  function giveTitleBack(): void {
    if (anchor && swapped) {
      if (!anchor.hasAttribute('title')) anchor.title = swapped.title;
      if (!swapped.hadTip && anchor.dataset.tip === swapped.title) delete anchor.dataset.tip;
    }
    swapped = undefined;
  }
}

export interface Size {
  width: number;
  height: number;
}

/** Below the anchor where it fits or has more room, and always inside the window. */
export function placeTooltip(
  anchor: Size & { left: number; top: number },
  tip: Size,
  viewport: Size,
): { left: number; top: number; side: 'below' | 'above' } {
  const bottom = anchor.top + anchor.height;
  const roomBelow = viewport.height - bottom - MARGIN_PX;
  const roomAbove = anchor.top - MARGIN_PX;
  const side = tip.height <= roomBelow || roomBelow >= roomAbove ? 'below' : 'above';
  const top = side === 'below' ? bottom + MARGIN_PX : anchor.top - MARGIN_PX - tip.height;
  return {
    left: inside(anchor.left + anchor.width / 2 - tip.width / 2, viewport.width - tip.width),
    top: inside(top, viewport.height - tip.height),
    side,
  };
}

/** The element whose tooltip applies: never one inside the editor, the scene or a field in use. */
function tooltipTarget(pointed: Element | null, focused: Element | null): HTMLElement | null {
  const anchor = pointed?.closest<HTMLElement>('[title], [data-tip]');
  if (!anchor || anchor.closest('[data-no-tip], .cm-editor, #stage, canvas')) return null;
  const isWritten = anchor.isContentEditable || anchor.matches('input, textarea, select');
  return anchor === focused && isWritten ? null : anchor;
}

function tooltipText(element: HTMLElement): string {
  return (element.dataset.tip ?? element.title).trim();
}

function shortcutLabelOf(element: HTMLElement): string {
  return shortcutLabel(element.dataset.shortcutId ?? '');
}

/** A text that names the keys already needs no second mention. */
function setTooltipContent(tip: HTMLElement, text: string, keys: string): void {
  const wantsKeys = keys !== '' && !text.includes(keys);
  if (tip.textContent === (wantsKeys ? `${text} ${keys}` : text)) return;
  tip.textContent = text;
  if (!wantsKeys) return;
  const chip = tip.ownerDocument.createElement('kbd');
  chip.className = 'tx-tip-kbd';
  chip.textContent = keys;
  tip.append(' ', chip);
}

function inside(position: number, last: number): number {
  if (last < 2 * MARGIN_PX) return MARGIN_PX;
  return Math.round(Math.min(last - MARGIN_PX, Math.max(MARGIN_PX, position)));
}
