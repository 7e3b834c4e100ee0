// Files that Orvane can no longer read.

import type { Texts } from '#contract/texts/languages.ts';

export const DAMAGED_TEXTS = {
  'damaged.title': {
    fr: 'Des fichiers d’Orvane sont endommagés',
    en: 'Some of Orvane’s files are damaged',
    es: 'Algunos archivos de Orvane están dañados',
  },
  'damaged.sub': {
    fr: 'Orvane continue sans ce qu’ils contenaient, et n’en efface rien : un fichier remplacé est gardé avec la terminaison .bad. {{names}}',
    en: 'Orvane goes on without what they held, and deletes none of it: a file that is replaced is kept with the ending .bad. {{names}}',
    es: 'Orvane sigue sin lo que contenían y no borra nada: un archivo sustituido se guarda con la terminación .bad. {{names}}',
  },
} as const satisfies Texts;
