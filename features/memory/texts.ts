// The routines that the assistant may recognise in the notes.

import type { Texts } from '#contract/texts/languages.ts';

export const ROUTINE_TEXTS = {
  'process.seed.weekly-review.title': {
    fr: 'Revue hebdomadaire',
    en: 'Weekly review',
    es: 'Revisión semanal',
  },
  'process.seed.weekly-review.trigger': {
    fr: 'chaque semaine',
    en: 'every week',
    es: 'cada semana',
  },
  'process.seed.daily-veille.title': { fr: 'Veille', en: 'News watch', es: 'Seguimiento' },
  'process.seed.daily-veille.trigger': { fr: 'régulièrement', en: 'regularly', es: 'regularmente' },
  'process.seed.client-response.title': {
    fr: 'Réponse client',
    en: 'Client reply',
    es: 'Respuesta a clientes',
  },
  'process.seed.client-response.trigger': {
    fr: 'à chaque demande client',
    en: 'at each client request',
    es: 'con cada petición de un cliente',
  },
  'process.seed.course-prep.title': {
    fr: 'Préparation de cours',
    en: 'Course preparation',
    es: 'Preparación de clases',
  },
  'process.seed.course-prep.trigger': {
    fr: 'avant chaque session',
    en: 'before each session',
    es: 'antes de cada sesión',
  },
  'process.seed.daily-log.title': {
    fr: 'Journal quotidien',
    en: 'Daily log',
    es: 'Diario',
  },
  'process.seed.daily-log.trigger': { fr: 'chaque jour', en: 'every day', es: 'cada día' },
} as const satisfies Texts;

/** The facets of a person, by their slugs. */
export const IDENTITY_DOMAIN_TEXTS = {
  'identity.domain.style': { fr: 'Style', en: 'Style', es: 'Estilo' },
  'identity.domain.tastes': { fr: 'Goûts', en: 'Tastes', es: 'Gustos' },
  'identity.domain.needs': { fr: 'Besoins', en: 'Needs', es: 'Necesidades' },
  'identity.domain.goals': { fr: 'Objectifs', en: 'Goals', es: 'Objetivos' },
  'identity.domain.routines': { fr: 'Routines', en: 'Routines', es: 'Rutinas' },
  'identity.domain.domain': { fr: 'Domaine', en: 'Field', es: 'Ámbito' },
  'identity.domain.comms': { fr: 'Communication', en: 'Communication', es: 'Comunicación' },
  'identity.domain.tools': { fr: 'Outils', en: 'Tools', es: 'Herramientas' },
} as const satisfies Texts;
