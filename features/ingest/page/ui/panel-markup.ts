// The window in which a source becomes notes, with all its screens.

import { iconHtml } from '#base/common/icons.ts';
import { LANGUAGES } from '#contract/texts/languages.ts';
import { SOURCE_TYPES } from '../../common/source-type.ts';

const options = (values: readonly string[], key: string) =>
  values.map((value) => `<option value="${value}" data-i18n="${key}.${value}"></option>`).join('');

/** `name` is the id, the class, and the beginning of the texts. */
const field = (name: string, label: string, control: string, wide = false) =>
  `<label${wide ? ' class="wide"' : ''}><span class="ui-label" data-i18n="ingest.panel.${label}"></span>${control.replace('%', `id="${name}" class="${name} ctl-field"`)}</label>`;

export const PANEL_MARKUP = `
  <div id="pdf-ingest" class="tx-modal-root">
    <div class="tx-backdrop"></div>
    <div class="tx-modal" role="dialog" aria-modal="true" aria-label="Ingest">
      <header class="tx-head">
        <span class="tx-title" data-slot="tag" data-i18n="ingest.panel.tag"></span>
        <span class="tx-status" role="status"></span>
        <button type="button" class="tx-close ctl-close" data-i18n-aria-label="common.close" data-i18n-title="common.closeEsc">${iconHtml('close')}</button>
      </header>
      <div class="pi-body">
        <dl class="pi-mode-pdf pi-rows" hidden>
          <dt data-i18n="ingest.panel.source"></dt><dd class="pi-source"></dd>
          <dt data-i18n="ingest.panel.pages"></dt><dd class="pi-pages"></dd>
          <dt data-i18n="ingest.panel.pdfTitle"></dt><dd class="pi-title-meta"></dd>
        </dl>
        <section class="pi-mode-text" hidden>
          ${field('pi-text-title', 'text.titleLabel', '<input % type="text" data-i18n-placeholder="ingest.panel.text.titlePlaceholder">')}
          <textarea id="pi-text-input" class="pi-text-input ctl-field" rows="8" data-i18n-placeholder="ingest.panel.text.placeholder" data-i18n-aria-label="ingest.panel.text.placeholder"></textarea>
          <button type="button" id="pi-analyze" class="pi-analyze btn-primary" data-i18n="ingest.panel.analyze"></button>
        </section>
        <section class="pi-mode-link pi-link" hidden>
          <label class="ui-label" for="pi-link-url" data-i18n="ingest.panel.link.urlLabel"></label>
          <input id="pi-link-url" class="pi-link-url ctl-field" type="url" spellcheck="false" data-i18n-placeholder="ingest.panel.link.placeholder">
          <button type="button" id="pi-fetch" class="pi-fetch btn-primary" data-i18n="ingest.panel.link.fetch"></button>
          <p class="pi-link-note" role="status"></p>
        </section>
        <form class="pi-ready" hidden>
          ${field('pi-title', 'titleLabel', '<input % type="text" data-i18n-placeholder="ingest.panel.titlePlaceholder">', true)}
          ${field('pi-author', 'authorLabel', '<input % type="text" data-i18n-placeholder="ingest.panel.authorPlaceholder">')}
          ${field('pi-domaine', 'domaineLabel', '<input % type="text" data-i18n-placeholder="ingest.panel.domainePlaceholder">')}
          ${field('pi-type', 'typeLabel', `<select % data-i18n-title="ingest.panel.typeHint">${options(SOURCE_TYPES, 'ingest.type')}</select>`)}
          ${field('pi-notes-lang', 'notesLangLabel', `<select %>${options(LANGUAGES, 'ingest.panel.notesLang')}</select>`)}
          <div class="wide pi-go-row">
            <p class="ui-hint" data-i18n="ingest.panel.atomicityHint"></p>
            <button type="submit" id="pi-go" class="pi-go btn-primary" data-i18n="ingest.panel.atomize"></button>
          </div>
        </form>
        <section class="pi-progress" hidden>
          <div class="pi-progress-count" aria-live="polite"></div>
          <div class="pi-progress-fill ui-progress" role="progressbar"></div>
          <p class="pi-progress-msg"></p>
          <ul class="pi-notes-list"></ul>
          <div class="pi-acts">
            <button type="button" class="pi-stop btn-secondary btn-sm"></button>
          </div>
        </section>
        <section class="pi-summary" hidden>
          <div class="pi-sum-main">
            <h2 class="pi-sum-title"></h2>
            <p class="pi-sum-count"></p>
            <ul class="pi-sum-list pi-notes-list"></ul>
            <div class="pi-acts">
              <button type="button" class="pi-sum-back btn-primary" hidden></button>
              <button type="button" class="pi-sum-close btn-ghost" data-i18n="ingest.panel.close"></button>
            </div>
          </div>
          <section class="pi-other-sources"></section>
        </section>
      </div>
    </div>
  </div>`;
