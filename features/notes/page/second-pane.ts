// A second note beside the reader: a window of its own, with tabs of its own.

import { escapeHtml } from '#base/common/escape-html.ts';
import { iconHtml } from '#base/common/icons.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { createElement } from '#base/ui/markup.ts';
import { createNoteHost, type NoteHostOptions } from './note/host.ts';

export interface SecondNotePaneOptions extends Omit<NoteHostOptions, 'readOnly'> {
  /** Defaults to closing the pane. */
  onEscClose?(): void;
  onAfterClose?(): void;
}

export function createSecondNotePane(options: SecondNotePaneOptions) {
  const root = createElement(`
    <div id="note-pane-2" class="tx-modal-root np-root">
      <div class="np-modal tx-modal zr-modal" role="dialog" data-i18n-aria-label="notePane.aria">
        <div class="np-head tx-head">
          <span class="np-title tx-title zr-title"></span>
          <span class="tx-tag"></span>
          <div class="np-tools zr-tools" data-slot="tools"></div>
          <span class="np-dirty zr-dirty" data-slot="dirty" data-i18n-title="notePane.dirty" hidden>●</span>
          <button type="button" class="np-edit tx-btn" data-action="edit" data-i18n-title="notePane.edit" data-i18n-aria-label="notePane.edit">${iconHtml('edit')}</button>
        </div>
        <div class="np-body tx-body zr-body"><div class="zr-reading">
          <div class="zr-content" data-slot="content"></div>
        </div></div>
      </div>
    </div>`);
  const find = <Kind extends HTMLElement>(selector: string) => root.querySelector<Kind>(selector)!;
  const [title, edit] = [find('.np-title'), find<HTMLButtonElement>('.np-edit')];
  document.body.append(root);
  edit.hidden = getOrvane() === null;

  const { surface, ...host } = createNoteHost(options, {
    id: 'note-2',
    frame: {
      root,
      modal: find('.np-modal'),
      title,
      tools: find('.np-tools'),
      dirty: find('.np-dirty'),
      edit,
      content: find('.zr-content'),
    },
    onOpen() {
      root.dataset.wmSnap ??= 'right';
    },
    onHide: () => options.onAfterClose?.(),
    showNotice(message) {
      if (message === null) host.showTitle();
      else title.innerHTML = `${iconHtml('warn')} ${escapeHtml(message)}`;
    },
    onEscape: () => (options.onEscClose ?? host.close)(),
  });
  return {
    ...host,
    open(path: string): void {
      host.open(path);
      requestAnimationFrame(surface.focus); // whoever opens a note beside another goes on there
    },
  };
}
