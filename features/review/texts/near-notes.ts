// The notes that resemble the one that is read.

import type { Texts } from '#contract/texts/languages.ts';

/**
 * Maps each text key to its wording in French, English and Spanish. `satisfies Texts` checks the
 * shape of the table, while `as const` keeps each key and sentence as a literal type. A name in
 * double braces, such as `{{words}}`, is a slot for a value and must be spelled alike in all three
 * languages. The 90% in `near.percent.tip` is plain text, tied to no constant here, so it must be
 * changed by hand in each language if the threshold moves.
 */
export const NEAR_NOTES_TEXTS = {
  'near.title': { fr: 'Notes proches', en: 'Similar notes', es: 'Notas parecidas' },
  'near.loading': {
    fr: 'Recherche des notes proches…',
    en: 'Looking for similar notes…',
    es: 'Buscando notas parecidas…',
  },
  'near.merge': { fr: 'Fusionner', en: 'Merge', es: 'Fusionar' },
  'near.merge.tip': {
    fr: 'Doublon probable : voir la fusion proposée (rien n’est écrit avant ta validation)',
    en: 'Probably a duplicate: see the proposed merge (nothing is written before you approve it)',
    es: 'Probable duplicado: ver la fusión propuesta (no se escribe nada antes de que la apruebes)',
  },
  'near.percent.tip': {
    fr: 'Compatibilité — la fusion est proposée à partir de 90 %',
    en: 'Likeness — a merge is offered from 90%',
    es: 'Similitud — se propone fusionar a partir del 90 %',
  },
  'near.reason.sameTitle': { fr: 'même titre', en: 'same title', es: 'mismo título' },
  'near.reason.nearTitle': { fr: 'titres proches', en: 'similar titles', es: 'títulos parecidos' },
  'near.reason.title': { fr: 'titre : {{words}}', en: 'title: {{words}}', es: 'título: {{words}}' },
  'near.reason.content': {
    fr: 'contenu : {{words}}',
    en: 'content: {{words}}',
    es: 'contenido: {{words}}',
  },
  'near.reason.links': {
    fr: 'liens communs : {{words}}',
    en: 'shared links: {{words}}',
    es: 'enlaces comunes: {{words}}',
  },
  'near.reason.direct': { fr: 'lien direct', en: 'direct link', es: 'enlace directo' },
} as const satisfies Texts;
