// What the cards say that a universe may begin with.

import type { Texts } from '#contract/texts/languages.ts';

/**
 * Holds the small texts shown inside cards: units, legends, empty states, button names and the
 * messages that follow creating a decision. Keys start with dashmod, then the card, then the role
 * of the text, and the one-line descriptions of such cards sit under the same prefix in
 * WIDGET_TEXTS, so one card draws on two tables. Nothing here counts or chooses; the code that
 * shows a card picks the key that fits its state and supplies {{n}}. For a model last used 12 days
 * ago, dashmod.firmware.since gives "Left for 12d", while never and today are separate keys
 * without a number.
 */
export const MODULE_TEXTS = {
  'dashmod.list.more': { fr: '+ {{n}} de plus', en: '+ {{n}} more', es: '+ {{n}} más' },
  'dashmod.questions.unit': { fr: 'questions', en: 'questions', es: 'preguntas' },
  'dashmod.theses.unit': { fr: 'thèses', en: 'theses', es: 'tesis' },
  'dashmod.ideas.unit': { fr: 'idées', en: 'ideas', es: 'ideas' },
  'dashmod.drafts.unit': { fr: 'en cours', en: 'in progress', es: 'en curso' },
  'dashmod.journal.unit': { fr: 'entrées', en: 'entries', es: 'entradas' },
  'dashmod.capture.unit': { fr: 'à trier', en: 'to sort', es: 'por ordenar' },
  'dashmod.decisions.new': {
    fr: 'Noter une décision',
    en: 'Write a decision down',
    es: 'Anotar una decisión',
  },
  'dashmod.decisions.untitled': {
    fr: 'Nouvelle décision',
    en: 'New decision',
    es: 'Nueva decisión',
  },
  'dashmod.decisions.created': {
    fr: 'Décision créée. Complète-la pendant que tu t’en souviens.',
    en: 'Decision created. Fill it in while you remember.',
    es: 'Decisión creada. Complétala mientras la recuerdas.',
  },
  'dashmod.decisions.failed': {
    fr: 'La décision n’a pas pu être créée. Rien n’a été écrit.',
    en: 'The decision could not be created. Nothing was written.',
    es: 'No se pudo crear la decisión. No se escribió nada.',
  },
  'dashmod.decisions.unit': {
    fr: 'dont {{n}} jugées depuis',
    en: '{{n}} judged since',
    es: '{{n}} juzgadas desde entonces',
  },
  'dashmod.decisions.unitOne': {
    fr: 'dont {{n}} jugée depuis',
    en: '{{n}} judged since',
    es: '{{n}} juzgada desde entonces',
  },
  'dashmod.decisions.noRange': { fr: 'sans fourchette', en: 'no range', es: 'sin rango' },
  'dashmod.decisions.legend.right': { fr: 'juste', en: 'right', es: 'acertada' },
  'dashmod.decisions.legend.wrong': { fr: 'faux', en: 'wrong', es: 'errónea' },
  'dashmod.decisions.legend.revisit': { fr: 'à revoir', en: 'to revisit', es: 'por revisar' },
  'dashmod.decisions.legend.open': { fr: 'à juger', en: 'to judge', es: 'por juzgar' },
  'dashmod.decisions.legend.range': { fr: 'confiance', en: 'confidence', es: 'confianza' },
  'dashmod.firmware.never': { fr: 'Jamais utilisé', en: 'Never used', es: 'Nunca usado' },
  'dashmod.firmware.today': { fr: 'Utilisé aujourd’hui', en: 'Used today', es: 'Usado hoy' },
  'dashmod.firmware.since': {
    fr: 'Laissé depuis {{n}} j',
    en: 'Left for {{n}}d',
    es: 'Sin usar desde hace {{n}} d',
  },
  'dashmod.firmware.apply': { fr: 'Appliquer', en: 'Apply', es: 'Aplicar' },
  'dashmod.firmware.short.inversion': { fr: 'Inversion', en: 'Inversion', es: 'Inversión' },
  'dashmod.firmware.short.first-principles': {
    fr: 'Principes',
    en: 'Principles',
    es: 'Principios',
  },
  'dashmod.firmware.short.circle-of-competence': {
    fr: 'Compétence',
    en: 'Competence',
    es: 'Competencia',
  },
  'dashmod.firmware.short.second-order': { fr: '2e ordre', en: '2nd order', es: '2.º orden' },
  'dashmod.firmware.short.antifragile': { fr: 'Antifragile', en: 'Antifragile', es: 'Antifrágil' },
  'dashmod.firmware.short.bayes': { fr: 'Bayes', en: 'Bayes', es: 'Bayes' },
  'dashmod.firmware.short.cout-opportunite': {
    fr: 'Opportunité',
    en: 'Opportunity',
    es: 'Oportunidad',
  },
  'dashmod.firmware.short.pareto': { fr: 'Pareto', en: 'Pareto', es: 'Pareto' },
  'dashmod.projects.noNext': {
    fr: 'Rien à cocher encore',
    en: 'Nothing to tick yet',
    es: 'Nada que marcar todavía',
  },
  'dashmod.projects.allDone': { fr: 'Tout est coché', en: 'All ticked', es: 'Todo marcado' },
  'dashmod.reading.noProgress': { fr: 'pas encore lu', en: 'not read yet', es: 'sin leer todavía' },
  'dashmod.reading.ideas': { fr: '{{n}} idées', en: '{{n}} ideas', es: '{{n}} ideas' },
  'dashmod.graph.unit': { fr: 'notes-ponts', en: 'bridge notes', es: 'notas puente' },
  'dashmod.graph.domains': { fr: '{{n}} domaines', en: '{{n}} domains', es: '{{n}} dominios' },
  'dashmod.atomq.unit': { fr: 'en attente', en: 'waiting', es: 'en espera' },
  'dashmod.atomq.action': {
    fr: 'Analyser le premier',
    en: 'Analyse the first',
    es: 'Analizar el primero',
  },
} as const satisfies Texts;
