// Shows a legal document in a page of its own, in the language of the reader's choice.

import { currentLanguage, translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { createElement } from '#base/ui/markup.ts';
import { createReadingLayer } from '#base/ui/reading-layer.ts';
import type { Language } from '#contract/texts/languages.ts';
import { isTranslatedLegalDoc, type LegalDocId, legalDocLanguage } from '../common/legal-docs.ts';

/**
 * Each language here gets a button, and needs its label under `legal.viewer.lang`.
 */
const LANGUAGES = ['en', 'fr', 'es'] as const;

export type LegalDocViewer = ReturnType<typeof createLegalDocViewer>;

/**
 * Made on first use and kept for the life of the page, so that its elements and listeners exist
 * once.
 */
let viewer: LegalDocViewer | undefined;

/** The page's one viewer. */
export function getLegalDocViewer(): LegalDocViewer {
  viewer ??= createLegalDocViewer();
  return viewer;
}

function createLegalDocViewer() {
  const layer = createReadingLayer({
    id: 'legal-doc-viewer',
    loading: 'legal.viewer.loading',
    error: 'legal.viewer.error',
  });
  const languages = createElement(`
    <div class="ctl-seg" role="group" data-i18n-aria-label="legal.viewer.langGroup">
      ${LANGUAGES.map((id) => `<button type="button" class="ctl-seg-b" data-lang="${id}" data-i18n="legal.viewer.lang.${id}"></button>`).join('')}
    </div>`);
  const retry = createElement(
    '<button type="button" class="btn-secondary pl-retry" data-i18n="legal.viewer.retry" hidden></button>',
  );
  // The language buttons and the retry button are put into the layer's own markup, so both slots
  // have to exist there; the viewer cannot be built without them.
  layer.dom.querySelector('[data-slot="close"]')!.before(languages);
  layer.dom.querySelector('.pl-page')!.append(retry);
  // What `load` reads. Both starting values are replaced by `open` before anything is loaded.
  let shown: LegalDocId = 'terms';
  let language: Language = 'en';

  languages.addEventListener('click', ({ target }) => {
    const chosen = (target as HTMLElement).closest('button')?.dataset.lang;
    // A click between the buttons, or on the language already shown, loads nothing. Trying again
    // after a failure is left to the retry button.
    if (!chosen || chosen === language) return;
    language = chosen as Language;
    void load();
  });
  retry.addEventListener('click', () => void load());

  function open(id: LegalDocId): void {
    shown = id;
    // Each opening starts from the page's language again; a language picked for an earlier
    // document is not carried over.
    language = legalDocLanguage(id, currentLanguage());
    // A document without translations offers no choice of language.
    languages.hidden = !isTranslatedLegalDoc(id);
    layer.open(translate(`legal.doc.${id}`));
    void load();
  }

  // Serves opening, changing the language and retrying alike. It brings the buttons into line
  // first, so the choice shows before the text has arrived.
  async function load(): Promise<void> {
    for (const button of languages.querySelectorAll<HTMLElement>('[data-lang]')) {
      button.ariaPressed = String(button.dataset.lang === language);
    }
    retry.hidden = true;
    // Copied before the wait, so that this load asks for one matching pair even if `shown` or
    // `language` changes meanwhile.
    const [id, lang] = [shown, language];
    const isThere = await layer.show(async () => {
      // A missing bridge, a missing method and an answer that is not ok all come to undefined, so
      // the layer has a single case of failure to deal with.
      const answer = await getOrvane()?.app?.readLegalDoc?.(id, lang);
      return answer?.ok ? answer.content : undefined;
    });
    // Only an outright false brings the retry button back. Other results, undefined among them,
    // leave it hidden.
    if (isThere === false) retry.hidden = false;
  }

  return { open, close: layer.close, isOpen: layer.isOpen };
}
