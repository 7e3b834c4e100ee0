// What a new version brings.

import type { Texts } from '#contract/texts/languages.ts';

export const WHATS_NEW_TEXTS = {
  'changelog.title': { fr: 'Nouveautés', en: "What's new", es: 'Novedades' },
  'changelog.close': { fr: 'Compris', en: 'Got it', es: 'Entendido' },
  'changelog.badge.label': { fr: 'Nouveautés', en: "What's new", es: 'Novedades' },
  'changelog.badge.aria': {
    fr: 'Nouveautés de la version {{version}}, non lues',
    en: "What's new in version {{version}}, unread",
    es: 'Novedades de la versión {{version}}, sin leer',
  },
  'changelog.badge.tip': {
    fr: 'Tu n’as pas encore lu les nouveautés de la version {{version}} : clique pour les ouvrir',
    en: "You haven't read the recap for version {{version}} yet — click to open it",
    es: 'Aún no has leído las novedades de la versión {{version}}: haz clic para abrirlas',
  },
  'cmdk.changelog.title': {
    fr: 'Nouveautés — le résumé de la version',
    en: "What's new — see the version recap",
    es: 'Novedades: el resumen de la versión',
  },
} as const satisfies Texts;
