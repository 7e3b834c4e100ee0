// Web research.

import type { Texts } from '#contract/texts/languages.ts';

export const CRAWLER_TEXTS = {
  'crawler.atomize.label.extract': { fr: 'Extrait', en: 'Extract', es: 'Extracto' },
  'crawler.atomize.label.source': { fr: 'Source', en: 'Source', es: 'Fuente' },
  'crawler.atomize.label.query': { fr: 'Requête', en: 'Query', es: 'Consulta' },
  'crawler.atomize.label.score': {
    fr: 'Score lexical',
    en: 'Lexical score',
    es: 'Puntuación léxica',
  },
  'crawler.toast.atomized': {
    fr: '{{notes}} note(s) créée(s) dans {{folder}}',
    en: '{{notes}} note(s) created in {{folder}}',
    es: '{{notes}} nota(s) creada(s) en {{folder}}',
  },
} as const satisfies Texts;
