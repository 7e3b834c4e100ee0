// The Council: what it answers when something fails, and the view of its readings.

import type { Texts } from '#contract/texts/languages.ts';

/**
 * Names in double braces are slots for values, and each must be spelt the same in all three
 * languages: the type sees only strings, so a slot renamed in one language still compiles. With
 * done 2, total 3 and failed 1, `council.partial` reads "2 of 3 readings — 1 failed."; its two
 * closing line breaks set it apart as a paragraph from text placed after it. Several other
 * messages write the number three out, so a change in the number of readings means rewording them
 * in each language. `council.error.readings` promises that nothing was saved, which binds whatever
 * code shows it.
 */
export const COUNCIL_TEXTS = {
  'council.underWay': {
    fr: 'Trois lectures en cours — {{names}}…',
    en: 'Three readings under way — {{names}}…',
    es: 'Tres lecturas en curso — {{names}}…',
  },
  'council.error.noModel': {
    fr: 'Aucun modèle mental applicable n’a pu être déterminé pour cette question.',
    en: 'No mental model could be found that applies to this question.',
    es: 'No se ha podido determinar ningún modelo mental aplicable a esta pregunta.',
  },
  'council.partial': {
    fr: '{{done}} lecture(s) sur {{total}} — {{failed}} en échec.\n\n',
    en: '{{done}} of {{total}} readings — {{failed}} failed.\n\n',
    es: '{{done}} lectura(s) de {{total}}: {{failed}} con error.\n\n',
  },
  'council.error.readings': {
    fr: 'Les trois lectures ont échoué. Réessaie — rien n’a été enregistré.',
    en: 'All three readings failed. Try again — nothing was saved.',
    es: 'Las tres lecturas han fallado. Inténtalo de nuevo: no se ha guardado nada.',
  },
  'council.error.synthesis': {
    fr: 'La synthèse a échoué, mais les lectures sont à l’écran.',
    en: 'The synthesis failed, but the readings are on screen.',
    es: 'La síntesis ha fallado, pero las lecturas están en pantalla.',
  },
  'kivoChat.attach.notInCouncil': {
    fr: 'Le Conseil ne lit pas les documents joints — {{name}} n’entre pas dans ce tour',
    en: 'The Council does not read attached documents — {{name}} is left out of this turn',
    es: 'El Consejo no lee los documentos adjuntos: {{name}} no entra en este turno',
  },
  'firmware.council.submit': { fr: 'Conseil', en: 'Council', es: 'Consejo' },
  'firmware.council.entrySub': {
    fr: 'Ta question lue par 3 modèles mentaux, puis fusionnée',
    en: 'Your question read by 3 mental models, then merged',
    es: 'Tu pregunta leída por 3 modelos mentales y luego fusionada',
  },
  'firmware.council.aria': {
    fr: 'Conseil — lectures croisées',
    en: 'Council — cross readings',
    es: 'Consejo: lecturas cruzadas',
  },
  'firmware.council.back': { fr: 'Retour', en: 'Back', es: 'Volver' },
  'firmware.council.reading': {
    fr: 'Lecture en cours…',
    en: 'Reading in progress…',
    es: 'Lectura en curso…',
  },
  'firmware.council.readError': {
    fr: 'Cette lecture a échoué — les autres restent valides.',
    en: 'This reading failed — the others still stand.',
    es: 'Esta lectura ha fallado: las demás siguen siendo válidas.',
  },
  'firmware.council.readFailed': {
    fr: 'Cette lecture a échoué.',
    en: 'This reading failed.',
    es: 'Esta lectura ha fallado.',
  },
  'firmware.council.saveReading': {
    fr: 'Enregistrer cette lecture',
    en: 'Save this reading',
    es: 'Guardar esta lectura',
  },
  'firmware.council.pendingReadings': {
    fr: 'La synthèse partira dès que les trois lectures seront terminées.',
    en: 'The synthesis starts as soon as the three readings finish.',
    es: 'La síntesis empezará en cuanto terminen las tres lecturas.',
  },
  'firmware.council.fusing': { fr: 'Fusion en cours…', en: 'Merging…', es: 'Fusionando…' },
  'firmware.council.fuseError': {
    fr: 'La fusion a échoué.',
    en: 'The merge failed.',
    es: 'La fusión ha fallado.',
  },
  'firmware.council.synthesis': { fr: 'Synthèse', en: 'Synthesis', es: 'Síntesis' },
  'firmware.council.save': {
    fr: 'Enregistrer dans le vault',
    en: 'Save to vault',
    es: 'Guardar en el vault',
  },
  'firmware.council.saved': {
    fr: 'Enregistré → {{path}}',
    en: 'Saved → {{path}}',
    es: 'Guardado → {{path}}',
  },
  'firmware.council.saveError': {
    fr: 'Enregistrement impossible',
    en: 'Could not save',
    es: 'No se ha podido guardar',
  },
} as const satisfies Texts;
