// The menu of a right-click on text. The system shows it; its words are the page's.

import { currentLanguage, translate } from './i18n.ts';
import { getOrvane } from './orvane-bridge.ts';
import { registerRelocalizer } from './relocalize.ts';

const ENTRIES = ['cut', 'copy', 'paste', 'addToDictionary', 'noSuggestions', 'spelling'] as const;

/** Once for each page, and again with each change of the language. */
export function offerEditMenu(): void {
  const send = () => {
    const labels = Object.fromEntries(ENTRIES.map((name) => [name, translate(`editMenu.${name}`)]));
    const menu = { lang: currentLanguage(), labels: labels as Labels };
    getOrvane()
      ?.app?.setEditMenu?.(menu)
      .catch(() => {}); // the keys do the same
  };
  send();
  registerRelocalizer(send);
}

type Labels = Record<(typeof ENTRIES)[number], string>;
