// What the dashboard is made of.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml, type UiIcon } from '#base/common/icons.ts';
import { formatShortcut } from '#base/common/shortcuts.ts';
import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import type { Board } from '../../common/dashboard/layout.ts';
import { findWidget, widgetDisplayLabel } from '../cards/index.ts';
import { WIDGET_ACCENTS } from '../cards/kit/definition.ts';
import type { HubOptions } from '../options.ts';

/**
 * `run` does not carry out the action. It picks the host's callback, or undefined where the host
 * has none, so its result also tells whether the action can be offered.
 */
interface QuickAction {
  icon: UiIcon;
  run(host: HubOptions): (() => void) | undefined;
  shortcut?: string;
}

/**
 * Each key does three jobs: it names the entry here, follows `qa:` in the button's `data-act`, and
 * ends the translation key `dashgrid.quick.<key>`. Renaming one means changing all three uses. The
 * buttons stand in the order of the entries.
 */
export const QUICK_ACTIONS: Readonly<Record<string, QuickAction>> = {
  kivo: { icon: 'spark', run: ({ toggleKivo }) => toggleKivo },
  newNote: { icon: 'edit', run: ({ openNewNote }) => openNewNote, shortcut: 'newNote' },
  ingest: { icon: 'inbox', run: ({ addDocument }) => addDocument },
  ritual: { icon: 'sunrise', run: ({ openDailyResurface }) => openDailyResurface },
  explore: { icon: 'cube', run: ({ open3D }) => open3D },
};

/**
 * Builds the frame only: tabs, canvas, picker and the arrange button are left empty here. Fixed
 * texts are not translated on the spot but named by `data-i18n` attributes, so the frame holds
 * keys rather than words in one language.
 */
export function createDashboardRoot(host: HubOptions): HTMLElement {
  // `run(host)` is called just to see whether a callback comes back; nothing is started. An action
  // without one gives an empty string and so leaves no button.
  const quick = Object.entries(QUICK_ACTIONS).map(([id, { icon, run, shortcut }]) =>
    run(host)
      ? `
        <button type="button" class="btn-ghost dash-qa" data-act="qa:${id}" data-i18n-title="dashgrid.quick.${id}" data-i18n-aria-label="dashgrid.quick.${id}" ${shortcut ? `data-shortcut-id="${shortcut}"` : ''}>
          ${iconHtml(icon)}<span class="dash-qa-l" data-i18n="dashgrid.quick.${id}"></span>
        </button>`
      : '',
  );
  const search = host.openCommandBar
    ? `
      <button type="button" class="ctl-field dash-search" data-slot="search" data-act="open-cmdk" data-i18n-aria-label="dashgrid.search.aria">
        ${iconHtml('search')}<span data-i18n="dashgrid.search.placeholder"></span><kbd>${escapeHtml(formatShortcut('mod+K'))}</kbd>
      </button>`
    : '';
  // `text` is a translation key, not the words to show.
  const tool = (act: string, icon: UiIcon, text: string) =>
    `<button type="button" class="btn-ghost dash-tool" data-act="${act}">${iconHtml(icon)}<span data-i18n="${text}"></span></button>`;
  return createElement(`
    <div class="dash-root">
      <div class="dash-bg" data-slot="bg" aria-hidden="true"></div>
      <header class="dash-bar">
        <nav class="dash-tabs" data-slot="tabs" role="tablist" data-i18n-aria-label="dashgrid.tabs.aria"></nav>
        ${search}
        <div class="dash-quick" role="group" data-i18n-aria-label="dashgrid.quick.aria">${quick.join('')}</div>
        <div class="dash-seg" data-slot="tools" role="group" data-i18n-aria-label="dashgrid.arrange.start">
          ${tool('add-widget', 'plus', 'dashgrid.addWidget')}
          ${tool('settings', 'settings', 'dashgrid.settings')}
          <button type="button" class="btn-secondary dash-arrange" data-act="toggle-arrange"></button>
        </div>
      </header>
      <div class="dash-first" data-slot="first-value" hidden></div>
      <div class="dash-docs" data-slot="docs" hidden></div>
      <div class="dash-canvas" data-slot="canvas"><div class="dash-ghost" hidden></div></div>
      <div class="dash-picker tx-sheet" data-slot="picker" role="dialog" data-i18n-aria-label="dashgrid.picker.title" tabindex="-1" hidden></div>
    </div>`);
}

/**
 * An empty name counts as no name, hence `||` rather than `??`. Numbers start at one: the unnamed
 * board at index 0 is given `n: 1`.
 */
export function boardLabel({ name }: Board, index: number): string {
  return name || translate('dashgrid.tab.default', { n: index + 1 });
}

/**
 * Unlike the frame, the words are translated right here, so the markup must be built again after a
 * change of language, name, order or active board.
 */
export function tabsHtml(boards: readonly Board[], activeId: string): string {
  const pills = boards.map((board, index) => {
    // A board's name is free text that lands inside quoted attributes: a quotation mark in it
    // would end `title` early if it were not escaped.
    const label = escapeHtml(boardLabel(board, index));
    const isActive = board.id === activeId;
    // The pill shows just its position, such as 2 for the board at index 1; the name is found in
    // `title` and `aria-label`.
    return `<button type="button" class="dash-pill ${isActive ? 'is-active' : ''}" role="tab" aria-selected="${isActive}" data-tab="${escapeHtml(board.id)}" title="${label}" aria-label="${label}">${index + 1}</button>`;
  });
  const label = escapeHtml(translate('dashgrid.tab.new'));
  return `${pills.join('')}<button type="button" class="dash-pill dash-pill-add" data-act="new-tab" title="${label}" aria-label="${label}">+</button>`;
}

/**
 * The id must be one that `findWidget` knows, since the result is used unchecked. The body stays
 * empty: here the card gets its frame, its buttons and its name.
 */
export function createCardElement(id: string): HTMLElement {
  const widget = findWidget(id)!;
  const button = (act: string, className: string, icon: UiIcon, text: string) =>
    `<button type="button" class="btn-icon btn-sm ${className}" data-act="${act}" data-i18n-title="${text}" data-i18n-aria-label="${text}">${iconHtml(icon)}</button>`;
  // Help and settings depend on the widget, removal is there for every card. What does not apply
  // leaves a falsy entry, which `filter(Boolean)` drops below; a plain `false` would otherwise be
  // joined in as a word.
  const buttons = [
    widget.hasHelp && button('help', 'dash-card-help', 'question', 'dashgrid.card.help'),
    widget.config && button('configure', 'dash-card-cog', 'settings', 'dashgrid.card.configure'),
    button('remove', 'dash-card-x', 'close', 'dashgrid.card.remove'),
  ];
  const card = createElement(`
    <article class="dash-card ${widget.fullBleed ? 'dash-bleed' : ''}" tabindex="0" style="--dash-w-accent: ${WIDGET_ACCENTS[widget.accent]}">
      <header class="dash-card-head"><span class="dash-card-title"></span>${buttons.filter(Boolean).join('')}</header>
      <div class="dash-card-body" data-slot="body"></div>
      <span class="dash-resize" data-act="resize" aria-hidden="true"></span>
    </article>`);
  // Must come before `nameCard`, which reads the id back from the element.
  card.dataset.widget = id;
  nameCard(card);
  return card;
}

/** In the language of now. */
export function nameCard(card: HTMLElement): void {
  // The id is taken from the card itself, so a card can be named again later without being
  // rebuilt, and its body is not touched.
  const label = widgetDisplayLabel(card.dataset.widget!);
  card.querySelector('.dash-card-title')!.textContent = label;
  card.ariaLabel = label;
  card.dataset.keys = translate('dashgrid.arrange.keys');
}
