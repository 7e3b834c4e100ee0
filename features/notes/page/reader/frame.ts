// The elements of the reader: what stands where, before any note is shown.

import { iconHtml } from '#base/common/icons.ts';
import { createElement } from '#base/ui/markup.ts';

export function createReaderFrame() {
  const root = createElement(`<div id="note-reader" class="tx-modal-root zr-side-panel">
    <div class="tx-backdrop"></div>
    <div class="tx-modal zr-modal" role="dialog" data-i18n-aria-label="noteReader.aria">
      <div class="zr-resize-handle ui-resize" data-slot="resize-handle" data-i18n-title="noteReader.resize.tip"></div>
      <div class="tx-head">
        <button type="button" class="zr-back tx-btn" data-shortcut-id="readerPrev"
          data-i18n-title="noteReader.back.tip" data-i18n-aria-label="noteReader.back.tip">${iconHtml('back')}</button>
        <span class="tx-tag" data-i18n="noteReader.tag"></span>
        <span class="zr-title tx-title"></span>
        <div class="zr-tools" data-slot="tools"></div>
        <span class="zr-dirty" data-slot="dirty" data-i18n-title="notePane.dirty" hidden>●</span>
        <button type="button" class="zr-edit tx-btn" data-action="toggle-edit"
          data-i18n-title="notePane.edit" data-i18n-aria-label="library.act.edit">${iconHtml('edit')}</button>
      </div>
      <div class="tx-body zr-body">
        <div class="zr-reading" data-slot="reading">
          <nav class="zr-crumb" data-slot="crumb"></nav>
          <div class="zr-content"></div>
          <section class="zr-foot" data-slot="foot" data-i18n-aria-label="noteReader.foot.title">
            <button type="button" class="zr-foot-toggle" aria-expanded="true" aria-controls="zr-foot-body">
              <span class="zr-foot-chevron">${iconHtml('chevron')}</span>
              <span class="zr-foot-title" data-i18n="noteReader.foot.title"></span>
            </button>
            <div class="zr-foot-body" id="zr-foot-body">
              <div class="zr-meta">${links('out', 'outgoing')}${links('in', 'backlinks')}</div>
              <div class="zr-footnote" data-slot="footnote" hidden></div>
            </div>
          </section>
        </div>
      </div>
    </div>
  </div>`);
  const find = <Kind extends HTMLElement>(selector: string) => root.querySelector<Kind>(selector)!;
  return {
    root,
    modal: find('.zr-modal'),
    head: find('.tx-head'),
    handle: find('.zr-resize-handle'),
    back: find<HTMLButtonElement>('.zr-back'),
    title: find('.zr-title'),
    tools: find('.zr-tools'),
    dirty: find('.zr-dirty'),
    edit: find<HTMLButtonElement>('.zr-edit'),
    body: find('.zr-body'),
    crumb: find('.zr-crumb'),
    content: find('.zr-content'),
    foot: find('.zr-foot'),
    footBody: find('.zr-foot-body'),
    meta: find('.zr-meta'),
    footnote: find('.zr-footnote'),
  };
}

function links(side: 'out' | 'in', key: 'outgoing' | 'backlinks'): string {
  return `<div class="zr-section zr-${side}" hidden>
    <div class="zr-section-h" data-i18n="noteReader.section.${key}"></div>
    <div class="zr-chips zr-${side}-chips"></div>
  </div>`;
}
