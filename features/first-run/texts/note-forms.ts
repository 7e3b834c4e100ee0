// The words inside the small drawings of the four forms of a note.

import type { Texts } from '#contract/texts/languages.ts';

export const NOTE_FORM_TEXTS = {
  'onboarding.noteViz.deep.why': { fr: 'Pourquoi', en: 'Why', es: 'Por qué' },
  'onboarding.noteViz.deep.how': { fr: 'Comment', en: 'How', es: 'Cómo' },
  'onboarding.noteViz.deep.links': { fr: 'Connexions', en: 'Connections', es: 'Conexiones' },
  'onboarding.noteViz.systemic.if': { fr: 'Si', en: 'If', es: 'Si' },
  'onboarding.noteViz.systemic.then': { fr: 'Alors', en: 'Then', es: 'Entonces' },
  'onboarding.noteViz.systemic.integration': {
    fr: 'Intégration',
    en: 'Integration',
    es: 'Integración',
  },
  'onboarding.noteViz.atomic.answer': { fr: 'Réponse', en: 'Answer', es: 'Respuesta' },
  'onboarding.noteViz.atomic.mesh': { fr: 'Maillage', en: 'Mesh', es: 'Malla' },
  'onboarding.noteViz.action.summary': { fr: 'Résumé', en: 'Summary', es: 'Resumen' },
  'onboarding.noteViz.action.facts': { fr: 'Faits', en: 'Facts', es: 'Hechos' },
  'onboarding.noteViz.action.plan': { fr: 'Plan', en: 'Plan', es: 'Plan' },
} as const satisfies Texts;
