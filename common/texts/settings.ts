// The settings panes.

import type { Texts } from './lookup.ts';

export const SETTINGS_TEXTS = {
  'settings.general.langNotSaved': {
    fr: 'Langue appliquée, mais non enregistrée : elle reviendra au prochain démarrage.',
    en: 'Language applied but not saved: the former one will be back at the next start.',
    es: 'Idioma aplicado, pero no guardado: el anterior volverá en el próximo inicio.',
  },
} as const satisfies Texts;
