// What the graph shows in focus.

import type { Texts } from './lookup.ts';

/**
 * `{{n}}` is spelled alike in the three languages, so the value to fill in does not depend on the
 * language shown.
 */
export const GRAPH_TEXTS = {
  'graph.focus.group': { fr: 'Groupe focalisé', en: 'Group focused', es: 'Grupo enfocado' },
  'graph.focus.folder': { fr: 'Dossier focalisé', en: 'Folder focused', es: 'Carpeta enfocada' },
  'graph.focus.sub': {
    fr: '{{n}} notes · clique ailleurs pour quitter',
    en: '{{n}} notes · click elsewhere to exit',
    es: '{{n}} notas · haz clic fuera para salir',
  },
} as const satisfies Texts;
