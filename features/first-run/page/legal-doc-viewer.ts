// Shows a legal document in a page of its own, in the language of the reader's choice.

import { currentLanguage, translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { createFocusTrap } from '#base/ui/focus-trap.ts';
import { createElement } from '#base/ui/markup.ts';
import type { Language } from '#contract/texts/languages.ts';
import { isTranslatedLegalDoc, type LegalDocId, legalDocLanguage } from '../common/legal-docs.ts';

const LANGUAGES = ['en', 'fr', 'es'] as const;

export type LegalDocViewer = ReturnType<typeof createLegalDocViewer>;

let viewer: LegalDocViewer | undefined;

/** The page's one viewer. */
export function getLegalDocViewer(): LegalDocViewer {
  viewer ??= createLegalDocViewer();
  return viewer;
}

export function createLegalDocViewer() {
  const dom = createElement(`
    <div id="legal-doc-viewer" class="pl-root tx-modal-root" hidden>
      <div class="tx-modal pl-page" role="dialog" aria-modal="true" aria-labelledby="ldv-title">
        <header class="tx-head">
          <h2 class="tx-title" id="ldv-title"></h2>
          <button type="button" class="ctl-close ui-close" data-slot="close" data-i18n-aria-label="common.close">✕</button>
        </header>
        <pre class="pl-doc" tabindex="0"></pre>
        <footer class="pl-foot">
          <div class="ctl-seg" role="group" data-i18n-aria-label="legal.viewer.langGroup">
            ${LANGUAGES.map((id) => `<button type="button" class="ctl-seg-b" data-lang="${id}" data-i18n="legal.viewer.lang.${id}"></button>`).join('')}
          </div>
          <button type="button" class="btn-secondary" data-slot="retry" data-i18n="legal.viewer.retry" hidden></button>
        </footer>
      </div>
    </div>`);
  const trap = createFocusTrap(dom);
  const text = dom.querySelector<HTMLElement>('.pl-doc')!;
  const retry = dom.querySelector<HTMLElement>('[data-slot="retry"]')!;
  let shown: LegalDocId | undefined;
  let language: Language = 'en';
  let latest = 0;

  dom.addEventListener('click', ({ target }) => {
    const element = target as HTMLElement;
    const chosen = element.closest<HTMLElement>('[data-lang]')?.dataset.lang as
      | Language
      | undefined;
    if (element === dom || element.closest('[data-slot="close"]')) close();
    else if (chosen && chosen !== language) {
      language = chosen;
      void load();
    } else if (element.closest('[data-slot="retry"]')) void load();
  });
  const onKey = (event: KeyboardEvent) => {
    if (event.key !== 'Escape') return;
    event.preventDefault();
    event.stopImmediatePropagation();
    close();
  };

  function open(id: LegalDocId): void {
    shown = id;
    language = legalDocLanguage(id, currentLanguage());
    dom.querySelector('#ldv-title')!.textContent = translate(`legal.doc.${id}`);
    dom.querySelector<HTMLElement>('.ctl-seg')!.hidden = !isTranslatedLegalDoc(id);
    dom.hidden = false;
    dom.classList.add('on');
    trap.activate();
    window.addEventListener('keydown', onKey, true);
    void load();
  }

  function close(): void {
    shown = undefined;
    latest++;
    dom.classList.remove('on');
    trap.deactivate();
    dom.hidden = true;
    window.removeEventListener('keydown', onKey, true);
  }

  async function load(): Promise<void> {
    const turn = ++latest;
    for (const button of dom.querySelectorAll<HTMLElement>('[data-lang]')) {
      button.ariaPressed = String(button.dataset.lang === language);
    }
    text.textContent = translate('legal.viewer.loading');
    retry.hidden = true;
    const content = await readDocument(shown!, language);
    if (turn !== latest) return;
    text.textContent = content ?? translate('legal.viewer.error');
    text.scrollTop = 0;
    retry.hidden = content !== undefined;
  }

  return { open, close, isOpen: () => shown !== undefined };
}

async function readDocument(id: LegalDocId, language: Language): Promise<string | undefined> {
  try {
    const answer = (await getOrvane()?.app?.readLegalDoc?.(id, language)) as
      | { ok: boolean; content?: string }
      | undefined;
    return answer?.ok && answer.content?.trim() ? answer.content : undefined;
  } catch {
    return undefined;
  }
}
