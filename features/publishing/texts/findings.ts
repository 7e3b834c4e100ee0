// What of a private note was found in a site, in a line.

import type { Texts } from '#contract/texts/languages.ts';

export const FINDING_TEXTS = {
  'publish.finding': {
    fr: 'Contenu non publié détecté ({{place}} ; {{what}})',
    en: 'Unpublished content found ({{place}}; {{what}})',
    es: 'Contenido no publicado detectado ({{place}}; {{what}})',
  },
  'publish.finding.title': { fr: 'titre', en: 'title', es: 'título' },
  'publish.finding.path': { fr: 'chemin', en: 'path', es: 'ruta' },
  'publish.finding.passage': {
    fr: 'passage de {{n}} mots',
    en: 'passage of {{n}} words',
    es: 'pasaje de {{n}} palabras',
  },
} as const satisfies Texts;
