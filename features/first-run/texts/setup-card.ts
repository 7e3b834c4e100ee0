// The card that leads through the first steps.

import type { Texts } from '#contract/texts/languages.ts';

/**
 * Holds the wording of a checklist of four steps, with separate, fuller `.aria` sentences beside
 * the short visible labels. The `pip` sentence is a frame for two other texts: a step label fits
 * `{{step}}` and the done or to-do word fits `{{state}}`, giving "Add a first document: to do".
 * The state words therefore stay in lower case and without a full stop. In the count, `{{n}}` is
 * the steps done and `{{total}}` all of them, so 2 and 4 read "2 of 4 steps done"; both markers
 * must survive in every language.
 */
export const SETUP_CARD_TEXTS = {
  'setupCard.title': { fr: 'Premiers pas', en: 'First steps', es: 'Primeros pasos' },
  'setupCard.count.aria': {
    fr: '{{n}} étapes faites sur {{total}}',
    en: '{{n}} of {{total}} steps done',
    es: '{{n}} de {{total}} pasos hechos',
  },
  'setupCard.dismiss': { fr: 'Masquer', en: 'Hide', es: 'Ocultar' },
  'setupCard.dismiss.aria': {
    fr: 'Masquer les premiers pas',
    en: 'Hide the first steps',
    es: 'Ocultar los primeros pasos',
  },
  'setupCard.pip.aria': {
    fr: '{{step}} : {{state}}',
    en: '{{step}}: {{state}}',
    es: '{{step}}: {{state}}',
  },
  'setupCard.pip.done': { fr: 'fait', en: 'done', es: 'hecho' },
  'setupCard.pip.todo': { fr: 'à faire', en: 'to do', es: 'por hacer' },
  'setupCard.step.vault': {
    fr: 'Choisir ton univers',
    en: 'Choose your universe',
    es: 'Elegir tu universo',
  },
  'setupCard.step.document': {
    fr: 'Ajouter un premier document',
    en: 'Add a first document',
    es: 'Añadir un primer documento',
  },
  'setupCard.step.kivo': {
    fr: 'Poser une question à Kivo',
    en: 'Ask Kivo a question',
    es: 'Hacer una pregunta a Kivo',
  },
  'setupCard.step.resurface': {
    fr: 'Ouvrir le rituel du jour',
    en: 'Open the daily ritual',
    es: 'Abrir el ritual del día',
  },
} as const satisfies Texts;
