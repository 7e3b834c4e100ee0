// Every shortcut on one page, opened by "?".

import './shortcuts-overlay.css';
import { iconHtml } from '#base/common/icons.ts';
import { formatShortcut, matchShortcut, shortcutLabel } from '#base/common/shortcuts.ts';
import { shortcutOverlayGroups } from '#base/page/modes.ts';
import { isTypingTarget } from '#base/page/typing.ts';
import { createElement, textElement } from '#base/ui/markup.ts';
import { registerOverlay } from '#base/ui/overlays.ts';
import { makeStickyHead } from '#base/ui/sheet.ts';

export function createShortcutsOverlay() {
  const dom = createElement(`
    <div id="shortcuts-overlay" class="so-root tx-modal-root">
      <div class="so-backdrop tx-backdrop" data-action="close"></div>
      <div class="so-modal tx-modal" role="dialog" data-i18n-aria-label="shortcuts.title">
        <div class="so-scroll" tabindex="-1">
          <header class="so-head">
            <div>
              <h2 class="so-title">⌨ <span data-i18n="shortcuts.title"></span></h2>
              <p class="so-sub" data-i18n="shortcuts.sub"></p>
            </div>
            <button type="button" class="so-close ctl-close" data-action="close" data-i18n-aria-label="common.close">×</button>
          </header>
          <div class="so-grid" data-slot="groups"></div>
        </div>
        <footer class="so-foot">
          <span><kbd>${shortcutLabel('shortcuts') || formatShortcut('mod+?')}</kbd> <span data-i18n="shortcuts.foot.toggle"></span></span>
          <span><kbd>esc</kbd> <span data-i18n="shortcuts.foot.close"></span></span>
        </footer>
      </div>
    </div>`);
  makeStickyHead(dom.querySelector('.so-head') as HTMLElement);
  document.body.append(dom);
  const grid = dom.querySelector('.so-grid') as HTMLElement;

  dom.addEventListener('click', ({ target }) => {
    if ((target as Element).closest('[data-action="close"]')) close();
  });
  registerOverlay({ el: dom, close });
  window.addEventListener('keydown', (event) => {
    const isPlain = event.key === '?' && !event.metaKey && !event.ctrlKey && !event.altKey;
    if (!matchShortcut(event, 'mod+?') && !(isPlain && !isTypingTarget())) return;
    if (event.defaultPrevented) return;
    event.preventDefault();
    toggle();
  });

  return { open, close, toggle, isOpen };

  function open(): void {
    grid.replaceChildren(...shortcutOverlayGroups().map(groupSection));
    dom.classList.add('on');
    dom.querySelector<HTMLElement>('.so-scroll')?.focus(); // the arrow keys scroll the list
  }

  function close(): void {
    dom.classList.remove('on');
  }

  function toggle(): void {
    if (isOpen()) close();
    else open();
  }

  function isOpen(): boolean {
    return dom.classList.contains('on');
  }
}

function groupSection({ title, hint, items }: ReturnType<typeof shortcutOverlayGroups>[number]) {
  const section = textElement('section', 'so-group');
  const list = textElement('ul', 'so-list');
  for (const { keys, label } of items) {
    const item = textElement('li', 'so-item');
    item.append(keyCap(keys), textElement('span', 'so-label', label));
    list.append(item);
  }
  section.append(textElement('h3', 'so-group-title', title));
  if (hint) section.append(textElement('p', 'so-group-hint', hint));
  section.append(list);
  return section;
}

/** A button of the reader stands among the keys; few fonts have its sign. */
function keyCap(keys: string): HTMLElement {
  const cap = textElement('kbd', 'so-keys', keys);
  if (keys === '⛶') cap.innerHTML = iconHtml('expand');
  return cap;
}
