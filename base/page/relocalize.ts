// Keeps what is on screen in the interface language when that changes.

import { eventBus } from './event-bus.ts';
import { currentLanguage, translate } from './i18n.ts';

const ATTRIBUTES = ['title', 'aria-label', 'placeholder'] as const;

const relocalizers = new Set<() => void>();
let uninstall: (() => void) | undefined;

/** Fills the elements below `root` that name their text in a `data-i18n` attribute. */
export function relocalizeMarkup(root: ParentNode = document): void {
  const { documentElement: page } = document;
  const language = currentLanguage();
  // Setting it restyles the whole page, even to what it is.
  if (page.lang !== language) page.lang = language;
  for (const element of root.querySelectorAll<HTMLElement>('[data-i18n]')) {
    const key = element.dataset.i18n;
    if (key) element.textContent = translate(key);
  }
  for (const attribute of ATTRIBUTES) {
    for (const element of root.querySelectorAll(`[data-i18n-${attribute}]`)) {
      const key = element.getAttribute(`data-i18n-${attribute}`);
      if (key) element.setAttribute(attribute, translate(key));
    }
  }
}

/** For texts that are worked out in code: called after each change of the language. */
export function registerRelocalizer(relocalize: () => void): () => void {
  relocalizers.add(relocalize);
  return () => void relocalizers.delete(relocalize);
}

/** Follows the language from now on. A second call answers what ends the first. */
export function installRelocalization(): () => void {
  if (uninstall) return uninstall;
  const unsubscribe = eventBus.on('language-changed', () => {
    attempt('[i18n] markup annoté non re-localisé:', relocalizeMarkup);
    for (const relocalize of [...relocalizers]) {
      attempt('[i18n] re-localisation d’une surface a échoué:', relocalize);
    }
  });
  uninstall = () => {
    unsubscribe();
    uninstall = undefined;
  };
  return uninstall;
}

function attempt(failure: string, relocalize: () => void): void {
  try {
    relocalize();
  } catch (error) {
    console.error(failure, error);
  }
}
