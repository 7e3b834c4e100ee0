// Why the text in an image could not be read.

import type { Texts } from '#contract/texts/languages.ts';

export const OCR_TEXTS = {
  'ocr.error.language': {
    fr: 'Pour lire un texte en {{language}}, Orvane doit d’abord télécharger {{size}} Mo, une seule fois. Vérifie ta connexion, puis réessaie.',
    en: 'To read a text in {{language}}, Orvane must first download {{size}} MB, only once. Check your connection, then try again.',
    es: 'Para leer un texto en {{language}}, Orvane debe descargar antes {{size}} MB, una sola vez. Comprueba tu conexión e inténtalo de nuevo.',
  },
  'ocr.error.tooLarge': {
    fr: 'Document trop volumineux pour la lecture du texte (maximum {{size}} Mo)',
    en: 'The document is too large for its text to be read ({{size}} MB at most)',
    es: 'El documento es demasiado grande para leer su texto (máximo {{size}} MB)',
  },
} satisfies Texts;

/** What the reader says of a page, whoever listens. The last one stands for all that it cannot name. */
export const OCR_REASONS = {
  'ocr.reason.cancelled': {
    fr: 'Lecture du texte annulée',
    en: 'The reading of the text was cancelled',
    es: 'La lectura del texto se ha cancelado',
  },
  'ocr.reason.memory': {
    fr: 'Lecture du texte interrompue : la page dépasse la limite de mémoire (1,5 Go).',
    en: 'The text could not be read: the page needs more memory than there is for it (1.5 GB).',
    es: 'No se pudo leer el texto: la página necesita más memoria de la permitida (1,5 GB).',
  },
  'ocr.reason.slow': {
    fr: 'Lecture du texte trop longue pour cette page (plus de {{minutes}} min).',
    en: 'The text of this page takes too long to read (more than {{minutes}} min).',
    es: 'El texto de esta página tarda demasiado en leerse (más de {{minutes}} min).',
  },
  'ocr.reason.stopped': {
    fr: 'Le process de lecture du texte s’est arrêté.',
    en: 'The program that reads the text has stopped.',
    es: 'El programa que lee el texto se ha detenido.',
  },
  'ocr.reason.noEngine': {
    fr: 'Moteur de lecture du texte absent de cette installation (dépendance tesseract.js)',
    en: 'This installation lacks what it takes to read text in pictures (dependency tesseract.js)',
    es: 'A esta instalación le falta lo necesario para leer texto en imágenes (dependencia tesseract.js)',
  },
  'ocr.reason.complex': {
    fr: 'PDF trop complexe (maximum 1 000 pages)',
    en: 'The PDF is too complex (1,000 pages at most)',
    es: 'El PDF es demasiado complejo (máximo 1000 páginas)',
  },
  'ocr.reason.noPage': {
    fr: 'Page {{page}} hors du document ({{pages}} pages)',
    en: 'The document has no page {{page}} ({{pages}} pages)',
    es: 'El documento no tiene página {{page}} ({{pages}} páginas)',
  },
  'ocr.reason.noSize': {
    fr: 'Dimensions de page illisibles',
    en: 'The size of the page cannot be read',
    es: 'No se puede leer el tamaño de la página',
  },
  'ocr.reason.imageBytes': {
    fr: 'Image trop volumineuse pour la lecture du texte (maximum 40 Mo)',
    en: 'The picture is too large for its text to be read (40 MB at most)',
    es: 'La imagen es demasiado grande para leer su texto (máximo 40 MB)',
  },
  'ocr.reason.imageKind': {
    fr: 'Format d’image non pris en charge par la lecture du texte (PNG ou JPEG)',
    en: 'Text is read only in PNG and JPEG pictures',
    es: 'Solo se lee texto en imágenes PNG y JPEG',
  },
  'ocr.reason.imagePixels': {
    fr: 'Image trop grande pour la lecture du texte ({{width}} × {{height}} px)',
    en: 'The picture is too large for its text to be read ({{width}} × {{height}} px)',
    es: 'La imagen es demasiado grande para leer su texto ({{width}} × {{height}} px)',
  },
  'ocr.reason.failed': {
    fr: 'Lecture du texte impossible',
    en: 'The text could not be read',
    es: 'No se pudo leer el texto',
  },
} satisfies Texts;
