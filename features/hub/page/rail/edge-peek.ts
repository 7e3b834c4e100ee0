// A rail that is out of the way, and slides in where the pointer touches the window's left edge.

export interface EdgePeekOptions {
  rail: HTMLElement;
  /** True while something that belongs to the rail is open beside it. */
  keepOpenWhile?(): boolean;
}

const EDGE_PX = 6;
const HIDE_DELAY_MS = 250;
/** As long as the rail needs to slide out. */
const EXIT_MS = 180;

export type EdgePeek = ReturnType<typeof attachEdgePeek>;

export function attachEdgePeek({ rail, keepOpenWhile }: EdgePeekOptions) {
  let isPeeking = false;
  let isInside = false;
  let hasFocus = false;
  let pointer = { x: Number.POSITIVE_INFINITY, y: Number.POSITIVE_INFINITY };
  let hiding: ReturnType<typeof setTimeout> | undefined;
  let leaving: ReturnType<typeof setTimeout> | undefined;
  let frame = 0;
  const listeners = new AbortController();
  const { signal } = listeners;

  rail.classList.add('vh-rail-cascade');
  rail.popover = 'manual'; // in front of everything else while it shows

  function open(): void {
    clearTimeout(hiding);
    clearTimeout(leaving);
    hiding = undefined;
    if (isPeeking) return;
    isPeeking = true;
    if (!rail.matches(':popover-open')) rail.showPopover();
    // Shown first, it then slides in.
    requestAnimationFrame(() => rail.classList.toggle('vh-rail-peek', isPeeking));
  }

  function close(): void {
    clearTimeout(hiding);
    hiding = undefined;
    if (!isPeeking) return;
    isPeeking = false;
    rail.classList.remove('vh-rail-peek');
    clearTimeout(leaving);
    leaving = setTimeout(hide, EXIT_MS);
  }

  function hide(): void {
    if (rail.matches(':popover-open')) rail.hidePopover();
  }

  function isOverRail(): boolean {
    if (!isPeeking) return false;
    const { left, right, top, bottom } = rail.getBoundingClientRect();
    const isWithin = pointer.x >= left && pointer.x <= right;
    return isWithin && pointer.y >= top && pointer.y <= bottom;
  }

  function decide(): void {
    frame = 0;
    const isKept = isPeeking && keepOpenWhile?.() === true;
    if (pointer.x <= EDGE_PX || isInside || hasFocus || isKept || isOverRail()) open();
    else if (isPeeking) hiding ??= setTimeout(close, HIDE_DELAY_MS);
  }

  const enter = () => {
    isInside = true;
    open();
  };
  const leave = () => {
    isInside = false;
    decide();
  };
  document.addEventListener(
    'pointermove',
    ({ buttons, clientX: x, clientY: y }) => {
      if (buttons !== 0 && !isPeeking) return; // a drag that comes near means something else
      pointer = { x, y };
      frame ||= requestAnimationFrame(decide);
    },
    { passive: true, signal },
  );
  document.documentElement.addEventListener(
    'pointerleave',
    () => {
      pointer = { x: Number.POSITIVE_INFINITY, y: Number.POSITIVE_INFINITY };
      leave();
    },
    { signal },
  );
  rail.addEventListener('pointerenter', enter, { signal });
  rail.addEventListener('pointerleave', leave, { signal });
  rail.addEventListener(
    'focusin',
    () => {
      hasFocus = true;
      open();
    },
    { signal },
  );
  rail.addEventListener(
    'focusout',
    ({ relatedTarget }) => {
      if (rail.contains(relatedTarget as Node | null)) return;
      hasFocus = false;
      decide();
    },
    { signal },
  );

  return {
    /** Before something opens that it would lie on. */
    close(): void {
      isInside = hasFocus = false;
      close();
      clearTimeout(leaving);
      hide();
    },
    detach(): void {
      listeners.abort();
      clearTimeout(hiding);
      clearTimeout(leaving);
      cancelAnimationFrame(frame);
      isPeeking = false;
      rail.classList.remove('vh-rail-peek', 'vh-rail-cascade');
      hide();
      rail.removeAttribute('popover');
    },
  };
}
