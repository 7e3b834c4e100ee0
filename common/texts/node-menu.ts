// The menu of a note in the graph.

import type { Texts } from './lookup.ts';

export const NODE_MENU_TEXTS = {
  'nodeMenu.pathCopied': { fr: 'Chemin copié', en: 'Path copied', es: 'Ruta copiada' },
  'nodeMenu.rename.title': {
    fr: 'Renommer la note',
    en: 'Rename note',
    es: 'Renombrar la nota',
  },
} as const satisfies Texts;
