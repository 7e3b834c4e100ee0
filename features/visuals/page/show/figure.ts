// A drawing on lines of its own: its title, the picture in its plate, and what can be done with it.

import './figure.css';
import { escapeHtml } from '#base/common/escape-html.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import type { VisualKind } from '../../common/spec/format.ts';
import type { VisualImage } from './images.ts';
import type { VisualActions } from './runtime.ts';

/** `page`: a small card that leads to the drawing's page; `large`: on that page. */
export type FigureDisplay = 'block' | 'page' | 'large';

export interface VisualFigureOptions {
  display: FigureDisplay;
  actions: VisualActions;
  /** Figures with the same key are folded together, until the page is loaded again. */
  collapseKey?: string;
}

export interface VisualFigureModel {
  /** With an image, `missing` tells that the source is gone; without one, the drawing itself. */
  state: 'loading' | 'ready' | 'stale' | 'missing' | 'error';
  reason?:
    | 'source-missing'
    | 'ref-missing'
    | 'invalid-spec'
    | 'unsupported-version'
    | 'render-failed'
    | 'read-failed';
  /** Of the drawing's note. */
  path?: string;
  title?: string;
  type?: VisualKind;
  image?: VisualImage;
  /** Some words are not in the source. */
  hasAdded?: boolean;
  canReanchor?: boolean;
  /** Its words are covered. */
  holes?: boolean;
  fitsInline?: boolean;
}

interface Figure {
  options: VisualFigureOptions;
  model: VisualFigureModel;
  /** So far away that its picture need not be kept. */
  isParked: boolean;
}

export const FIGURE_ACTIONS = {
  collapse: 'place',
  open: 'place',
  asInline: 'place',
  asPage: 'place',
  asBlock: 'place',
  edit: 'place',
  holes: 'study',
  recall: 'study',
  flashcards: 'study',
  snapshot: 'upkeep',
  regenerate: 'upkeep',
  reanchor: 'upkeep',
  delete: 'upkeep',
} as const;

export type FigureAction = keyof typeof FIGURE_ACTIONS;

/** The others are titled as they are named. */
const ACTION_HINTS: Partial<Record<FigureAction, string>> = {
  flashcards: 'visuals.figure.flashcardsHint',
  snapshot: 'visuals.figure.snapshotHint',
  regenerate: 'visuals.stale.regenerateHint',
  reanchor: 'visuals.stale.reanchorHint',
};

const REASONS: Partial<Record<NonNullable<VisualFigureModel['reason']>, string>> = {
  'ref-missing': 'visuals.state.refMissing',
  'invalid-spec': 'visuals.state.invalidSpec',
  'unsupported-version': 'visuals.state.unsupportedVersion',
  'render-failed': 'visuals.state.renderFailed',
  'read-failed': 'visuals.state.readFailed',
};

const figures = new WeakMap<HTMLElement, Figure>();
const collapsed = new Set<string>();

/** Without anything in it: a note may have hundreds. */
export function createVisualFigure(options: VisualFigureOptions): HTMLElement {
  const element = document.createElement('figure');
  element.className = 'zv-figure';
  element.classList.toggle('is-collapsed', collapsed.has(options.collapseKey ?? ''));
  element.dataset.display = options.display;
  element.dataset.state = 'loading';
  element.ariaBusy = 'true';
  figures.set(element, { options, model: { state: 'loading' }, isParked: false });
  element.addEventListener('click', onClick);
  return element;
}

export function setFigureState(element: HTMLElement, model: VisualFigureModel): void {
  const figure = figures.get(element);
  if (!figure) return;
  figure.model = model;
  element.dataset.state = model.state;
  element.ariaBusy = String(model.state === 'loading');
  setData(element, 'visualPath', model.path);
  setData(element, 'visualType', model.type);
  setData(element, 'reason', model.reason);
  if (element.childElementCount === 0) element.append(...createParts());
  const title = partOf(element, 'title');
  if (title.textContent !== (model.title ?? '')) title.textContent = model.title ?? '';
  title.hidden = title.textContent === '';
  showBadges(element, model);
  showPicture(element, figure);
  showState(partOf(element, 'state'), model);
  showBar(element, figure);
}

/** A parked figure keeps its place, not its picture. */
export function setFigureParked(element: HTMLElement, isParked: boolean): void {
  const figure = figures.get(element);
  if (!figure || figure.isParked === isParked) return;
  figure.isParked = isParked;
  showPicture(element, figure);
}

function createParts(): Element[] {
  const parts = createElement(`<div>
    <figcaption class="zv-figure__title"></figcaption>
    <div class="zv-figure__frame"></div>
    <div class="zv-figure__state" role="status" hidden></div>
    <div class="zv-figure__bar" role="group" data-i18n-aria-label="visuals.figure.actions" hidden></div>
  </div>`);
  return [...parts.children];
}

function partOf(figure: HTMLElement, name: string): HTMLElement {
  return figure.querySelector<HTMLElement>(`:scope > .zv-figure__${name}`)!;
}

function setData(element: HTMLElement, name: string, value: string | undefined): void {
  if (value === undefined) delete element.dataset[name];
  else element.dataset[name] = value;
}

interface Badge {
  variant: 'type' | 'stale' | 'missing' | 'kivo';
  key: string;
  hint?: string;
}

function badgesOf(display: FigureDisplay, model: VisualFigureModel): Badge[] {
  const badges: Badge[] = [];
  if (display === 'page' && model.type) {
    badges.push({ variant: 'type', key: `visuals.type.${model.type}` });
  }
  if (model.state === 'stale') {
    badges.push({ variant: 'stale', key: 'visuals.stale.badge', hint: 'visuals.stale.hint' });
  }
  if (model.reason === 'source-missing') {
    const key = 'visuals.badge.sourceMissing';
    badges.push({ variant: 'missing', key, hint: `${key}Hint` });
  }
  if (model.hasAdded && model.image && !model.holes) {
    badges.push({ variant: 'kivo', key: 'visuals.badge.kivo', hint: 'visuals.badge.kivoHint' });
  }
  return badges;
}

function showBadges(element: HTMLElement, model: VisualFigureModel): void {
  const badges = badgesOf(element.dataset.display as FigureDisplay, model);
  const signature = badges.map(({ variant, key }) => `${variant}:${key}`).join();
  if (signature === (element.dataset.badges ?? '')) return;
  element.dataset.badges = signature;
  for (const badge of element.querySelectorAll(':scope > .zv-badge')) badge.remove();
  const made = badges.map(({ variant, key, hint }) => {
    const role = variant === 'stale' || variant === 'missing' ? ' role="status"' : '';
    const title = hint ? ` data-i18n-title="${hint}"` : '';
    return createElement(
      `<span class="zv-badge${variant === 'type' ? '' : ` zv-badge--${variant}`}" data-i18n="${key}"${title}${role}></span>`,
    );
  });
  partOf(element, 'title').after(...made);
}

function showPicture(element: HTMLElement, { model, isParked, options }: Figure): void {
  const frame = partOf(element, 'frame');
  const { image } = model;
  let picture = frame.querySelector('img');
  if (!image) {
    picture?.remove();
    return;
  }
  if (!picture) {
    picture = new Image();
    picture.className = 'zv-figure__img';
    picture.decoding = 'async';
    picture.addEventListener('error', () => {
      const shown = figures.get(element)?.model;
      if (!shown?.image || picture?.src !== shown.image.url) return; // another one took its place
      const { image: _, ...rest } = shown;
      setFigureState(element, { ...rest, state: 'error', reason: 'render-failed' });
    });
    frame.append(picture);
  }
  const src = isParked ? emptyPicture(image) : image.url;
  if (picture.src !== src) picture.src = src;
  if (picture.alt !== image.alt) picture.alt = image.alt;
  [picture.width, picture.height] = [Math.round(image.width), Math.round(image.height)];
  frame.title = options.display === 'page' ? translate('visuals.figure.open') : '';
}

function emptyPicture({ width, height }: VisualImage): string {
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}"/>`;
  return `data:image/svg+xml;charset=utf-8,${encodeURIComponent(svg)}`;
}

function showState(line: HTMLElement, { state, reason }: VisualFigureModel): void {
  const key = state === 'loading' ? 'visuals.state.loading' : reason && REASONS[reason];
  line.hidden = key === undefined;
  if (line.dataset.i18n === key) return;
  setData(line, 'i18n', key);
  line.textContent = key === undefined ? '' : translate(key);
}

/** In their order. */
export function figureActions(
  model: VisualFigureModel,
  display: FigureDisplay,
  actions: VisualActions,
): FigureAction[] {
  if (!model.path) return [];
  const isShown = model.image !== undefined && model.state !== 'error';
  const isCard = display === 'page';
  const isBlock = display === 'block';
  const isLarge = display === 'large';
  const isOrphan = model.reason === 'source-missing';
  const isStale = model.state === 'stale';
  const canPlace = isShown && actions.setDisplay !== undefined;
  const canRegenerate = isShown && actions.regenerate !== undefined;
  const conditions: Readonly<Record<FigureAction, boolean | undefined>> = {
    collapse: isShown && !isCard,
    open: !isLarge && (isShown || model.reason === 'invalid-spec'),
    asInline: canPlace && isBlock && model.fitsInline,
    asPage: canPlace && isBlock,
    asBlock: canPlace && isCard,
    edit: isShown && !isCard && actions.edit !== undefined,
    holes: isShown && isLarge && actions.toggleHoles !== undefined,
    recall: isShown && isLarge && actions.recall !== undefined,
    flashcards: isShown && isLarge && actions.flashcards !== undefined,
    snapshot: isShown && !isCard && actions.snapshot !== undefined,
    regenerate: canRegenerate && !isOrphan && (!isCard || isStale),
    reanchor: isStale && model.canReanchor && actions.reanchor !== undefined,
    delete: isOrphan && actions.delete !== undefined,
  };
  return (Object.keys(FIGURE_ACTIONS) as FigureAction[]).filter((action) => conditions[action]);
}

function showBar(element: HTMLElement, { model, options }: Figure): void {
  const bar = partOf(element, 'bar');
  const actions = figureActions(model, options.display, options.actions);
  if (bar.dataset.actions !== actions.join()) {
    bar.dataset.actions = actions.join();
    const groups = Object.groupBy(actions, (action) => FIGURE_ACTIONS[action]);
    bar.replaceChildren(
      ...Object.entries(groups).map(([group, members]) =>
        createElement(
          `<span class="zv-figure__group" data-group="${group}">${members.map(buttonMarkup).join('')}</span>`,
        ),
      ),
    );
  }
  bar.hidden = actions.length === 0;
  const isCollapsed = element.classList.contains('is-collapsed');
  const fold = bar.querySelector<HTMLElement>('[data-action="collapse"]');
  if (fold) {
    fold.ariaExpanded = String(!isCollapsed);
    nameButton(fold, isCollapsed ? 'expand' : 'collapse');
  }
  const holes = bar.querySelector<HTMLElement>('[data-action="holes"]');
  if (holes) {
    holes.ariaPressed = String(model.holes === true);
    nameButton(holes, model.holes ? 'holesOff' : 'holes');
  }
}

function buttonMarkup(action: FigureAction): string {
  const name = `visuals.figure.${action}`;
  const title = ACTION_HINTS[action] ?? name;
  return `<button type="button" class="zv-btn" data-action="${escapeHtml(action)}" data-i18n="${name}" data-i18n-title="${title}"></button>`;
}

function nameButton(button: HTMLElement, name: string): void {
  const key = `visuals.figure.${name}`;
  if (button.dataset.i18n === key) return;
  button.dataset.i18n = button.dataset.i18nTitle = key;
  button.textContent = button.title = translate(key);
}

function onClick(event: MouseEvent): void {
  const element = event.currentTarget as HTMLElement;
  const figure = figures.get(element);
  const target = event.target as Element;
  const button = target.closest<HTMLElement>('.zv-btn[data-action]');
  if (!figure) return;
  if (button) {
    event.preventDefault();
    run(element, figure, button.dataset.action as FigureAction);
  } else if (figure.options.display === 'page' && target.closest('.zv-figure__frame')) {
    run(element, figure, 'open');
  }
}

function run(element: HTMLElement, figure: Figure, action: FigureAction): void {
  const { actions, collapseKey = '' } = figure.options;
  if (action === 'collapse') {
    const isCollapsed = element.classList.toggle('is-collapsed');
    if (isCollapsed && collapseKey) collapsed.add(collapseKey);
    else collapsed.delete(collapseKey);
    showBar(element, figure);
    return;
  }
  const path = element.dataset.visualPath;
  if (!path) return;
  if (action === 'asPage') actions.setDisplay?.(path, 'page', element);
  else if (action === 'asBlock') actions.setDisplay?.(path, 'block', element);
  else if (action === 'asInline') actions.setDisplay?.(path, 'inline', element);
  else if (action === 'holes') actions.toggleHoles?.(path, element);
  else actions[action]?.(path);
}
