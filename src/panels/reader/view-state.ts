// Where one was in each note: how far down, and where the cursor stood.

import { isRecord } from '../../../common/records.ts';
import { readStoredJson, writeStoredJson } from '../../core/storage/index.ts';

export interface ViewState {
  /** Whole pixels from the top. */
  top: number;
  /** The same as a share of the way down, for a note that became shorter. */
  ratio: number;
  /** Offset in the source. */
  cursor?: number;
}

/**
 * `order` is stored beside `values` because an object lists integer-like keys first, whatever
 * order they were added in.
 */
interface StoredStates {
  /** Those touched last come last. */
  order: string[];
  values: Record<string, ViewState>;
}

export const VIEW_STATE_CAPACITY = 200;
const SAVE_DELAY_MS = 250;

/**
 * `currentId` can already name the next note while `loadedId` still names the one on the page.
 * Positions are stored only where both the asked id and `loadedId` agree.
 */
export interface ViewStateMemoryOptions {
  root: HTMLElement;
  content: HTMLElement;
  currentId(): string | null;
  /** The note that `content` shows now. */
  loadedId(): string | null;
  cursor(): number | null;
}

export function createViewStateMemory(options: ViewStateMemoryOptions) {
  const { root, content, currentId, loadedId, cursor } = options;
  // Read from storage at first use, then kept here.
  let states: Map<string, ViewState> | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isRestoring = false;

  const known = () => (states ??= parseViewStates(readStoredJson('NOTE_VIEW_STATE', null)));
  const schedule = () => {
    clearTimeout(timer);
    // Each event starts the wait again, so a long scroll is stored once, 250 ms after it pauses.
    timer = setTimeout(() => capture(currentId()), SAVE_DELAY_MS);
  };
  // Scroll events of inner elements do not bubble; capturing lets `root` hear them whichever
  // element scrolls.
  root.addEventListener('scroll', schedule, { capture: true, passive: true });
  root.addEventListener('keyup', schedule);
  root.addEventListener('mouseup', schedule);

  return {
    /** Now, because another note takes its place. */
    save(id: string): void {
      // Has to be called while `content` still shows this note, or `capture` refuses.
      clearTimeout(timer);
      capture(id);
    },
    restore(id: string): void {
      const state = known().get(id);
      if (!state?.top) return;
      // Until the position is back, the page stands somewhere else, and storing that would
      // overwrite the one to be restored.
      isRestoring = true;
      afterTwoFrames(() => {
        isRestoring = false;
        // Another note may have been chosen during the two frames.
        const scroller = currentId() === id ? scrollerFrom(content, root) : undefined;
        if (scroller) scroller.scrollTop = restoredScrollTop(state, scroller);
      });
    },
    cursorFor: (id: string) => known().get(id)?.cursor,
  };

  /** Never under the name of a note that is still on its way. */
  function capture(id: string | null): void {
    if (id === null || isRestoring || loadedId() !== id) return;
    const scroller = scrollerFrom(content, root) ?? {
      scrollTop: 0,
      scrollHeight: 0,
      clientHeight: 0,
    };
    // Where there is no cursor now, the one stored earlier is kept.
    const state = measureViewState(scroller, cursor() ?? known().get(id)?.cursor);
    touchViewState(known(), id, state);
    const values = Object.fromEntries(known());
    writeStoredJson('NOTE_VIEW_STATE', {
      order: [...known().keys()],
      values,
    } satisfies StoredStates);
  }
}

type Scrolled = Pick<Element, 'scrollTop' | 'scrollHeight' | 'clientHeight'>;

/**
 * At scroll 300 in a page 1000 high seen through 400, the range is 600 and the ratio 0.5.
 * Overscrolling cannot push `top` below 0 or the ratio above 1.
 */
export function measureViewState(scrolled: Scrolled, cursor?: number): ViewState {
  const range = rangeOf(scrolled);
  const top = Math.max(0, Math.round(scrolled.scrollTop));
  const ratio = range > 0 ? Math.min(1, top / range) : 0;
  return cursor === undefined ? { top, ratio } : { top, ratio, cursor };
}

/**
 * With `top` 300 and ratio 0.5, a range of 400 gives 300 again; one shrunk to 200 gives 100.
 */
export function restoredScrollTop({ top, ratio }: ViewState, scrolled: Scrolled): number {
  const range = rangeOf(scrolled);
  return top <= range ? top : Math.round(ratio * range);
}

/** Makes `id` the one touched last; the oldest leave when there are too many. */
export function touchViewState(
  states: Map<string, ViewState>,
  id: string,
  state: ViewState,
  capacity = VIEW_STATE_CAPACITY,
): void {
  // Setting a key that a map already has would leave it in its old position.
  states.delete(id);
  states.set(id, state);
  for (const oldest of states.keys()) {
    // The entry just set is last, and the minimum of 1 keeps it even for a capacity of 0.
    if (states.size <= Math.max(1, capacity)) return;
    states.delete(oldest);
  }
}

/** What was stored, less what makes no sense. */
export function parseViewStates(stored: unknown): Map<string, ViewState> {
  const states = new Map<string, ViewState>();
  const { order, values } = isRecord(stored) ? stored : {};
  if (!Array.isArray(order) || !isRecord(values)) return states;
  for (const id of order) {
    // Own keys only, so that an id such as `toString` does not find an inherited member.
    const state = typeof id === 'string' && Object.hasOwn(values, id) ? values[id] : undefined;
    if (isViewState(state)) touchViewState(states, id, state);
  }
  return states;
}

function isViewState(value: unknown): value is ViewState {
  if (!isRecord(value)) return false;
  const isSound = (number: unknown) => Number.isFinite(number) && (number as number) >= 0;
  const { top, ratio, cursor } = value;
  return (
    isSound(top) &&
    isSound(ratio) &&
    (ratio as number) <= 1 &&
    (cursor === undefined || isSound(cursor))
  );
}

/**
 * Zero when everything fits.
 */
function rangeOf({ scrollHeight, clientHeight }: Scrolled): number {
  return Math.max(0, scrollHeight - clientHeight);
}

function scrollerFrom(content: HTMLElement, root: HTMLElement): HTMLElement | undefined {
  // Goes from the content up to `root` itself and takes the first element styled to scroll,
  // whether or not it overflows at the moment.
  for (let element: HTMLElement | null = content; element; element = element.parentElement) {
    if (/^(?:auto|scroll|overlay)$/.test(getComputedStyle(element).overflowY)) return element;
    if (element === root) break;
  }
  return undefined;
}

function afterTwoFrames(run: () => void): void {
  // The first callback still runs before its frame is laid out; the second finds that layout done.
  requestAnimationFrame(() => requestAnimationFrame(run));
}
