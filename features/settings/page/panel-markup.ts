// The frame of the settings: the names of the tabs, and a section for each.

import { iconHtml } from '#base/common/icons.ts';
import { SETTINGS_GROUPS, SETTINGS_TABS } from './registry.ts';

export const PANEL_MARKUP = `
  <div id="settings-panel" class="tx-modal-root">
    <div class="tx-backdrop set-backdrop"></div>
    <div class="tx-modal set-modal" role="dialog" aria-modal="true" data-i18n-aria-label="settings.title">
      <nav class="set-nav">
        <h2 data-i18n="settings.title"></h2>
        ${SETTINGS_GROUPS.map(
          ({ key, tabs }) => `
            <div class="set-nav-group" data-i18n="${key}"></div>
            ${tabs
              .map(
                ({ id, labelKey }) => `
                  <button type="button" class="ui-row set-nav-item" data-tab="${id}">
                    <span class="set-nav-label" data-i18n="${labelKey}"></span>
                    <span class="set-nav-badge" hidden></span>
                  </button>`,
              )
              .join('')}`,
        ).join('')}
      </nav>
      <div class="set-main">
        <header class="set-top">
          <label class="ctl-field">${iconHtml('search')}<input class="set-search" type="search" spellcheck="false"
            data-i18n-placeholder="settings.chrome.search" data-i18n-aria-label="settings.chrome.search"></label>
        </header>
        <div class="set-load" role="status" hidden>
          <p class="set-load-msg"></p>
          <div class="set-load-ways" hidden>
            <p class="ui-hint" data-i18n="settings.unreadable"></p>
            <button type="button" class="btn-secondary set-load-retry" data-i18n="settings.about.retry"></button>
            <button type="button" class="btn-secondary set-load-anew" data-i18n="settings.beginAnew"></button>
          </div>
        </div>
        <div class="set-scroll">
          ${SETTINGS_TABS.map(
            ({ id, labelKey }) => `
              <section class="set-tab-area" id="set-sect-${id}" data-pane="${id}">
                <h3 class="set-tab-area-title" tabindex="-1" data-i18n="${labelKey}"></h3>
                <div class="set-tab-area-body"></div>
              </section>`,
          ).join('')}
        </div>
        <footer class="set-foot"><span class="set-status" role="status"></span></footer>
      </div>
    </div>
  </div>`;
