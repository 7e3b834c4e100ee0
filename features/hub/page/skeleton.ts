// The markup of the home page: its greeting and its views. Painters fill what has a `data-slot`; what a
// control does stands in `data-action` and `data-view`.

import { iconHtml } from '#base/common/icons.ts';
import { formatShortcut } from '#base/common/shortcuts.ts';
import { HUB_BLOCKS, RETIRED_BLOCKS } from './blocks/catalogue.ts';
import { blockBodyHtml } from './blocks/markup.ts';
import { KANBAN_COLUMNS } from './kanban-store.ts';

export function hubSkeletonHtml(): string {
  return `
    <main class="vh-main">
      <div class="vh-orbs" aria-hidden="true">${[...'abcde'].map((name) => `<i class="vh-orb vh-orb-${name}"></i>`).join('')}</div>
      <div class="vh-header-row vh-header-row-greet vh-greet-block">
        <div class="vh-title">
          <span class="vh-greet"><span data-slot="greet" data-i18n="hub.greet.default"></span>.</span>
          <h1><span class="vh-headline-prefix" data-i18n="hub.headline.prefix"></span>.</h1>
          <p class="tagline" data-slot="tagline"></p>
        </div>
      </div>
      <div class="vh-loading-bar" data-slot="loading-bar"></div>
      <p class="vh-error" data-slot="error" role="alert" hidden></p>
      ${dashboardHtml()}
      ${viewHtml('stats', 'vh-stats', '<div data-slot="statistics"></div>')}
      ${viewHtml('kanban', 'vh-kanban', KANBAN_COLUMNS.map(columnHtml).join(''))}
      ${viewHtml('settings', 'vh-settings', settingsHtml())}
    </main>`;
}

function viewHtml(view: string, className: string, content: string): string {
  return `<section class="vh-view" data-view="${view}"><div class="${className}">${content}</div></section>`;
}

/** The boards come into the first slot; the blocks below serve where they cannot. */
function dashboardHtml(): string {
  const blocks = [...HUB_BLOCKS, ...RETIRED_BLOCKS].map(({ id, type, textKey }) => {
    const size = 'dash.block.size';
    const remove = 'dash.block.delete';
    return `
      <section class="vh-block vh-card" data-section="${id}" data-widget-type="${type}">
        <span class="vh-block-handle" aria-hidden="true" data-i18n-title="dash.block.dragTip">⋮⋮</span>
        <header class="vh-card-head">
          <h3 data-i18n="${textKey}.title"></h3>
          <button type="button" class="vh-block-size btn-ghost btn-sm" data-action="block-cycle-size" data-i18n-aria-label="${size}Aria" data-i18n-title="${size}Tip"></button>
          <button type="button" class="vh-block-kebab btn-icon btn-sm" data-action="block-delete" data-i18n-aria-label="${remove}Aria" data-i18n-title="${remove}Tip">${iconHtml('close')}</button>
        </header>
        <div class="vh-card-body">${blockBodyHtml(id)}</div>
      </section>`;
  });
  return `
    <section class="vh-view vh-view-active" data-view="dashboard">
      <div class="dash-host" data-slot="dash-grid"></div>
      <div class="vh-add-block">
        <button type="button" class="btn-ghost" data-action="reset-layout" data-i18n="dash.addBlock.reset" data-i18n-title="dash.addBlock.resetTip"></button>
        <button type="button" class="btn-secondary" data-action="open-add-block" data-i18n="dash.addBlock.add" data-i18n-title="dash.addBlock.addTip"></button>
        <div class="vh-add-block-popup ctl-menu ctl-pop" data-slot="add-block-popup"></div>
      </div>
      <div class="vh-blocks" data-slot="dash-blocks">${blocks.join('')}</div>
    </section>`;
}

function columnHtml(column: string): string {
  return `
    <section class="vh-kanban-col" data-col="${column}">
      <header><h3 data-i18n="kanban.${column}"></h3><span class="tx-tag" data-slot="kanban-${column}-count" hidden>0</span></header>
      <div class="vh-kanban-list" data-slot="kanban-${column}"></div>
      <button type="button" class="vh-kanban-add btn-ghost" data-kanban-add="${column}" data-i18n="kanban.add"></button>
    </section>`;
}

function settingsHtml(): string {
  const theme = (value: string, name: string) => `
    <button type="button" class="vh-theme-pick" data-theme-pick="${value}">
      <span class="vh-theme-swatch" data-theme="${value || 'dark'}" aria-hidden="true"></span>
      <b data-i18n="settingsView.theme.${name}"></b><small data-i18n="settingsView.theme.${name}Desc"></small>
    </button>`;
  const card = (name: string, className: string, meta: string, body: string) => `
    <section class="vh-card vh-card-wide ${className}">
      <header class="vh-card-head"><h3 data-i18n="settingsView.${name}.title"></h3><span class="vh-card-meta" ${meta}</span></header>
      <div class="vh-card-body">${body}</div>
    </section>`;
  return [
    card(
      ...(['appearance', '', 'data-i18n="settingsView.appearance.meta">'] as const),
      `<div class="vh-theme-grid">${theme('', 'dark')}${theme('light', 'light')}</div>`,
    ),
    card(
      ...(['all', 'vh-settings-cta', `>${formatShortcut('mod+,')}`] as const),
      '<div data-slot="settings-summary"><p data-i18n="settingsView.all.body"></p></div><button type="button" class="btn-primary" data-action="open-settings" data-i18n="settingsView.all.open"></button>',
    ),
    card(
      ...(['vaults', 'vh-settings-vaults', 'data-slot="settings-vault-count">'] as const),
      `<p data-i18n="settingsView.vaults.body"></p>
       <div data-slot="secondary-list"></div>
       <label><span class="ui-label" data-i18n="hub.targetSelect.tip"></span><select class="ctl-field" data-slot="target-select" data-i18n-title="hub.targetSelect.tip"></select></label>
       <button type="button" class="btn-primary" data-action="add-vault" data-i18n="settingsView.vaults.add"></button>`,
    ),
  ].join('');
}
