// The settings panes.

import type { Texts } from './lookup.ts';

/**
 * The dollar signs belong to the texts, so prices are filled in as bare numbers: 3 and 15 give `3
 * $ / 15 $ per M tokens`, or `3 $/15 $` in the short form. `langNotSaved` is for a language that
 * is already in use but could not be stored.
 */
export const SETTINGS_TEXTS = {
  'settings.general.langNotSaved': {
    fr: 'Langue appliquée, mais non enregistrée : elle reviendra au prochain démarrage.',
    en: 'Language applied but not saved: the former one will be back at the next start.',
    es: 'Idioma aplicado, pero no guardado: el anterior volverá en el próximo inicio.',
  },
  'settings.privacy.ocrVision': {
    fr: 'Lire les scans avec un modèle vision',
    en: 'Read scans with a vision model',
    es: 'Leer los escaneos con un modelo de visión',
  },
  'settings.routing.price': {
    fr: '{{in}} $ / {{out}} $ par M jetons',
    en: '{{in}} $ / {{out}} $ per M tokens',
    es: '{{in}} $ / {{out}} $ por M de tokens',
  },
  'settings.routing.priceShort': {
    fr: '{{in}} $/{{out}} $',
    en: '{{in}} $/{{out}} $',
    es: '{{in}} $/{{out}} $',
  },
  'settings.routing.retires': {
    fr: 'retrait le {{date}}',
    en: 'retires on {{date}}',
    es: 'se retira el {{date}}',
  },
} as const satisfies Texts;
