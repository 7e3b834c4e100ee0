// The documents on Orvane itself.

import type { Texts } from '#contract/texts/languages.ts';

export const APP_DOCUMENT_TEXTS = {
  'docs.viewer.error': {
    fr: 'Impossible de charger ce document.',
    en: 'Could not load this document.',
    es: 'No se pudo cargar este documento.',
  },
  'settings.about.documentation': {
    fr: 'Documentation',
    en: 'Documentation',
    es: 'Documentación',
  },
  'settings.about.userGuide': {
    fr: 'Guide d’utilisation',
    en: 'User guide',
    es: 'Guía de uso',
  },
} as const satisfies Texts;
