// Sentences that the figures of a vault say.

import type { Texts } from '#contract/texts/languages.ts';

export const INSIGHT_TEXTS = {
  'insight.health.orphan.one': {
    fr: '{{n}} note orpheline',
    en: '{{n}} orphan note',
    es: '{{n}} nota huérfana',
  },
  'insight.health.orphan.many': {
    fr: '{{n}} notes orphelines',
    en: '{{n}} orphan notes',
    es: '{{n}} notas huérfanas',
  },
  'insight.health.broken.one': {
    fr: '{{n}} wikilink cassé',
    en: '{{n}} broken wikilink',
    es: '{{n}} wikilink roto',
  },
  'insight.health.broken.many': {
    fr: '{{n}} wikilinks cassés',
    en: '{{n}} broken wikilinks',
    es: '{{n}} wikilinks rotos',
  },
  'insight.health.stale.one': {
    fr: '{{n}} note non touchée depuis 90j+',
    en: '{{n}} note untouched for 90+ days',
    es: '{{n}} nota sin tocar desde hace más de 90 días',
  },
  'insight.health.stale.many': {
    fr: '{{n}} notes non touchées depuis 90j+',
    en: '{{n}} notes untouched for 90+ days',
    es: '{{n}} notas sin tocar desde hace más de 90 días',
  },
  'insight.health.moc.one': {
    fr: '{{n}} thème sans sommaire',
    en: '{{n}} theme without an overview',
    es: '{{n}} clúster sin MOC',
  },
  'insight.health.moc.many': {
    fr: '{{n}} thèmes sans sommaire',
    en: '{{n}} themes without an overview',
    es: '{{n}} clústeres sin MOC',
  },
  'insight.health.hub.one': {
    fr: '« {{name}} » est ton hub principal ({{n}} lien)',
    en: '“{{name}}” is your main hub ({{n}} link)',
    es: '«{{name}}» es tu nodo principal ({{n}} enlace)',
  },
  'insight.health.hub.many': {
    fr: '« {{name}} » est ton hub principal ({{n}} liens)',
    en: '“{{name}}” is your main hub ({{n}} links)',
    es: '«{{name}}» es tu nodo principal ({{n}} enlaces)',
  },
  'insight.streak.active': {
    fr: 'Série de {{n}} jours — ne romps pas la chaîne',
    en: 'Streak {{n}} days — don’t break the chain',
    es: 'Racha de {{n}} días: no rompas la cadena',
  },
  'insight.streak.starting': {
    fr: 'Une série commence : {{n}} j de suite',
    en: '{{n}}-day streak — you’re starting something',
    es: 'Empieza una racha: {{n}} d seguidos',
  },
  'insight.streak.none': {
    fr: 'Série de 0 jour — relance la machine aujourd’hui',
    en: '0-day streak — restart the engine today',
    es: 'Racha de 0 días: vuelve a arrancar hoy',
  },
  'insight.streak.record': {
    fr: 'Ton record est de {{n}} jours — tu peux y revenir',
    en: 'Your record is {{n}} days — you can get back to it',
    es: 'Tu récord es de {{n}} días: puedes volver a él',
  },
  'insight.time.night': {
    fr: 'Tu écris surtout vers {{h}} h — la nuit',
    en: 'You write most often around {{h}}:00 — at night',
    es: 'Escribes sobre todo hacia las {{h}}:00, de noche',
  },
  'insight.time.morning': {
    fr: 'Tu écris surtout vers {{h}} h — le matin',
    en: 'You write most often around {{h}}:00 — in the morning',
    es: 'Escribes sobre todo hacia las {{h}}:00, por la mañana',
  },
  'insight.time.afternoon': {
    fr: 'Tu écris surtout vers {{h}} h — l’après-midi',
    en: 'You write most often around {{h}}:00 — in the afternoon',
    es: 'Escribes sobre todo hacia las {{h}}:00, por la tarde',
  },
  'insight.time.evening': {
    fr: 'Tu écris surtout vers {{h}} h — le soir',
    en: 'You write most often around {{h}}:00 — in the evening',
    es: 'Escribes sobre todo hacia las {{h}}:00, por la noche',
  },
  'insight.tag.top': {
    fr: 'Ton concept dominant : #{{tag}} ({{count}} notes)',
    en: 'Your dominant concept: #{{tag}} ({{count}} notes)',
    es: 'Tu concepto dominante: #{{tag}} ({{count}} notas)',
  },
  'insight.tag.families': {
    fr: '{{count}} familles de tags — #{{second}} et #{{third}} en orbite',
    en: '{{count}} tag families — #{{second}} and #{{third}} in orbit',
    es: '{{count}} familias de etiquetas: #{{second}} y #{{third}} en órbita',
  },
  'insight.density.high': {
    fr: 'Densité de {{d}} liens par note — ton univers est un graphe vivant',
    en: 'Density {{d}} links/note — your universe is a living graph',
    es: 'Densidad de {{d}} enlaces por nota: tu universo es un grafo vivo',
  },
  'insight.density.mid': {
    fr: '{{d}} liens par note — des connexions solides',
    en: '{{d}} links per note — solid connections',
    es: '{{d}} enlaces por nota: conexiones sólidas',
  },
  'insight.density.low': {
    fr: 'Seulement {{d}} lien par note — relie davantage',
    en: 'Only {{d}} links/note — connect more',
    es: 'Solo {{d}} enlaces por nota: conecta más',
  },
  'insight.lang.fr': {
    fr: 'Univers surtout en français ({{pct}} %)',
    en: 'Mostly French universe ({{pct}}%)',
    es: 'Universo sobre todo en francés ({{pct}} %)',
  },
  'insight.lang.en': {
    fr: 'Univers surtout en anglais ({{pct}} %)',
    en: 'Mostly English universe ({{pct}}%)',
    es: 'Universo sobre todo en inglés ({{pct}} %)',
  },
  'insight.lang.bi': {
    fr: 'Univers bilingue français-anglais — un équilibre rare',
    en: 'Bilingual FR/EN universe — a rare balance',
    es: 'Universo bilingüe francés-inglés: un equilibrio raro',
  },
  'insight.hub.trio': {
    fr: 'Trio de tête : {{top3}}',
    en: 'Top trio: {{top3}}',
    es: 'Trío de cabeza: {{top3}}',
  },
  'insight.notes.milestone': {
    fr: '{{n}} notes — tu as passé le millier',
    en: '{{n}} notes — you’ve broken the thousand mark',
    es: '{{n}} notas: has superado el millar',
  },
  'insight.stale.cold': {
    fr: '{{folder}} dort depuis {{days}} jours',
    en: '{{folder}} has been dormant for {{days}} days',
    es: '{{folder}} duerme desde hace {{days}} días',
  },
  'insight.fm.low': {
    fr: 'Seules {{pct}} % de tes notes ont un en-tête — la structure aide',
    en: 'Only {{pct}}% of your notes have frontmatter — structure helps',
    es: 'Solo el {{pct}} % de tus notas tiene encabezado: la estructura ayuda',
  },
  'insight.fm.high': {
    fr: '{{pct}} % de tes notes sont structurées — belle discipline',
    en: '{{pct}}% of your notes are structured — notable discipline',
    es: 'El {{pct}} % de tus notas está estructurado: buena disciplina',
  },
} as const satisfies Texts;
