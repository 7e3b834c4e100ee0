// What the system says of the day's ritual.

import type { Texts } from '#contract/texts/languages.ts';

export const MORNING_TEXTS = {
  'morning.invite': {
    fr: 'Ton rituel du jour est prêt.',
    en: 'Your daily ritual is ready.',
    es: 'Tu ritual del día está listo.',
  },
} as const satisfies Texts;
