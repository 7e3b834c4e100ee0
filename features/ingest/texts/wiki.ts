// The layer of pages that are compiled from the vault.

import type { Texts } from '#contract/texts/languages.ts';

export const WIKI_TEXTS = {
  'wiki.enable': {
    fr: 'Activer la couche compilée du vault',
    en: 'Enable the compiled vault layer',
    es: 'Activar la capa compilada del vault',
  },
  'wiki.enableDesc': {
    fr: 'Expérimental. Orvane tient dans _wiki/ des pages tirées de tes notes : une par famille, une par notion très liée. Ton modèle les résume en une phrase.',
    en: 'Experimental. Orvane keeps pages in _wiki/ that are drawn from your notes: one for each family, one for each much-linked notion. Your model sums them up in a sentence.',
    es: 'Experimental. Orvane mantiene en _wiki/ páginas sacadas de tus notas: una por familia, una por noción muy enlazada. Tu modelo las resume en una frase.',
  },
  'wiki.lint.message.orphan': {
    fr: '0 lien — relier ou archiver',
    en: '0 links — link or archive',
    es: '0 enlaces — enlazar o archivar',
  },
  'wiki.lint.message.tension': {
    fr: 'contradiction non résolue',
    en: 'unresolved contradiction',
    es: 'contradicción sin resolver',
  },
  'wiki.lint.message.missing': {
    fr: '« {{target}} » référencé par {{n}} notes sans note cible — créer la note',
    en: '“{{target}}” referenced by {{n}} notes without a target note — create the note',
    es: '«{{target}}» citado por {{n}} notas sin nota de destino — crear la nota',
  },
  'wiki.lint.message.stale': {
    fr: 'page « {{title}} » ({{id}}) — résumé absent ou périmé, recompiler',
    en: 'page “{{title}}” ({{id}}) — summary missing or out of date, recompile',
    es: 'página «{{title}}» ({{id}}) — resumen ausente u obsoleto, recompilar',
  },
  'wiki.lint.message.crossref': {
    fr: '« {{a}} » ↔ « {{b}} » — {{n}} liens entre familles, aucune cross-ref (recompiler)',
    en: '“{{a}}” ↔ “{{b}}” — {{n}} links between families, no cross-ref (recompile)',
    es: '«{{a}}» ↔ «{{b}}» — {{n}} enlaces entre familias, ninguna referencia cruzada (recompilar)',
  },
} as const satisfies Texts;
