// The window's title bar.

import type { Texts } from '#contract/texts/languages.ts';

export const TITLEBAR_TEXTS = {
  'titlebar.railToggle.collapse': {
    fr: 'Replier la barre',
    en: 'Collapse the rail',
    es: 'Plegar la barra',
  },
  'titlebar.railToggle.expand': {
    fr: 'Déplier la barre',
    en: 'Expand the rail',
    es: 'Desplegar la barra',
  },
} as const satisfies Texts;
