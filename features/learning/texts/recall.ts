// A note recalled from memory, and how the answer was graded.

import type { Texts } from '#contract/texts/languages.ts';

export const RECALL_CARD_TEXTS = {
  'resurface.recall.kind': { fr: 'De mémoire', en: 'From memory', es: 'De memoria' },
  'resurface.recall.meta': {
    fr: 'écrite il y a {{n}}',
    en: 'written {{n}} ago',
    es: 'escrita hace {{n}}',
  },
  'resurface.recall.metaScheduled': {
    fr: 'vue il y a {{n}} j',
    en: 'seen {{n}} d ago',
    es: 'vista hace {{n}} d',
  },
  'resurface.recall.preparing': {
    fr: 'La question se prépare…',
    en: 'The question is on its way…',
    es: 'La pregunta se prepara…',
  },
  'resurface.recall.hintSkip': {
    fr: 'Passer mène à la suite, sans attendre.',
    en: 'Skip moves on, without waiting.',
    es: 'Pasar sigue adelante, sin esperar.',
  },
  'resurface.recall.unavailable': {
    fr: 'Cette note ne peut pas être questionnée : elle est vide, trop courte ou illisible.',
    en: 'This note cannot be asked about: it is empty, too short or unreadable.',
    es: 'No se puede preguntar por esta nota: está vacía, es muy corta o ilegible.',
  },
  'resurface.recall.hintRevealed': {
    fr: 'Agir passe à la suite.',
    en: 'Act moves on.',
    es: 'Actuar sigue adelante.',
  },
  'resurface.recall.templateQuestion': {
    fr: 'Que dit « {{title}} » ?',
    en: 'What does “{{title}}” say?',
    es: '¿Qué dice «{{title}}»?',
  },
  'resurface.recall.placeholder': {
    fr: 'Ce dont tu te souviens, avec tes mots',
    en: 'What you remember, in your own words',
    es: 'Lo que recuerdas, con tus palabras',
  },
  'resurface.recall.submit': { fr: 'Vérifier', en: 'Check', es: 'Comprobar' },
  'resurface.recall.grading': { fr: 'Kivo relit…', en: 'Kivo is reading…', es: 'Kivo lee…' },
  'resurface.recall.dontKnow': {
    fr: 'Je ne sais plus',
    en: 'I don’t remember',
    es: 'No me acuerdo',
  },
  'resurface.recall.selfHint': {
    fr: 'Aucun modèle n’est là pour corriger : tu compareras toi-même.',
    en: 'No model is there to grade: you will compare it yourself.',
    es: 'No hay ningún modelo para corregir: compararás tú.',
  },
  'resurface.recall.hintAnswer': {
    fr: 'Les flèches restent au texte tant que le curseur y est.',
    en: 'The arrow keys belong to the text while the cursor is in it.',
    es: 'Las flechas son del texto mientras el cursor está en él.',
  },
  'resurface.recall.dontKnowSummary': {
    fr: 'Idées à retrouver : {{y}}. Les voici.',
    en: 'Ideas to find again: {{y}}. Here they are.',
    es: 'Ideas por recuperar: {{y}}. Aquí están.',
  },
  'resurface.recall.byKivo': { fr: 'Selon Kivo :', en: 'Kivo says:', es: 'Según Kivo:' },
  'resurface.recall.scoreOne': {
    fr: '{{x}} idée sur {{y}}.',
    en: '{{x}} idea out of {{y}}.',
    es: '{{x}} idea de {{y}}.',
  },
  'resurface.recall.score': {
    fr: '{{x}} idées sur {{y}}.',
    en: '{{x}} ideas out of {{y}}.',
    es: '{{x}} ideas de {{y}}.',
  },
  'resurface.recall.partialCount': {
    fr: 'À moitié : {{n}}.',
    en: 'Half-way: {{n}}.',
    es: 'A medias: {{n}}.',
  },
  'resurface.recall.toFix': { fr: 'À corriger :', en: 'To fix:', es: 'Por corregir:' },
  'resurface.recall.onlyOrders': {
    fr: 'Ta réponse ne contenait que des consignes. Elle compte comme un oubli.',
    en: 'Your answer held only instructions. It counts as forgotten.',
    es: 'Tu respuesta solo contenía instrucciones. Cuenta como olvido.',
  },
  'resurface.recall.verdict.got': { fr: 'Acquis', en: 'Got it', es: 'Sabido' },
  'resurface.recall.verdict.partial': { fr: 'À moitié', en: 'Half-way', es: 'A medias' },
  'resurface.recall.verdict.wrong': { fr: 'À corriger', en: 'To fix', es: 'Por corregir' },
  'resurface.recall.verdict.missed': { fr: 'Oublié', en: 'Forgotten', es: 'Olvidado' },
  'resurface.recall.yourWords': { fr: '« {{quote}} »', en: '“{{quote}}”', es: '«{{quote}}»' },
  'resurface.recall.source': { fr: 'Passage', en: 'Passage', es: 'Pasaje' },
  'resurface.recall.noAi': {
    fr: 'Aucun modèle n’est là pour corriger. Ta réponse est gardée : coche ce qu’elle disait.',
    en: 'No model is there to grade. Your answer is kept: tick what it said.',
    es: 'No hay ningún modelo para corregir. Tu respuesta se guarda: marca lo que decía.',
  },
  'resurface.recall.gradeFailed': {
    fr: 'Kivo n’a pas pu corriger. Ta réponse est gardée : coche ce qu’elle disait.',
    en: 'Kivo could not grade this. Your answer is kept: tick what it said.',
    es: 'Kivo no pudo corregir. Tu respuesta se guarda: marca lo que decía.',
  },
  'resurface.recall.selfCheck': {
    fr: 'De quoi te souvenais-tu ?',
    en: 'What did you remember?',
    es: '¿Qué recordabas?',
  },
  'resurface.recall.remembered': {
    fr: 'Je m’en souvenais',
    en: 'I remembered',
    es: 'Lo recordaba',
  },
  'resurface.recall.again': { fr: 'À revoir', en: 'Ask me again', es: 'Otra vez' },
  'resurface.recall.yourAnswer': { fr: 'Ta réponse', en: 'Your answer', es: 'Tu respuesta' },
  'resurface.recall.returnOne': {
    fr: 'La question revient demain ({{date}}).',
    en: 'The question returns tomorrow ({{date}}).',
    es: 'La pregunta vuelve mañana ({{date}}).',
  },
  'resurface.recall.returnMany': {
    fr: 'La question revient dans {{n}} jours ({{date}}).',
    en: 'The question returns in {{n}} days ({{date}}).',
    es: 'La pregunta vuelve en {{n}} días ({{date}}).',
  },
  'resurface.recall.open': { fr: 'Ouvrir la note', en: 'Open the note', es: 'Abrir la nota' },
  'resurface.recall.resolved.remembered': { fr: 'Retenue.', en: 'Remembered.', es: 'Recordada.' },
  'resurface.recall.resolved.againSoon': {
    fr: 'Elle revient dans quelques jours.',
    en: 'It comes back in a few days.',
    es: 'Vuelve en unos días.',
  },
  'resurface.recall.resolved.againLast': {
    fr: 'Relis-la quand tu voudras.',
    en: 'Reread it whenever you like.',
    es: 'Reléela cuando quieras.',
  },
} as const satisfies Texts;
