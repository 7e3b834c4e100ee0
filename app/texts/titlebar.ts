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
  'titlebar.railCascade.on': {
    fr: 'Masquer la barre : elle revient au bord de la fenêtre',
    en: 'Hide the rail: it comes back at the edge of the window',
    es: 'Ocultar la barra: vuelve en el borde de la ventana',
  },
  'titlebar.railCascade.off': {
    fr: 'Garder la barre visible',
    en: 'Keep the rail in sight',
    es: 'Mantener visible la barra',
  },
} as const satisfies Texts;
