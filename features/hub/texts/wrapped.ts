// The year in review.

import type { Texts } from '#contract/texts/languages.ts';

/**
 * Carries the wording of the yearly retrospective: its title and controls, the names of four
 * statistics, the highlight sentences, the messages for a year with too little to show, and the
 * title bar button that opens the subject. The caller decides between the highlights and the empty
 * state, and fills {{name}} and {{n}}. Highlights about sources and streaks come in one and many
 * forms, chosen by the caller from the count.
 */
export const WRAPPED_TEXTS = {
  'wrapped.kicker': { fr: 'ORVANE Wrapped', en: 'ORVANE Wrapped', es: 'ORVANE Wrapped' },
  'wrapped.title': { fr: 'Ton année cognitive', en: 'Your cognitive year', es: 'Tu año cognitivo' },
  'wrapped.aria.dialog': {
    fr: 'ORVANE Wrapped — rétrospective',
    en: 'ORVANE Wrapped — year in review',
    es: 'ORVANE Wrapped — retrospectiva',
  },
  'wrapped.control.replay': { fr: 'Rejouer', en: 'Replay', es: 'Repetir' },
  'wrapped.control.quit': { fr: 'Quitter', en: 'Quit', es: 'Salir' },
  'wrapped.stat.notes': { fr: 'Notes', en: 'Notes', es: 'Notas' },
  'wrapped.stat.connections': { fr: 'Connexions', en: 'Connections', es: 'Conexiones' },
  'wrapped.stat.tensions': {
    fr: 'Tensions résolues',
    en: 'Tensions resolved',
    es: 'Tensiones resueltas',
  },
  'wrapped.stat.cards': { fr: 'Cartes maîtrisées', en: 'Cards mastered', es: 'Tarjetas dominadas' },
  'wrapped.highlight.territory': {
    fr: 'Ton territoire : {{name}}',
    en: 'Your territory: {{name}}',
    es: 'Tu territorio: {{name}}',
  },
  'wrapped.highlight.hub': {
    fr: 'Ton étoile : {{name}}',
    en: 'Your star: {{name}}',
    es: 'Tu estrella: {{name}}',
  },
  'wrapped.highlight.xp': {
    fr: '{{n}} XP cognitif',
    en: '{{n}} cognitive XP',
    es: '{{n}} XP cognitivo',
  },
  'wrapped.highlight.sources.one': {
    fr: '{{n}} source atomisée',
    en: '{{n}} source atomised',
    es: '{{n}} fuente atomizada',
  },
  'wrapped.highlight.sources.many': {
    fr: '{{n}} sources atomisées',
    en: '{{n}} sources atomised',
    es: '{{n}} fuentes atomizadas',
  },
  'wrapped.highlight.streak.one': {
    fr: 'Meilleure série : {{n}} jour',
    en: 'Best streak: {{n}} day',
    es: 'Mejor racha: {{n}} día',
  },
  'wrapped.highlight.streak.many': {
    fr: 'Meilleure série : {{n}} jours',
    en: 'Best streak: {{n}} days',
    es: 'Mejor racha: {{n}} días',
  },
  'wrapped.empty.title': {
    fr: 'Ton cerveau grandit',
    en: 'Your brain is growing',
    es: 'Tu cerebro crece',
  },
  'wrapped.empty.body': {
    fr: 'Reviens quand il y aura plus à raconter.',
    en: 'Come back when there is more to tell.',
    es: 'Vuelve cuando haya más que contar.',
  },
  'wrapped.empty.connections': {
    fr: 'Tisse quelques connexions de plus, puis reviens.',
    en: 'Weave a few more connections, then come back.',
    es: 'Teje algunas conexiones más y vuelve.',
  },
  'wrapped.empty.close': { fr: 'Compris', en: 'Got it', es: 'Entendido' },
  'titlebar.wrapped.tip': { fr: 'Ton année', en: 'Your year', es: 'Tu año' },
  'titlebar.wrapped.aria': {
    fr: 'Revoir ton année',
    en: 'See your year in review',
    es: 'Ver tu retrospectiva del año',
  },
} as const satisfies Texts;
