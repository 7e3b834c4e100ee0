// What the page says while it starts, and when it cannot.

import type { Texts } from './lookup.ts';

export const BOOT_TEXTS = {
  'boot.error.title': {
    fr: 'ORVANE n’a pas pu démarrer',
    en: 'ORVANE could not start',
    es: 'ORVANE no pudo arrancar',
  },
  'boot.error.details': {
    fr: 'Étape : {{phase}}. Le détail ci-dessous est aussi dans la console (DevTools).',
    en: 'Stage: {{phase}}. The details below are also in the console (DevTools).',
    es: 'Etapa: {{phase}}. Los detalles también están en la consola (DevTools).',
  },
} as const satisfies Texts;
