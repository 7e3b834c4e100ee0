// The panel of the mental models as it stands before anything is listed.

import { iconHtml } from '#base/common/icons.ts';
import { formatShortcut } from '#base/common/shortcuts.ts';

const HINTS = [
  [formatShortcut('mod+J'), 'toggle'],
  ['esc', 'close'],
  ['+', 'new'],
  ['↵', 'activate'],
];

export const FIRMWARE_PANEL_MARKUP = `
  <div id="firmware-panel" class="tx-modal-root fp-root">
    <div class="tx-backdrop fp-backdrop"></div>
    <div class="tx-modal fp-modal" role="dialog" data-passing data-i18n-aria-label="firmware.aria.modal">
      <header class="tx-head fp-head" data-grid-view>
        <h2 class="fp-title ui-unseen">${iconHtml('chip')} Firmware</h2>
        <div class="fp-tabs" role="tablist" data-i18n-aria-label="firmware.tab.aria">
          <button type="button" id="fp-tab-firmware" class="wm-tab" role="tab" data-tab="firmware" aria-controls="fp-panel-firmware" data-i18n="firmware.tab.firmware"></button>
          <button type="button" id="fp-tab-partner" class="wm-tab" role="tab" data-tab="partner" aria-controls="fp-panel-partner">${iconHtml('handshake')}<span data-i18n="firmware.tab.partner"></span></button>
        </div>
        <span class="fp-sub ui-hint" data-slot="sub"></span>
        <label class="ctl-field fp-search">${iconHtml('search')}<input type="search" data-slot="search" autocomplete="off" spellcheck="false" data-i18n-placeholder="firmware.search.placeholder" data-i18n-aria-label="firmware.search.placeholder" /></label>
        <button type="button" class="btn-ghost" data-action="toggle-manage" data-i18n-title="firmware.manage.tip"></button>
        <button type="button" class="btn-icon" data-action="open-creator" data-i18n-title="firmware.add.tip" data-i18n-aria-label="firmware.add.tip">${iconHtml('plus')}</button>
        <button type="button" class="ctl-close" data-action="close" data-i18n-aria-label="firmware.close.aria">${iconHtml('close')}</button>
      </header>
      <div class="fp-cats" data-slot="cats" data-grid-view></div>
      <div class="fp-suggestion" data-slot="suggestion" data-grid-view hidden>
        <span data-slot="suggestion-icon"></span>
        <p><b data-slot="suggestion-name"></b><span class="ui-hint" data-slot="suggestion-line"></span></p>
        <button type="button" class="btn-secondary btn-sm" data-action="suggestion-activate" data-i18n="firmware.suggestion.activate"></button>
        <button type="button" class="btn-icon btn-sm" data-action="suggestion-dismiss" data-i18n-title="firmware.suggestion.dismissTip" data-i18n-aria-label="firmware.suggestion.dismissTip">${iconHtml('close')}</button>
      </div>
      <div class="fp-grid" id="fp-panel-firmware" role="tabpanel" aria-labelledby="fp-tab-firmware" data-slot="grid" data-grid-view></div>
      <section class="fp-partners" id="fp-panel-partner" role="tabpanel" aria-labelledby="fp-tab-partner" data-slot="partner" data-grid-view hidden></section>
      <div class="fp-manage" role="region" data-slot="manage" data-grid-view data-i18n-aria-label="firmware.manage.region" hidden>
        <b data-slot="manage-count"></b>
        <span class="ui-hint" data-i18n="firmware.manage.hint"></span>
        <button type="button" class="btn-ghost" data-action="manage-cancel" data-i18n="firmware.manage.cancel"></button>
        <button type="button" class="btn-danger" data-action="manage-delete"></button>
      </div>
      <footer class="tx-foot fp-foot ui-hint" data-grid-view>
        ${HINTS.map(([key, text]) => `<span><kbd>${key}</kbd> <span data-i18n="firmware.footer.${text}"></span></span>`).join('')}
      </footer>
    </div>
  </div>`;
