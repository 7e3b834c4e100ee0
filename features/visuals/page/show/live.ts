// All drawings that the page shows, wherever they are. They are painted again when colours, their notes or
// their sources change.

import { onVaultChange } from '#vault/page/vault-changes.ts';
import { onPaletteChange } from './palette.ts';
import { embedTargetPath, forgetRead, type VisualRequest } from './resolve.ts';

export interface LiveDrawing {
  request: VisualRequest;
  /** The newest rendering: an older one changes nothing any more. */
  turn: number;
  /** Far from what one sees: it waits with everything. */
  isFar: boolean;
  /** What it missed meanwhile. */
  waitsFor?: 'refresh' | 'repaint' | undefined;
  sourcePath?: string | undefined;
  /** Reads and draws it again, without a word of it. */
  refresh(): void;
  /** With other colours; missing until it was drawn. */
  repaint?: (() => void) | undefined;
  /** Puts back what it replaced: there is no such drawing any more. */
  giveUp?: () => void;
}

const drawings = new WeakMap<HTMLElement, LiveDrawing>();
/** Nobody has to say that a drawing has left the page. */
const elements = new Set<WeakRef<HTMLElement>>();

export function liveDrawing(element: HTMLElement): LiveDrawing | undefined {
  return drawings.get(element);
}

/** Answers whether this rendering is still the newest one. */
export function beginRendering(
  element: HTMLElement,
  request: VisualRequest,
  refresh: () => void,
  signal?: AbortSignal,
): () => boolean {
  followChanges();
  let live = drawings.get(element);
  if (!live) {
    live = { request, turn: 0, isFar: false, refresh };
    drawings.set(element, live);
    elements.add(new WeakRef(element));
  }
  live.request = request;
  const turn = ++live.turn;
  return () => drawings.get(element)?.turn === turn && !signal?.aborted;
}

export function releaseDrawing(element: HTMLElement): void {
  const live = drawings.get(element);
  if (live) live.turn++;
  drawings.delete(element);
}

/** After the note of a drawing was written, or deleted. */
export function refreshVisual(path: string): void {
  forgetRead(path);
  for (const live of shown()) {
    if (embedTargetPath(live.request.target) === path) wake(live, 'refresh');
  }
}

/** Draws it now, or when it comes near. */
export function wake(live: LiveDrawing, what: 'refresh' | 'repaint'): void {
  if (live.isFar) live.waitsFor = live.waitsFor === 'refresh' ? 'refresh' : what;
  else if (what === 'refresh') live.refresh();
  else live.repaint?.();
}

function* shown(): Generator<LiveDrawing, void, undefined> {
  for (const reference of elements) {
    const element = reference.deref();
    const live = element && drawings.get(element);
    if (!live) elements.delete(reference);
    else if (element.isConnected) yield live;
  }
}

let isFollowing = false;

function followChanges(): void {
  if (isFollowing) return;
  isFollowing = true;
  onPaletteChange(() => {
    for (const live of shown()) wake(live, 'repaint');
  });
  onVaultChange(({ added, changed, removed }) => {
    const paths = new Set([...added, ...changed, ...removed]);
    for (const live of shown()) if (paths.has(live.sourcePath ?? '')) wake(live, 'refresh');
  });
  // Of drawings themselves the vault tells nothing.
  window.addEventListener('focus', () => {
    for (const live of shown()) wake(live, 'refresh');
  });
}
