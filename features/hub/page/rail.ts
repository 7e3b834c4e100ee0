// The window's rail: the places that one goes to, the current one lit.

import './rail.css';
import { iconHtml } from '#base/common/icons.ts';
import { relocalizeMarkup } from '#base/page/relocalize.ts';
import { readStoredString, writeStoredString } from '#base/page/storage/index.ts';
import { createElement } from '#base/ui/markup.ts';

/**
 * `label` and `tip` are translation keys, not texts.
 */
interface RailEntry {
  icon: Parameters<typeof iconHtml>[0];
  label: string;
  tip: string;
  /** Names the keys in the tooltip. */
  shortcut?: string;
  opensDialog?: true;
}

/**
 * Each key is the button's `data-place` and the value that onChoose receives, and the order here
 * is the order on the rail. `satisfies` checks the entries while keeping the literal keys for
 * RailPlace.
 */
const ENTRIES = {
  today: { icon: 'dashboard', label: 'rail.today.label', tip: 'rail.today.tip' },
  notes: {
    ...{ icon: 'folder', label: 'rail.notes.label', tip: 'rail.notes.tip' },
    shortcut: 'folderTree',
  },
  map: { icon: 'cube', label: 'rail.map.label', tip: 'rail.map3d.tip' },
  settings: {
    ...{ icon: 'settings', label: 'rail.settings.label', tip: 'rail.settings.label' },
    shortcut: 'settings',
    opensDialog: true,
  },
} as const satisfies Record<string, RailEntry>;

export type RailPlace = keyof typeof ENTRIES;

const COMPACT_WIDTH = '52px';

/**
 * A click only reports the place. No tab is lit until the caller answers with `show`.
 */
export function createRail(onChoose: (place: RailPlace) => void) {
  const dom = createElement(`
    <aside class="vh-rail" data-i18n-aria-label="rail.nav.aria">
      ${Object.entries(ENTRIES).map(entryHtml).join('')}
    </aside>`);
  dom.addEventListener('click', ({ target }) => {
    const tab = (target as Element).closest<HTMLElement>('[data-place]');
    if (tab) onChoose(tab.dataset.place as RailPlace);
  });
  // The toggle is looked up once, so it has to be in the document by now. Without it the stored
  // width still applies.
  foldWith(document.querySelector<HTMLElement>('.vh-rail-toggle'), dom);
  return {
    dom,
    show(current: RailPlace): void {
      for (const tab of dom.querySelectorAll<HTMLElement>('[data-place]')) {
        tab.classList.toggle('vh-rail-tab-active', tab.dataset.place === current);
        if (tab.dataset.place === current) tab.ariaCurrent = 'page';
        else tab.removeAttribute('aria-current');
      }
    },
  };
}

/** The button in the title bar leaves the icons alone, or brings the names back. */
function foldWith(toggle: HTMLElement | null, rail: HTMLElement): void {
  const show = (isExpanded: boolean) => {
    rail.classList.toggle('vh-rail-expanded', isExpanded);
    // An empty value removes the inline property, so that a width from the stylesheet holds again.
    document.documentElement.style.setProperty('--rail-w', isExpanded ? '' : COMPACT_WIDTH);
    if (!toggle) return;
    const label = `titlebar.railToggle.${isExpanded ? 'collapse' : 'expand'}`;
    // These become `data-i18n-title` and `data-i18n-aria-label`. The keys change with the state,
    // so the texts have to be filled in again.
    Object.assign(toggle.dataset, { i18nTitle: label, i18nAriaLabel: label });
    relocalizeMarkup(toggle.parentElement!);
  };
  // Expanded where nothing was stored.
  show(readStoredString('HUB_RAIL_EXPANDED', '1') === '1');
  toggle?.addEventListener('click', () => {
    // The class on the rail is the state itself; there is no second flag to keep in step.
    const isExpanded = !rail.classList.contains('vh-rail-expanded');
    writeStoredString('HUB_RAIL_EXPANDED', isExpanded ? '1' : '0');
    show(isExpanded);
  });
}

/**
 * `more` holds the optional fields. One that is missing leaves out its whole attribute. The label
 * stays empty until its `data-i18n` key is translated.
 */
function entryHtml([place, { icon, label, tip, ...more }]: [string, RailEntry]): string {
  const keys = more.shortcut ? `data-shortcut-id="${more.shortcut}"` : '';
  const popup = more.opensDialog ? 'aria-haspopup="dialog"' : '';
  return `
    <button type="button" class="vh-rail-tab" data-place="${place}" data-i18n-title="${tip}" ${keys} ${popup}>
      ${iconHtml(icon)}<span class="vh-rail-label" data-i18n="${label}"></span>
    </button>`;
}
