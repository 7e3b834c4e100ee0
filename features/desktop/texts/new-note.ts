// Notes that arrive while the application runs.

import type { Texts } from '#contract/texts/languages.ts';

export const NEW_NOTE_TEXTS = {
  'newNote.toast.added': {
    fr: 'Nouvelle note · {{path}}',
    en: 'New note · {{path}}',
    es: 'Nueva nota · {{path}}',
  },
} as const satisfies Texts;
