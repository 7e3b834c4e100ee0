// The hub's navigation rail, whose tools also name their windows.

import type { Texts } from './lookup.ts';

export const RAIL_TEXTS = {
  'rail.library.label': { fr: 'Bibliothèque', en: 'Library', es: 'Biblioteca' },
  'rail.revue.label': { fr: 'Revue', en: 'Review', es: 'Revisión' },
  'rail.flashcards.label': { fr: 'Révision', en: 'Flashcards', es: 'Repaso' },
  'rail.firmware.label': { fr: 'Firmware', en: 'Firmware', es: 'Firmware' },
  'rail.tensions.label': { fr: 'Tensions', en: 'Tensions', es: 'Tensiones' },
} as const satisfies Texts;
