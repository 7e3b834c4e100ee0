// A thin grip on the edge of a side panel, for the pointer and the keyboard.

import { translate } from '../page/i18n.ts';

export interface ResizeHandleOptions {
  host: HTMLElement;
  /** Whose width a drag starts from. Defaults to the host. */
  target?: HTMLElement;
  edge: 'left' | 'right';
  /** Smallest width in pixels. */
  min: number;
  /** Largest width now; it may follow the window. */
  max(): number;
  read(): number | null;
  /** Null forgets the width. */
  write(width: number | null): void;
  /** Null gives the panel its own width back. */
  apply(width: number | null): void;
}

const STEP_PX = 16;
const LONG_STEP_PX = 64;

export function createResizeHandle(options: ResizeHandleOptions): HTMLElement {
  const { host, target = host, edge, min, max, read, write, apply } = options;
  const direction = edge === 'right' ? 1 : -1;

  const dom = document.createElement('div');
  dom.className = `ui-resize ui-resize-${edge}`;
  dom.tabIndex = 0;
  dom.setAttribute('role', 'separator');
  dom.setAttribute('aria-orientation', 'vertical');
  for (const attribute of ['title', 'aria-label']) {
    dom.setAttribute(attribute, translate('ui.resize'));
    dom.setAttribute(`data-i18n-${attribute}`, 'ui.resize');
  }
  host.append(dom);
  dom.addEventListener('focus', () => tell(currentWidth()));
  const stored = read();
  if (stored !== null) show(stored);

  dom.addEventListener('pointerdown', (event) => {
    if (event.button !== 0) return;
    event.preventDefault();
    const start = event.clientX;
    const startWidth = currentWidth();
    let width: number | undefined;
    const drag = new AbortController();
    const { signal } = drag;
    dom.setPointerCapture(event.pointerId);
    document.body.classList.add('ui-resizing');
    dom.addEventListener(
      'pointermove',
      ({ clientX }) => {
        width = show(startWidth + direction * (clientX - start));
      },
      { signal },
    );
    for (const end of ['pointerup', 'pointercancel']) {
      dom.addEventListener(
        end,
        () => {
          drag.abort();
          document.body.classList.remove('ui-resizing');
          if (width !== undefined) write(width);
        },
        { signal },
      );
    }
  });

  dom.addEventListener('keydown', (event) => {
    const step = event.shiftKey ? LONG_STEP_PX : STEP_PX;
    if (event.key === 'ArrowRight') write(show(currentWidth() + direction * step));
    else if (event.key === 'ArrowLeft') write(show(currentWidth() - direction * step));
    else if (event.key === 'Home') reset();
    else return;
    event.preventDefault();
  });
  dom.addEventListener('dblclick', reset);

  return dom;

  function show(width: number): number {
    const allowed = Math.round(Math.min(Math.max(min, max()), Math.max(min, width)));
    apply(allowed);
    tell(allowed);
    return allowed;
  }

  /** To those who listen. */
  function tell(width: number): void {
    dom.ariaValueMin = String(min);
    dom.ariaValueMax = String(Math.round(Math.max(min, max())));
    dom.ariaValueNow = String(Math.round(width));
  }

  function reset(): void {
    write(null);
    apply(null);
    tell(currentWidth());
  }

  function currentWidth(): number {
    return target.getBoundingClientRect().width;
  }
}

/** A stored width that is missing or out of range counts as none. */
export function storedWidthOrNull(value: unknown, min: number, max: number): number | null {
  return typeof value === 'number' && value >= min && value <= max ? value : null;
}
