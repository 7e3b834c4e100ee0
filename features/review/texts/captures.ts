// What outside assistants asked to record.

import type { Texts } from '#contract/texts/languages.ts';

/**
 * Words a captured item in three languages: the reason line joins {{client}} and {{kind}} with a
 * dot, and the kind entries hold lower-case nouns that read well after it.
 */
export const CAPTURE_TEXTS = {
  'review.ia.reason': {
    fr: '{{client}} · {{kind}}',
    en: '{{client}} · {{kind}}',
    es: '{{client}} · {{kind}}',
  },
  'review.ia.kind.decision': { fr: 'décision', en: 'decision', es: 'decisión' },
  'review.ia.kind.prediction': { fr: 'prédiction', en: 'prediction', es: 'predicción' },
  'review.ia.kind.question': {
    fr: 'question ouverte',
    en: 'open question',
    es: 'pregunta abierta',
  },
} as const satisfies Texts;
