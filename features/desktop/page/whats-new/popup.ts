// Shows what a version brought.

import { changelogHighlights } from '#features/first-run/page/tables.ts';
import './whats-new.css';
import { currentLanguage, translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import { registerOverlay } from '#base/ui/overlays.ts';
import { makeCloseButton, makeStickyHead } from '#base/ui/sheet.ts';
import { renderChangelogHero } from './hero.ts';
import type { ReleaseNote } from './release-notes.ts';

export interface ChangelogPopupOptions {
  /** The user said that it was read; closing it otherwise does not. */
  onAcknowledge?(): void;
}

/**
 * The dialog is built once and stays in the page; open fills it and the class 'on' shows it. Since
 * the texts are set at each opening, they follow the language of that moment.
 */
export function createChangelogPopup({ onAcknowledge }: ChangelogPopupOptions = {}) {
  const dom = createElement(`
    <div class="tx-modal-root cp-root">
      <div class="tx-backdrop"></div>
      <div class="tx-modal cp-modal" role="dialog" aria-modal="true" aria-labelledby="cp-title">
        <div class="tx-body">
          <div class="cp-hero" aria-hidden="true"></div>
          <header class="tx-head">
            <h2 class="tx-title" id="cp-title"></h2>
            <span class="cp-facts"></span>
          </header>
          <ul class="cp-list"></ul>
        </div>
        <footer class="tx-foot"><button type="button" class="btn-primary"></button></footer>
      </div>
    </div>`);
  document.body.append(dom);
  const find = (selector: string) => dom.querySelector<HTMLElement>(selector)!;
  const acknowledge = find('.btn-primary');
  makeStickyHead(find('.tx-head')).append(makeCloseButton(close));
  let isOpen = false;

  acknowledge.addEventListener('click', () => {
    // Closed before the callback runs, so onAcknowledge finds isOpen false. The close button, the
    // backdrop and the overlay registry call close alone, and so do not count as read.
    close();
    onAcknowledge?.();
  });
  find('.tx-backdrop').addEventListener('click', close);
  dom.addEventListener('keydown', (event) => {
    if (event.key !== 'Tab') return;
    // Tab and Shift+Tab both lead to the acknowledge button, so the focus cannot move to the page
    // behind the dialog.
    event.preventDefault();
    acknowledge.focus();
  });
  // Gets isOpen as a function, since the value changes after the registration.
  registerOverlay({ el: dom, close, isOpen: () => isOpen });
  return { open, close, isOpen: () => isOpen };

  /** Shows the first entry. */
  function open([entry]: readonly ReleaseNote[]): void {
    // An empty list opens nothing, and a popup that is already open keeps its entry.
    if (isOpen || !entry) return;
    isOpen = true;
    // Can be set as markup because the version reaches the picture only as a hash, never as text.
    // The highlights below go in through textContent.
    find('.cp-hero').innerHTML = renderChangelogHero(entry.version);
    find('.tx-title').textContent = translate('changelog.title');
    find('.cp-facts').textContent = `v${entry.version} · ${entry.date}`;
    find('.cp-list').replaceChildren(
      ...changelogHighlights(entry, currentLanguage()).map((text) => {
        const item = document.createElement('li');
        item.textContent = text;
        return item;
      }),
    );
    acknowledge.textContent = translate('changelog.close');
    dom.classList.add('on');
    // The same element serves every opening and may still be scrolled down from the last one. This
    // and the focus come after the class, because an element that is not rendered can do neither.
    find('.tx-body').scrollTop = 0;
    // The focus must not make the browser scroll and undo the line above.
    acknowledge.focus({ preventScroll: true });
  }

  function close(): void {
    // Leaves the content in place for the next open to replace, and may be called when nothing is
    // open.
    isOpen = false;
    dom.classList.remove('on');
  }
}
