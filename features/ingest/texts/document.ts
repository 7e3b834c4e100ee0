// Choosing files to import.

import type { Texts } from '#contract/texts/languages.ts';

export const DOCUMENT_TEXTS = {
  'document.pick.title': {
    fr: 'Choisis un document',
    en: 'Choose a document',
    es: 'Elige un documento',
  },
  'document.pick.button': { fr: 'Ajouter', en: 'Add', es: 'Añadir' },
  'document.pick.filter': { fr: 'Documents', en: 'Documents', es: 'Documentos' },
  'document.pick.failed': {
    fr: "Le sélecteur de fichiers n'a pas pu s'ouvrir",
    en: 'The file picker could not open',
    es: 'No se pudo abrir el selector de archivos',
  },
  'document.pick.tooBig': {
    fr: '{{name}} est trop volumineux (maximum {{max}} Mo)',
    en: '{{name}} is too large (maximum {{max}} MB)',
    es: '{{name}} es demasiado grande (máximo {{max}} MB)',
  },
  'document.pick.unreadable': {
    fr: "{{name}} n'a pas pu être lu",
    en: '{{name}} could not be read',
    es: 'No se pudo leer {{name}}',
  },
} as const satisfies Texts;
