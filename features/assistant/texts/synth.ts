// Synthesising several notes.

import type { Texts } from '#contract/texts/languages.ts';

export const SYNTH_TEXTS = {
  'synth.fab.label': { fr: 'Synthétiser', en: 'Synthesize', es: 'Sintetizar' },
} as const satisfies Texts;
