// The morning page. It is a French document: who reads Orvane in Spanish finds it in French.

import type { Texts } from '#contract/texts/languages.ts';

export const DIGEST_TEXTS = {
  'digest.title': { fr: 'Digest du matin', en: 'Morning digest', es: 'Digest du matin' },
  'digest.section.resurface': { fr: 'Resurface', en: 'Resurface', es: 'Resurface' },
  'digest.section.tensions': {
    fr: 'Tensions actives',
    en: 'Active tensions',
    es: 'Tensions actives',
  },
  'digest.section.flashcards': {
    fr: 'Flashcards dues',
    en: 'Flashcards due',
    es: 'Flashcards dues',
  },
  'digest.section.connections': {
    fr: 'Connexions récentes',
    en: 'Recent connections',
    es: 'Connexions récentes',
  },
  'digest.section.ingested': {
    fr: 'Ingérés hier',
    en: 'Ingested yesterday',
    es: 'Ingérés hier',
  },
  'digest.section.cards': { fr: 'Routines', en: 'Routines', es: 'Routines' },
  'digest.section.online': { fr: 'Briefing', en: 'Briefing', es: 'Briefing' },
  'digest.empty': { fr: '—', en: '—', es: '—' },
} as const satisfies Texts;
