// The panel that finds what several notes have in common.

import type { Texts } from '#contract/texts/languages.ts';

export const SYNTHESIS_TEXTS = {
  'synth.dialogAria': { fr: 'Synthèse', en: 'Synthesis', es: 'Síntesis' },
  'synth.tag': { fr: 'Synthèse', en: 'Synthesis', es: 'Síntesis' },
  'synth.sourcesHeading': { fr: 'Notes sources', en: 'Source notes', es: 'Notas de origen' },
  'synth.anglePlaceholder': {
    fr: 'Angle / question optionnel pour orienter la synthèse…',
    en: 'Optional angle / question to steer the synthesis…',
    es: 'Ángulo o pregunta opcional para orientar la síntesis…',
  },
  'synth.hint': {
    fr: '{{mod}}↵ pour synthétiser · sortie en Template Note Riche',
    en: '{{mod}}↵ to synthesize · Template Note Riche output',
    es: '{{mod}}↵ para sintetizar · salida en Template Note Riche',
  },
  'synth.findLatent': {
    fr: 'Trouver la notion latente',
    en: 'Find the latent notion',
    es: 'Encontrar la noción latente',
  },
  'synth.clone': {
    fr: "Cloner dans l'univers",
    en: 'Clone into your universe',
    es: 'Clonar en tu universo',
  },
  'synth.copyMd': {
    fr: 'Copier le markdown',
    en: 'Copy the markdown',
    es: 'Copiar el markdown',
  },
  'synth.redo': { fr: 'Re-synthétiser', en: 'Re-synthesize', es: 'Volver a sintetizar' },
  'synth.fab.label': { fr: 'Synthétiser', en: 'Synthesize', es: 'Sintetizar' },
  'synth.status.needTwo': {
    fr: 'Sélectionne ≥2 notes (shift+click)',
    en: 'Select ≥2 notes (shift+click)',
    es: 'Selecciona ≥2 notas (shift+clic)',
  },
  'synth.status.noIpc': { fr: 'IPC indisponible', en: 'IPC unavailable', es: 'IPC no disponible' },
  'synth.status.reading': {
    fr: 'Lecture des notes…',
    en: 'Reading the notes…',
    es: 'Leyendo las notas…',
  },
  'synth.status.llmRunning': {
    fr: 'Synthèse LLM en cours…',
    en: 'LLM synthesis in progress…',
    es: 'Síntesis LLM en curso…',
  },
  'synth.status.streaming': {
    fr: '{{provider}}/{{model}} · streaming…',
    en: '{{provider}}/{{model}} · streaming…',
    es: '{{provider}}/{{model}} · streaming…',
  },
  'synth.status.done': {
    fr: '✓ {{provider}}/{{model}} · {{dt}}s · {{tokens}} tokens',
    en: '✓ {{provider}}/{{model}} · {{dt}}s · {{tokens}} tokens',
    es: '✓ {{provider}}/{{model}} · {{dt}}s · {{tokens}} tokens',
  },
  'synth.status.error': { fr: '✗ {{msg}}', en: '✗ {{msg}}', es: '✗ {{msg}}' },
  'synth.status.copied': { fr: '✓ copié', en: '✓ copied', es: '✓ copiado' },
  'synth.status.copyFailed': {
    fr: '✗ échec de la copie',
    en: '✗ copy failed',
    es: '✗ no se ha podido copiar',
  },
  'synth.status.writing': {
    fr: 'Écriture univers…',
    en: 'Writing to your universe…',
    es: 'Escribiendo en tu universo…',
  },
} as const satisfies Texts;
