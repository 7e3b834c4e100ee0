// The window manager.

import type { Texts } from '#contract/texts/languages.ts';

export const WM_TEXTS = {
  'wm.tabs.aria': { fr: 'Fenêtres ouvertes', en: 'Open windows', es: 'Ventanas abiertas' },
  'wm.tab.dragTip': {
    fr: 'Glisser vers un bord pour ancrer (gauche / plein / droite)',
    en: 'Drag to an edge to dock (left / full / right)',
    es: 'Arrastra a un borde para acoplar (izquierda / completo / derecha)',
  },
  'wm.note.label': { fr: 'Note', en: 'Note', es: 'Nota' },
  'wm.filePreview.label': { fr: 'Aperçu', en: 'Preview', es: 'Vista previa' },
} as const satisfies Texts;
