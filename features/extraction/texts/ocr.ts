// Why the text in an image could not be read.

import type { Texts } from '#contract/texts/languages.ts';

export const OCR_TEXTS = {
  'ocr.error.language': {
    fr: 'Données de langue « {{code}} » indisponibles ({{size}} Mo à télécharger une seule fois — connexion requise) : {{reasons}}',
    en: 'The data for reading “{{code}}” is missing ({{size}} MB, downloaded only once — needs a connection): {{reasons}}',
    es: 'Faltan los datos para leer «{{code}}» ({{size}} MB que se descargan una sola vez; hace falta conexión): {{reasons}}',
  },
  'ocr.error.otherBytes': {
    fr: 'empreinte différente ({{bytes}} o)',
    en: 'not the expected file ({{bytes}} bytes)',
    es: 'no es el archivo esperado ({{bytes}} bytes)',
  },
  'ocr.error.tooLarge': {
    fr: 'Document trop volumineux pour la lecture du texte (maximum {{size}} Mo)',
    en: 'The document is too large for its text to be read ({{size}} MB at most)',
    es: 'El documento es demasiado grande para leer su texto (máximo {{size}} MB)',
  },
} satisfies Texts;
