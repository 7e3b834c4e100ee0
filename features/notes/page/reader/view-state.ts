// Where one was in each note: how far down, and where the cursor stood.

import { isRecord } from '#base/common/records.ts';
import { createDelay } from '#base/page/delay.ts';
import { onPageEvent } from '#base/page/page-events.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import { rebasePath } from '#vault/common/paths/entries.ts';

export interface ViewState {
  /** Whole pixels from the top. */
  top: number;
  /** The same as a share of the way down, for a note that became shorter. */
  ratio: number;
  /** The block of the note at the top, by its number, and how many of its pixels are above. */
  block?: number;
  inset?: number;
  /** Offset in the text below the header. */
  cursor?: number;
}

interface StoredStates {
  /** Those touched last come last. */
  order: string[];
  values: Record<string, ViewState>;
}

const VIEW_STATE_CAPACITY = 200;
const SAVE_DELAY_MS = 250;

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
  let states: Map<string, ViewState> | undefined;
  let isRestoring = false;
  /** The shown note has a new path, under which it is about to open again. */
  let renamed: { from: string; to: string } | undefined;

  const known = () => (states ??= parseViewStates(readStoredJson('NOTE_VIEW_STATE', null)));
  const saving = createDelay(SAVE_DELAY_MS, () => capture(currentId()));
  root.addEventListener('scroll', saving.start, { capture: true, passive: true });
  root.addEventListener('keyup', saving.start);
  root.addEventListener('mouseup', saving.start);
  let width = 0;
  new ResizeObserver(() => {
    if (content.clientWidth === width) return;
    width = content.clientWidth;
    keepPlace();
  }).observe(content);
  onPageEvent('orvane:note-renamed', ({ oldPath, newPath }) => {
    const moved = (id: string) => rebasePath(id, oldPath, newPath) ?? id;
    states = new Map([...known()].map(([id, state]) => [moved(id), state]));
    store();
    const shown = currentId();
    if (shown !== null && moved(shown) !== shown) renamed = { from: shown, to: moved(shown) };
  });

  return {
    /** Now, because another note takes its place. */
    save(id: string): void {
      saving.stop();
      capture(id);
      renamed = undefined;
    },
    restore(id: string): void {
      const state = known().get(id);
      if (!state?.top) return;
      isRestoring = true;
      afterTwoFrames(() => {
        isRestoring = false;
        const scroller = currentId() === id ? scrollerFrom(content, root) : undefined;
        if (!scroller || scroller.scrollTop > 0) return; // one has begun to read
        scroller.scrollTop = restoredScrollTop(state, scroller);
        bringBack(state, scroller);
      });
    },
    cursorFor: (id: string) => known().get(id)?.cursor,
  };

  /** In a wider or narrower pane the lines break elsewhere, and the same text stands at another height. */
  function keepPlace(): void {
    const id = currentId();
    if (id === null || isRestoring || loadedId() !== id) return;
    const state = known().get(id);
    const scroller = scrollerFrom(content, root);
    if (state?.top && scroller && content.dataset.surfaceMode === 'read')
      bringBack(state, scroller);
  }

  function bringBack({ block = -1, inset = 0 }: ViewState, scroller: Element): void {
    const element = content.children[block];
    if (element) bringTo(element, inset, scroller);
  }

  /** Never under the name of a note that is still on its way. */
  function capture(id: string | null): void {
    if (id === null || isRestoring || loadedId() !== id) return;
    const scroller = scrollerFrom(content, root);
    const nowhere = { scrollTop: 0, scrollHeight: 0, clientHeight: 0 };
    const path = renamed?.from === id ? renamed.to : id;
    const state = measureViewState(scroller ?? nowhere, cursor() ?? known().get(path)?.cursor);
    if (scroller && content.dataset.surfaceMode === 'read') {
      const blocks = [...content.children];
      const block = blocks.findIndex((one) => insetOf(one, scroller) < one.clientHeight);
      if (block !== -1) Object.assign(state, { block, inset: insetOf(blocks[block]!, scroller) });
    }
    touchViewState(known(), path, state);
    store();
  }

  function store(): void {
    const values = Object.fromEntries(known());
    writeStoredJson('NOTE_VIEW_STATE', {
      order: [...known().keys()],
      values,
    } satisfies StoredStates);
  }
}

/** In a long note the heights of blocks are guesses until they are in sight: it takes some frames. */
function bringTo(block: Element, inset: number, scroller: Element, frames = 3): void {
  scroller.scrollTop += inset - insetOf(block, scroller);
  const { scrollTop } = scroller;
  if (frames === 0) return;
  requestAnimationFrame(() => {
    if (scroller.scrollTop === scrollTop) bringTo(block, inset, scroller, frames - 1);
  });
}

/** How far an element reaches above what is in sight. */
function insetOf(element: Element, scroller: Element): number {
  return Math.round(scroller.getBoundingClientRect().top - element.getBoundingClientRect().top);
}

type Scrolled = Pick<Element, 'scrollTop' | 'scrollHeight' | 'clientHeight'>;

export function measureViewState(scrolled: Scrolled, cursor?: number): ViewState {
  const range = rangeOf(scrolled);
  const top = Math.max(0, Math.round(scrolled.scrollTop));
  const ratio = range > 0 ? Math.min(1, top / range) : 0;
  return cursor === undefined ? { top, ratio } : { top, ratio, cursor };
}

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
  states.delete(id);
  states.set(id, state);
  for (const oldest of states.keys()) {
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
    const state = typeof id === 'string' && Object.hasOwn(values, id) ? values[id] : undefined;
    if (isViewState(state)) touchViewState(states, id, state);
  }
  return states;
}

function isViewState(value: unknown): value is ViewState {
  if (!isRecord(value)) return false;
  const isSound = (number: unknown) => Number.isFinite(number) && (number as number) >= 0;
  const { top, ratio, cursor = 0, block = 0, inset = 0 } = value;
  return (
    [top, ratio, cursor, block].every(isSound) && (ratio as number) <= 1 && Number.isFinite(inset)
  );
}

function rangeOf({ scrollHeight, clientHeight }: Scrolled): number {
  return Math.max(0, scrollHeight - clientHeight);
}

function scrollerFrom(content: HTMLElement, root: HTMLElement): HTMLElement | undefined {
  for (let element: HTMLElement | null = content; element; element = element.parentElement) {
    if (/^(?:auto|scroll|overlay)$/.test(getComputedStyle(element).overflowY)) return element;
    if (element === root) break;
  }
  return undefined;
}

function afterTwoFrames(run: () => void): void {
  requestAnimationFrame(() => requestAnimationFrame(run));
}
