// A drawing inside a sentence, as small as a word.

import './figure.css';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import type { VisualKind } from '../../common/spec/format.ts';
import type { DrawingOptions } from './figures.ts';
import type { VisualImage } from './images.ts';
import { beginRendering, liveDrawing } from './live.ts';
import { painting, withPainting } from './painting.ts';
import { resolveVisual, type VisualRequest } from './resolve.ts';
import { visualsRuntime } from './runtime.ts';

/**
 * Path and type may be left out: setMiniState then keeps what the element already carries. Ready,
 * stale and missing come with an image; oversize has a path but none.
 */
interface MiniModel {
  /** `oversize`: too large for a line. */
  state: 'loading' | 'ready' | 'stale' | 'missing' | 'oversize';
  path?: string;
  type?: VisualKind;
  image?: VisualImage;
}

/**
 * Also decides which states can be opened: loading and oversize have no entry, so setMiniState
 * makes no link of them.
 */
const TITLES = {
  ready: 'visuals.figure.open',
  stale: 'visuals.stale.hint',
  missing: 'visuals.badge.sourceMissingHint',
};

/** In the editor a click is about the text: there `isLink` is false. */
export function createVisualMini({ isLink = true } = {}): HTMLElement {
  const element = document.createElement('span');
  element.className = 'zv-mini';
  if (!isLink) element.dataset.activate = 'off';
  setMiniState(element, { state: 'loading' });
  element.addEventListener('click', (event) => {
    const isPromotion = (event.target as Element).closest('.zv-mini__promote') !== null;
    // A click that opens nothing goes on to whatever holds the mini; the button counts even where
    // the mini is no link.
    if (!isPromotion && !isOpening(element)) return;
    event.preventDefault();
    event.stopPropagation();
    if (isPromotion) act(element, 'promote');
    else act(element, 'open');
  });
  element.addEventListener('keydown', (event) => {
    const isPressed = event.key === 'Enter' || event.key === ' ';
    // Keys pressed on the promote button bubble up to here: they are left to the button, whose own
    // click does the work.
    if (!isPressed || event.target !== element || !isOpening(element)) return;
    event.preventDefault();
    act(element, 'open');
  });
  return element;
}

/**
 * setMiniState writes the role anew for each state, so listeners that were added once follow it.
 */
function isOpening(element: HTMLElement): boolean {
  return element.role === 'link';
}

function act(element: HTMLElement, what: 'open' | 'promote'): void {
  const path = element.dataset.visualPath;
  const actions = visualsRuntime()?.actions;
  if (!path) return;
  if (what === 'open') actions?.open?.(path);
  else actions?.setDisplay?.(path, 'block', element);
}

function setMiniState(element: HTMLElement, { state, path, type, image }: MiniModel): void {
  element.dataset.state = state;
  element.ariaBusy = String(state === 'loading');
  if (path) element.dataset.visualPath = path;
  if (type) element.dataset.visualType = type;
  const key = image && state in TITLES ? TITLES[state as keyof typeof TITLES] : undefined;
  const isLink = key !== undefined && element.dataset.activate !== 'off';
  element.role = isLink ? 'link' : null;
  if (isLink) element.tabIndex = 0;
  else element.removeAttribute('tabindex');
  // A ready mini that is no link gets no hint, since a click would not open it; stale and missing
  // keep theirs, which tell of the state.
  const hint = isLink || state !== 'ready' ? key : undefined;
  if (hint) element.dataset.i18nTitle = hint;
  else delete element.dataset.i18nTitle;
  element.title = hint ? translate(hint) : '';

  if (state === 'oversize') {
    element.replaceChildren(
      createElement(
        '<button type="button" class="zv-mini__promote" data-i18n="visuals.inline.promote" data-i18n-title="visuals.inline.promoteHint"></button>',
      ),
    );
  } else if (image) {
    // Reusing the picture lets a repaint swap its source in place; after loading or oversize there
    // is none, and a new one replaces the content.
    let picture = element.querySelector('img');
    if (!picture) {
      picture = new Image();
      picture.className = 'zv-mini__img';
      element.replaceChildren(picture);
    }
    if (picture.src !== image.url) picture.src = image.url;
    picture.alt = image.alt;
    // These properties hold whole numbers and would cut 41.6 to 41; rounding gives 42.
    [picture.width, picture.height] = [Math.round(image.width), Math.round(image.height)];
  } else element.replaceChildren();
}

/** False when there is nothing to show: the link that it replaced comes back then. */
export async function renderVisualMini(
  element: HTMLElement,
  request: VisualRequest,
  { signal, silent = false }: DrawingOptions = {},
): Promise<boolean> {
  const runtime = visualsRuntime();
  if (!runtime) return false;
  const refresh = () => void refreshVisualMini(element, { signal });
  const isCurrent = beginRendering(element, request, refresh, signal);
  if (!silent) setMiniState(element, { state: 'loading' });
  const found = await withPainting(resolveVisual(request, runtime.io)).catch((error) => {
    console.warn('[visuals] lecture du mini-visuel impossible', error);
    return undefined;
  });
  // An outdated or aborted rendering answers true, so that its caller does not put the link back
  // over a newer one.
  if (!isCurrent()) return true;
  if (found?.state !== 'ok') return false;
  const { path, spec, freshness, sourcePath } = found;
  const { type } = spec;
  const { miniProblem, renderVisualImage } = painting();
  const live = liveDrawing(element)!;
  live.sourcePath = sourcePath;
  // The old closure holds the previous spec: if it stayed, a change of colours would paint that
  // over an oversize button.
  live.repaint = undefined;
  if (miniProblem(spec) !== undefined) {
    // Without this action the button would do nothing, so the link comes back instead.
    if (!runtime.actions.setDisplay) return false;
    setMiniState(element, { state: 'oversize', path, type });
    return true;
  }
  const state = ({ fresh: 'ready', stale: 'stale', 'source-missing': 'missing' } as const)[
    freshness
  ];
  // renderVisualImage asks for the palette at each call, so running this again later gives the new
  // colours.
  const paint = () => {
    const image = renderVisualImage(spec, { display: 'inline' });
    setMiniState(element, { state, path, type, image });
  };
  try {
    paint();
  } catch (error) {
    console.warn('[visuals] rendu du mini-visuel en échec', error);
    return false;
  }
  live.repaint = paint;
  return true;
}

export async function refreshVisualMini(
  element: HTMLElement,
  { signal }: DrawingOptions = {},
): Promise<void> {
  // A released mini has no entry any more and is left alone. Otherwise its newest request is drawn
  // again, with the old picture staying meanwhile.
  const live = liveDrawing(element);
  if (!live) return;
  const isShown = await renderVisualMini(element, live.request, { signal, silent: true });
  if (!isShown) live.giveUp?.();
}
