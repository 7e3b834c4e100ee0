// The morning page.

import type { Texts } from '#contract/texts/languages.ts';

export const DIGEST_TEXTS = {
  'digest.title': { fr: 'Digest du matin', en: 'Morning digest', es: 'Resumen de la mañana' },
  'digest.section.resurface': { fr: 'Resurface', en: 'Resurface', es: 'Para retomar' },
  'digest.section.tensions': {
    fr: 'Tensions actives',
    en: 'Active tensions',
    es: 'Tensiones activas',
  },
  'digest.section.flashcards': {
    fr: 'Flashcards dues',
    en: 'Flashcards due',
    es: 'Tarjetas pendientes',
  },
  'digest.section.connections': {
    fr: 'Connexions récentes',
    en: 'Recent connections',
    es: 'Conexiones recientes',
  },
  'digest.section.ingested': {
    fr: 'Ingérés hier',
    en: 'Ingested yesterday',
    es: 'Incorporadas ayer',
  },
  'digest.section.cards': { fr: 'Routines', en: 'Routines', es: 'Rutinas' },
  'digest.section.online': { fr: 'Briefing', en: 'Briefing', es: 'Informe' },
  'digest.overdue': {
    fr: '{{days}} j de retard',
    en: '{{days}} d overdue',
    es: '{{days}} d de retraso',
  },
  'digest.untouched': {
    fr: 'pas touché depuis {{days}} j',
    en: 'untouched for {{days}} d',
    es: 'sin tocar desde hace {{days}} d',
  },
  'digest.empty': { fr: '—', en: '—', es: '—' },
} as const satisfies Texts;
