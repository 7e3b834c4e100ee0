// The window's rail: the places that one goes to, the current one lit.

import './rail.css';
import { iconHtml, type UiIcon } from '../../../common/icons.ts';
import { createElement } from '../../core/markup.ts';

/**
 * `label` and `tip` are translation keys, not text to show.
 */
interface RailEntry {
  icon: UiIcon;
  label: string;
  tip: string;
  /** Names the keys in the tooltip. */
  shortcut?: string;
}

/**
 * The order here is the order in the rail. `satisfies` checks the shape of each entry while the
 * exact keys survive, and `RailPlace` is made from them.
 */
const ENTRIES = {
  today: { icon: 'clock', label: 'rail.today.label', tip: 'rail.today.tip' },
  notes: {
    ...{ icon: 'folder', label: 'rail.notes.label', tip: 'rail.notes.tip' },
    shortcut: 'folderTree',
  },
  map: { icon: 'cube', label: 'rail.map.label', tip: 'rail.map3d.tip' },
  settings: {
    ...{ icon: 'settings', label: 'rail.settings.label', tip: 'rail.settings.label' },
    shortcut: 'settings',
  },
} as const satisfies Record<string, RailEntry>;

/**
 * A new entry widens this type, so `createVaultHub` needs an action for it too.
 */
export type RailPlace = keyof typeof ENTRIES;

export function createRail(onChoose: (place: RailPlace) => void) {
  const dom = createElement(`
    <aside class="vh-rail" data-i18n-aria-label="rail.nav.aria">
      ${Object.entries(ENTRIES).map(entryHtml).join('')}
    </aside>`);
  dom.addEventListener('click', ({ target }) => {
    // A click mostly lands on the icon or the label inside a button, so the button is looked for
    // upwards. Between buttons there is none, and nothing happens.
    const tab = (target as Element).closest<HTMLElement>('[data-place]');
    if (tab) onChoose(tab.dataset.place as RailPlace);
  });
  return {
    dom,
    show(current: RailPlace): void {
      for (const tab of dom.querySelectorAll<HTMLElement>('[data-place]')) {
        tab.classList.toggle('vh-rail-tab-active', tab.dataset.place === current);
        // Tells assistive technology what the class shows to the eye. It is taken off the others,
        // so one place at most is current.
        if (tab.dataset.place === current) tab.ariaCurrent = 'page';
        else tab.removeAttribute('aria-current');
      }
    },
  };
}

function entryHtml([place, { icon, label, tip, ...more }]: [string, RailEntry]): string {
  // The entry for notes gets `data-shortcut-id="folderTree"`; one without a shortcut gets no
  // attribute.
  const keys = more.shortcut ? `data-shortcut-id="${more.shortcut}"` : '';
  return `
    <button type="button" class="vh-rail-tab" data-place="${place}" data-i18n-title="${tip}" ${keys}>
      ${iconHtml(icon)}<span class="vh-rail-label" data-i18n="${label}"></span>
    </button>`;
}
