// The next step worth taking, in the title bar.

import type { Texts } from '#contract/texts/languages.ts';

/**
 * Gives the wording of a single suggestion: a streak to revive, cards to review, notes to sort,
 * objectives of the day, or the message that everything is up to date. Card, note and objective
 * suggestions have a one key and a many key, and the caller chooses between them by its count. The
 * tooltip key begins with topbar rather than pill, so a search by the pill prefix alone misses it.
 */
export const PILL_TEXTS = {
  'pill.streak.label': {
    fr: 'Reprendre la série',
    en: 'Revive your streak',
    es: 'Retoma tu racha',
  },
  'pill.streak.hint': {
    fr: 'record : {{best}} j',
    en: 'best: {{best}} d',
    es: 'récord: {{best}} d',
  },
  'pill.sr.one': {
    fr: 'Une carte à revoir',
    en: 'One card to review',
    es: 'Una tarjeta por repasar',
  },
  'pill.sr.many': {
    fr: '{{n}} cartes à revoir',
    en: '{{n}} cards to review',
    es: '{{n}} tarjetas por repasar',
  },
  'pill.sr.urgent.hint': { fr: 'elles s’accumulent', en: 'they pile up', es: 'se acumulan' },
  'pill.inbox.one': { fr: 'Une note à trier', en: 'One note to sort', es: 'Una nota por ordenar' },
  'pill.inbox.many': {
    fr: '{{n}} notes à trier',
    en: '{{n}} notes to sort',
    es: '{{n}} notas por ordenar',
  },
  'pill.inbox.pile.hint': { fr: 'elles s’accumulent', en: 'they pile up', es: 'se acumulan' },
  'pill.objectives.one': {
    fr: 'Un objectif du jour',
    en: 'One objective today',
    es: 'Un objetivo hoy',
  },
  'pill.objectives.many': {
    fr: '{{n}} objectifs du jour',
    en: '{{n}} objectives today',
    es: '{{n}} objetivos hoy',
  },
  'pill.objectives.popoverTitle': {
    fr: 'Objectifs du jour',
    en: 'Today’s objectives',
    es: 'Objetivos del día',
  },
  'pill.done.label': { fr: 'Tout est à jour', en: 'All up to date', es: 'Todo al día' },
  'topbar.session.tip': {
    fr: 'Ce qui aiderait le plus maintenant',
    en: 'What would help most now',
    es: 'Lo que más ayudaría ahora',
  },
} as const satisfies Texts;
