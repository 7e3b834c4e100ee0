// What the application says when it cannot start, or had to start its display again.

import type { Texts } from '#contract/texts/languages.ts';

export const START_TEXTS = {
  'start.dataFolder': {
    fr: 'il ne peut pas écrire dans son dossier de données. Vérifie les permissions de {{folder}}',
    en: 'it cannot write to its data folder. Check the permissions of {{folder}}',
    es: 'no puede escribir en su carpeta de datos. Revisa los permisos de {{folder}}',
  },
  'start.failed': {
    fr: 'Orvane ne peut pas démarrer : {{reason}}',
    en: 'Orvane cannot start: {{reason}}',
    es: 'Orvane no puede arrancar: {{reason}}',
  },
  'start.recovered': {
    fr: 'L’affichage s’était arrêté. Orvane l’a relancé, tes notes sont intactes.',
    en: 'The display had stopped. Orvane started it again; your notes are safe.',
    es: 'La pantalla se había detenido. Orvane la ha reiniciado; tus notas están intactas.',
  },
} as const satisfies Texts;
