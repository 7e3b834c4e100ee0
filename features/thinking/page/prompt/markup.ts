// The prompt modal as it stands before a tool is loaded.

import { iconHtml } from '#base/common/icons.ts';
import { formatShortcut } from '#base/common/shortcuts.ts';

export const PROMPT_MODAL_MARKUP = `
  <div id="prompt-modal" class="tx-modal-root pm-root">
    <div class="tx-backdrop"></div>
    <div class="tx-modal pm-modal" role="dialog" aria-modal="true" data-i18n-aria-label="pm.dialog.aria">
      <header class="tx-head">
        <span class="pm-icon" data-slot="icon"></span>
        <h2 class="tx-title" data-slot="name"></h2>
        <span class="tx-tag" data-slot="source"></span>
        <button type="button" class="ctl-close" data-action="close" data-i18n-aria-label="common.close" data-i18n-title="common.closeEsc">${iconHtml('close')}</button>
      </header>
      <div class="tx-body">
        <p class="pm-one-liner" data-slot="oneLiner"></p>
        <div class="pm-meta" data-slot="whenRow"><span class="tx-tag" data-i18n="pm.meta.when"></span><span class="pm-chips" data-slot="when"></span></div>
        <div class="pm-meta" data-slot="linksRow"><span class="tx-tag" data-i18n="pm.meta.vault"></span><span class="pm-chips" data-slot="links"></span></div>
        <details class="pm-pitfalls" data-slot="pitfalls">
          <summary data-i18n="pm.pitfalls.summary"></summary>
          <ul data-slot="pitfallList"></ul>
        </details>
        <div class="pm-input">
          <label class="ui-label" for="pm-textarea" data-slot="inputHint"></label>
          <div class="pm-history-wrap" data-slot="historyWrap">
            <button type="button" class="btn-ghost btn-sm" data-action="toggle-history" aria-expanded="false" data-i18n-title="pm.history.btnTitle">${iconHtml('scroll')}<span data-i18n="pm.history.btnLabel"></span></button>
            <div class="pm-history ctl-menu ctl-pop" data-slot="history" hidden>
              <p class="ui-hint pm-history-head" data-i18n="pm.history.head"></p>
              <div data-slot="historyList"></div>
            </div>
          </div>
          <textarea id="pm-textarea" class="ctl-field" rows="6" spellcheck="false" autocomplete="off" data-i18n-placeholder="pm.input.placeholder"></textarea>
          <p class="ui-hint" data-slot="outputHint"></p>
        </div>
        <label class="pm-vault" data-slot="vaultRow">
          <input type="checkbox" data-slot="vault" />
          <span data-i18n="pm.vault.toggle"></span>
          <span class="ui-hint" data-slot="vaultHint"></span>
        </label>
        <section class="pm-output" data-slot="outputSection" hidden>
          <div class="pm-output-head">
            <span class="tx-status" data-slot="status" role="status"></span>
            <span class="tx-status" data-slot="meta"></span>
            <span class="tx-status" data-slot="count"></span>
            <span class="pm-done" data-slot="outputCopied"></span>
            <button type="button" class="btn-icon btn-sm" data-action="copy-output" data-i18n-title="pm.copy.label" data-i18n-aria-label="pm.copy.label" hidden>${iconHtml('clipboard')}</button>
          </div>
          <div class="pm-output-text zr-content md-rendered" data-slot="output"></div>
          <div class="pm-chain" data-slot="chain" hidden>
            <span class="ui-hint" data-i18n="pm.chain.label"></span>
            <span class="pm-chips" data-slot="chainPartners"></span>
            <button type="button" class="ctl-chip" data-action="chain-firmware" data-i18n-title="pm.chain.firmwareTitle">${iconHtml('brain')}<span data-i18n="pm.chain.firmwareLabel"></span></button>
          </div>
        </section>
      </div>
      <footer class="tx-foot">
        <span class="pm-keys ui-hint">
          <span><kbd>${formatShortcut('mod+↵')}</kbd> <span data-i18n="pm.foot.execute"></span></span>
          <span><kbd>${formatShortcut('mod+shift+C')}</kbd> <span data-i18n="pm.foot.copy"></span></span>
          <span><kbd>esc</kbd> <span data-i18n="pm.foot.close"></span></span>
        </span>
        <span class="pm-done" data-slot="copied"></span>
        <button type="button" class="btn-ghost" data-action="toggle-pin" data-i18n-title="pm.pin.btnTitle">${iconHtml('pin')}<span data-slot="pinLabel"></span></button>
        <button type="button" class="btn-ghost" data-action="copy" data-i18n-title="pm.copy.btnTitle">${iconHtml('clipboard')}<span data-i18n="pm.copy.label"></span></button>
        <button type="button" class="btn-secondary" data-action="abort" hidden>${iconHtml('stop')}<span data-i18n="pm.action.stop"></span></button>
        <button type="button" class="btn-primary" data-action="execute">${iconHtml('rocket')}<span data-i18n="pm.execute.label"></span><kbd>${formatShortcut('mod+↵')}</kbd></button>
      </footer>
    </div>
  </div>`;
