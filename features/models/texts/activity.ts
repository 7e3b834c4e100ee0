// What the assistant is doing.

import type { Texts } from '#contract/texts/languages.ts';

export const ACTIVITY_TEXTS = {
  'kivoOrb.label': { fr: 'Parler à Kivo', en: 'Talk to Kivo', es: 'Hablar con Kivo' },
  'kivoActivity.idle': { fr: 'Kivo est prêt', en: 'Kivo is ready', es: 'Kivo está listo' },
  'kivoActivity.listening': { fr: 'Kivo écoute…', en: 'Kivo is listening…', es: 'Kivo escucha…' },
  'kivoActivity.processing': {
    fr: 'Kivo prépare…',
    en: 'Kivo is preparing…',
    es: 'Kivo prepara…',
  },
  'kivoActivity.thinking': {
    fr: 'Kivo réfléchit…',
    en: 'Kivo is thinking…',
    es: 'Kivo piensa…',
  },
  'kivoActivity.acting': { fr: 'Kivo agit…', en: 'Kivo is acting…', es: 'Kivo actúa…' },
  'kivoActivity.error': {
    fr: 'Kivo a rencontré une erreur',
    en: 'Kivo ran into an error',
    es: 'Kivo encontró un error',
  },
  'kivoActivity.stillWorking': {
    fr: 'Toujours en cours…',
    en: 'Still working…',
    es: 'Todavía en curso…',
  },
  'kivoActivity.reading': {
    fr: 'Lit les notes…',
    en: 'Reading the notes…',
    es: 'Lee las notas…',
  },
  'kivoActivity.readingCount.one': {
    fr: 'Lit {{n}} note…',
    en: 'Reading {{n}} note…',
    es: 'Lee {{n}} nota…',
  },
  'kivoActivity.readingCount.many': {
    fr: 'Lit {{n}} notes…',
    en: 'Reading {{n}} notes…',
    es: 'Lee {{n}} notas…',
  },
  'kivoActivity.writing': {
    fr: 'Écrit une proposition…',
    en: 'Writing a proposal…',
    es: 'Escribe una propuesta…',
  },
  'kivoActivity.synthesizing': {
    fr: 'Rédige la synthèse…',
    en: 'Writing the synthesis…',
    es: 'Redacta la síntesis…',
  },
  'kivoActivity.cancel': { fr: 'Annuler', en: 'Cancel', es: 'Cancelar' },
} as const satisfies Texts;
