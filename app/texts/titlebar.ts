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
  'titlebar.wrapped.tip': {
    fr: 'ORVANE Wrapped — ta rétrospective cognitive',
    en: 'ORVANE Wrapped — your year of thinking',
    es: 'ORVANE Wrapped: tu retrospectiva cognitiva',
  },
  'titlebar.wrapped.aria': {
    fr: 'Ouvrir ORVANE Wrapped',
    en: 'Open ORVANE Wrapped',
    es: 'Abrir ORVANE Wrapped',
  },
} as const satisfies Texts;
