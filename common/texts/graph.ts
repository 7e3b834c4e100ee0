// What the graph shows in focus.

import type { Texts } from './lookup.ts';

export const GRAPH_TEXTS = {
  'graph.focus.group': { fr: 'Groupe focalisé', en: 'Group focused', es: 'Grupo enfocado' },
  'graph.focus.sub': {
    fr: '{{n}} notes · cliquez ailleurs pour quitter',
    en: '{{n}} notes · click elsewhere to leave',
    es: '{{n}} notas · haz clic fuera para salir',
  },
} as const satisfies Texts;
