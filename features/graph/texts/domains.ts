// Why a note is thought to belong to a domain.

import type { Texts } from '#contract/texts/languages.ts';

export const DOMAIN_TEXTS = {
  'orphan.evidence.folder': {
    fr: 'dossier « {{folder}} » : {{n}} des {{total}} notes classées de ce dossier appartiennent à ce domaine',
    en: 'folder “{{folder}}”: {{n}} of the {{total}} sorted notes in this folder belong to this domain',
    es: 'carpeta «{{folder}}»: {{n}} de las {{total}} notas clasificadas de esta carpeta pertenecen a este dominio',
  },
  'orphan.evidence.tags': {
    fr: 'tags partagés ({{n}}/{{total}}) : {{tags}}',
    en: 'shared tags ({{n}}/{{total}}): {{tags}}',
    es: 'etiquetas compartidas ({{n}}/{{total}}): {{tags}}',
  },
  'orphan.evidence.lexical': {
    fr: 'mots communs avec le domaine ({{n}}) : {{words}}',
    en: 'words in common with the domain ({{n}}): {{words}}',
    es: 'palabras en común con el dominio ({{n}}): {{words}}',
  },
} as const satisfies Texts;
