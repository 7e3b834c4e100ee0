// The hub's navigation rail, whose tools also name their windows.

import type { Texts } from '#contract/texts/languages.ts';

export const RAIL_TEXTS = {
  'rail.nav.aria': {
    fr: 'Navigation du hub',
    en: 'Hub navigation',
    es: 'Navegación del hub',
  },
  'rail.today.label': { fr: 'Aujourd’hui', en: 'Today', es: 'Hoy' },
  'rail.today.tip': {
    fr: 'Aujourd’hui — ce qui a bougé dans tes notes',
    en: 'Today — what moved in your notes',
    es: 'Hoy — lo que cambió en tus notas',
  },
  'rail.notes.label': { fr: 'Notes', en: 'Notes', es: 'Notas' },
  'rail.notes.tip': {
    fr: 'Notes — l’arborescence de ton univers ({{mod}}B)',
    en: "Notes — your universe's file tree ({{mod}}B)",
    es: 'Notas — el árbol de archivos de tu universo ({{mod}}B)',
  },
  'rail.map.label': { fr: 'Carte', en: 'Map', es: 'Mapa' },
  'rail.map3d.tip': {
    fr: 'La carte 3D de ton univers',
    en: 'The 3D map of your universe',
    es: 'El mapa 3D de tu universo',
  },
} as const satisfies Texts;
