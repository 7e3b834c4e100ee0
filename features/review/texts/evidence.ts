// What the notes say for and against a question, and a synthesis of them.

import type { Texts } from '#contract/texts/languages.ts';

/**
 * Holds the wording for two result views, arguments for and against a question and a synthesis of
 * notes, from loading to empty, failed or copied. Slot names must stay the same in the three
 * languages, and they differ between the views: the inline failure takes {{msg}} for evidence but
 * {{error}} for the synthesis. Each side has its own empty text, since one can lack arguments
 * while the other has some; noInspect covers the case where no excerpt speaks of the question.
 * With used 3, total 10 and irrelevant 7, inspectLine reads “3 arguments kept from 10 excerpts
 * inspected (7 judged irrelevant).”
 */
export const EVIDENCE_TEXTS = {
  'evidence.dialogAria': {
    fr: 'Arguments pour et contre dans tes notes',
    en: 'Arguments for and against in your notes',
    es: 'Argumentos a favor y en contra en tus notas',
  },
  'evidence.for': { fr: 'Pour', en: 'For', es: 'A favor' },
  'evidence.against': { fr: 'Contre', en: 'Against', es: 'En contra' },
  'evidence.disclaimer': {
    fr: "Aucun jugement automatique — c'est ton appel.",
    en: 'No automatic verdict — it is your call.',
    es: 'Ningún veredicto automático — tú decides.',
  },
  'evidence.loading': {
    fr: 'Recherche + classification…',
    en: 'Searching and sorting…',
    es: 'Buscando y clasificando…',
  },
  'evidence.fail': {
    fr: 'Recherche impossible : {{msg}}',
    en: 'Could not search: {{msg}}',
    es: 'No se ha podido buscar: {{msg}}',
  },
  'evidence.errorToast': {
    fr: 'La recherche d’arguments a échoué',
    en: 'Looking for arguments failed',
    es: 'Ha fallado la búsqueda de argumentos',
  },
  'evidence.emptyFor': {
    fr: 'Aucun argument pour trouvé.',
    en: 'No argument for was found.',
    es: 'No se ha encontrado ningún argumento a favor.',
  },
  'evidence.emptyAgainst': {
    fr: 'Aucun argument contre trouvé.',
    en: 'No argument against was found.',
    es: 'No se ha encontrado ningún argumento en contra.',
  },
  'evidence.noInspect': {
    fr: 'Aucun extrait de tes notes n’en parle.',
    en: 'No excerpt of your notes speaks of it.',
    es: 'Ningún extracto de tus notas habla de ello.',
  },
  'evidence.inspectLine': {
    fr: '{{used}} arguments retenus sur {{total}} extraits inspectés ({{irrelevant}} jugés non pertinents).',
    en: '{{used}} arguments kept from {{total}} excerpts inspected ({{irrelevant}} judged irrelevant).',
    es: '{{used}} argumentos de {{total}} extractos revisados ({{irrelevant}} no pertinentes).',
  },
  'synthResults.dialogAria': {
    fr: 'Synthèse de tes notes',
    en: 'Synthesis of your notes',
    es: 'Síntesis de tus notas',
  },
  'synthResults.copy': { fr: 'Copier', en: 'Copy', es: 'Copiar' },
  'synthResults.copyTitle': {
    fr: 'Copier la synthèse',
    en: 'Copy the synthesis',
    es: 'Copiar la síntesis',
  },
  'synthResults.task': {
    fr: 'Synthèse cross-source',
    en: 'Cross-source synthesis',
    es: 'Síntesis de varias fuentes',
  },
  'synthResults.loading': {
    fr: 'Lecture de tes notes…',
    en: 'Reading your notes…',
    es: 'Leyendo tus notas…',
  },
  'synthResults.sourcesHeading': { fr: 'Sources', en: 'Sources', es: 'Fuentes' },
  'synthResults.sourcesCount': {
    fr: '{{shown}} affichées sur {{total}}',
    en: '{{shown}} shown of {{total}}',
    es: '{{shown}} de {{total}}',
  },
  'synthResults.error': {
    fr: 'Synthèse impossible : {{error}}',
    en: 'No synthesis: {{error}}',
    es: 'Sin síntesis: {{error}}',
  },
  'synthResults.errorToast': {
    fr: 'La synthèse a échoué',
    en: 'The synthesis failed',
    es: 'La síntesis ha fallado',
  },
  'synthResults.empty.noSources': {
    fr: 'Aucune de tes notes n’en parle.',
    en: 'None of your notes speaks of it.',
    es: 'Ninguna de tus notas habla de ello.',
  },
  'synthResults.empty.noMarkdown': {
    fr: 'Le modèle n’a rien écrit. Les sources trouvées sont à côté.',
    en: 'The model wrote nothing. The sources found stand beside.',
    es: 'El modelo no ha escrito nada. Las fuentes encontradas están al lado.',
  },
  'synthResults.copyNothing.title': {
    fr: 'Rien à copier',
    en: 'Nothing to copy',
    es: 'Nada que copiar',
  },
  'synthResults.copyNothing.sub': {
    fr: 'La synthèse n’est pas encore écrite.',
    en: 'The synthesis is not written yet.',
    es: 'La síntesis aún no está escrita.',
  },
  'synthResults.copied.title': {
    fr: 'Synthèse copiée',
    en: 'Synthesis copied',
    es: 'Síntesis copiada',
  },
  'synthResults.copied.sub': {
    fr: '{{n}} caractères',
    en: '{{n}} characters',
    es: '{{n}} caracteres',
  },
  'synthResults.copyFailed.title': {
    fr: 'Copie impossible',
    en: 'Could not copy',
    es: 'No se ha podido copiar',
  },
} as const satisfies Texts;
