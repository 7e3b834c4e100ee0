// A page that lies over the window while somebody reads a long plain text.

import './reading-layer.css';
import { translate } from '../page/i18n.ts';
import { createFocusTrap } from './focus-trap.ts';
import { createElement } from './markup.ts';

export interface ReadingLayerOptions {
  id: string;
  /** Texts by their keys. */
  loading: string;
  error: string;
}

export function createReadingLayer({ id, loading, error }: ReadingLayerOptions) {
  const dom = createElement(`
    <div id="${id}" class="pl-root tx-modal-root" hidden inert>
      <div class="tx-modal pl-page" role="dialog" aria-modal="true" aria-labelledby="${id}-title">
        <header class="tx-head">
          <h2 class="tx-title" id="${id}-title"></h2>
          <button type="button" class="ctl-close ui-close" data-slot="close" data-i18n-aria-label="common.close">✕</button>
        </header>
        <pre class="pl-doc" tabindex="0"></pre>
      </div>
    </div>`);
  document.body.append(dom);
  const trap = createFocusTrap(dom, { onEscape: close });
  const text = dom.querySelector<HTMLElement>('.pl-doc')!;
  let isOpen = false;
  let latest = 0;

  dom.addEventListener('click', ({ target }) => {
    if (target === dom || (target as HTMLElement).closest('[data-slot="close"]')) close();
  });

  function open(title: string): void {
    dom.querySelector('.tx-title')!.textContent = title;
    isOpen = true;
    dom.hidden = false;
    dom.classList.add('on');
    trap.activate();
    text.focus(); // the keys scroll it
  }

  function close(): void {
    isOpen = false;
    latest++;
    dom.classList.remove('on');
    trap.deactivate();
    dom.hidden = true;
  }

  /** Shows what `read` gives, or why there is nothing to read. Answers whether there was a text. */
  async function show(read: () => Promise<string | undefined>): Promise<boolean | undefined> {
    const turn = ++latest;
    text.textContent = translate(loading);
    const content = await read().catch(() => undefined);
    if (turn !== latest) return undefined; // closed, or another text was asked for meanwhile
    text.textContent = content?.trim() ? content : translate(error);
    text.scrollTop = 0;
    return Boolean(content?.trim());
  }

  return { dom, open, close, show, isOpen: () => isOpen };
}
