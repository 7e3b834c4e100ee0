// The pages and scripts that are kept, as cards with live pictures.

import './gallery.css';
import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import type { Artifact } from './artifacts.ts';
import type { MenuPlace } from './card-menu.ts';
import { fillPageThumbnail, PAGE_THUMB_WIDTH, type ReadArtifact } from './thumbnail.ts';

const MINUTE_MS = 60_000;
const HOUR_MS = 60 * MINUTE_MS;
const DAY_MS = 24 * HOUR_MS;
const NEAR = '120px';

export interface PagesGalleryOptions {
  onOpen(artifact: Artifact): void;
  onMenu(artifact: Artifact, place: MenuPlace): void;
  read: ReadArtifact;
  /** Offered when there is nothing yet. */
  onCreate?(): void;
  /** Somebody else says that the list cannot be had. */
  isUnavailable?: boolean;
}

export function createPagesGallery(
  artifacts: readonly Artifact[],
  options: PagesGalleryOptions,
): HTMLElement {
  const dom = document.createElement('div');
  dom.className = 'np-gal';
  if (artifacts.length === 0) {
    if (!options.isUnavailable) dom.append(emptyState(options.onCreate));
    return dom;
  }
  const grid = document.createElement('div');
  grid.className = 'np-gal-grid';
  const plates = new Map<Element, Artifact>();
  for (const artifact of artifacts) {
    const card = artifactCard(artifact, options);
    plates.set(card.querySelector('.np-card-plate')!, artifact);
    grid.append(card);
  }
  dom.append(grid);

  const nearing = new IntersectionObserver(
    (entries) => {
      for (const { isIntersecting, target } of entries) {
        if (!isIntersecting) continue;
        nearing.unobserve(target);
        void fillPageThumbnail(plates.get(target)!, target as HTMLElement, options.read);
      }
    },
    { rootMargin: NEAR },
  );
  for (const plate of plates.keys()) nearing.observe(plate);
  const [anyPlate] = plates.keys();
  new ResizeObserver(([entry]) => {
    dom.style.setProperty('--np-thumb-k', String(entry!.contentRect.width / PAGE_THUMB_WIDTH));
  }).observe(anyPlate!);
  return dom;
}

function artifactCard(artifact: Artifact, { onOpen, onMenu }: PagesGalleryOptions): HTMLElement {
  const { kind, id, title, mtime } = artifact;
  const age = relativeTimeLabel(Date.now() - mtime);
  const changed = mtime > 0 ? ` datetime="${new Date(mtime).toISOString()}"` : '';
  const card = createElement(`
    <article class="np-card np-card-${kind}" data-kind="${kind}" data-id="${escapeHtml(id)}">
      <div class="np-card-plate"></div>
      <button type="button" class="np-card-open np-card-title" title="${escapeHtml(title)}">${escapeHtml(title)}</button>
      <div class="np-card-facts">
        <span class="np-card-badge" data-i18n="kivoPages.kind.${kind}"></span>
        ${age && `<time class="np-card-time"${changed}>${escapeHtml(age)}</time>`}
      </div>
      <button type="button" class="np-card-more btn-icon btn-sm" aria-haspopup="menu" data-i18n-aria-label="kivoPages.actions" data-i18n-title="kivoPages.actions">${iconHtml('more')}</button>
    </article>`);
  card.querySelector('.np-card-open')!.addEventListener('click', () => onOpen(artifact));
  const more = card.querySelector<HTMLElement>('.np-card-more')!;
  more.addEventListener('click', () => onMenu(artifact, more));
  card.addEventListener('contextmenu', (event) => {
    event.preventDefault();
    onMenu(artifact, { x: event.clientX, y: event.clientY });
  });
  return card;
}

function emptyState(onCreate: (() => void) | undefined): HTMLElement {
  const dom = createElement(`
    <div class="np-gal-empty ui-empty">
      <p data-i18n="kivoPages.noArtifacts"></p>
      <p class="ui-hint" data-i18n="kivoPages.empty.explain"></p>
      ${onCreate ? '<button type="button" class="btn-primary" data-i18n="kivoPages.empty.create"></button>' : ''}
    </div>`);
  dom.querySelector('button')?.addEventListener('click', () => onCreate?.());
  return dom;
}

/** Empty for what has not been yet. */
export function relativeTimeLabel(age: number): string {
  if (!(age > 0)) return '';
  if (age < MINUTE_MS) return translate('time.now');
  if (age < HOUR_MS) return translate('time.min', { n: Math.floor(age / MINUTE_MS) });
  if (age < DAY_MS) return translate('time.hours', { n: Math.floor(age / HOUR_MS) });
  if (age < 30 * DAY_MS) return translate('time.days', { n: Math.floor(age / DAY_MS) });
  return translate('time.older');
}
