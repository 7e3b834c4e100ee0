// Learning from a drawing.

import type { Texts } from '#contract/texts/languages.ts';

/**
 * Supplies the words for an exercise in which the user fills a drawing's gaps from memory,
 * compares the answers, and may then turn the labels into flashcards. Keys under guided.recall
 * serve the exercise itself; the other guided keys report what became of the flashcards. The table
 * is data in the same three languages as its neighbours, and callers fill its slots: with ok 3 and
 * total 5, the score reads "3 of 5 found".
 */
export const RECALL_TEXTS = {
  'visuals.guided.recall.title': {
    fr: 'Refais de mémoire',
    en: 'Redraw from memory',
    es: 'Rehazlo de memoria',
  },
  'visuals.guided.recall.hint': {
    fr: "Écris de mémoire ce qui manquait au schéma, puis compare. Rien n'est enregistré tant que tu ne crées pas les flashcards.",
    en: 'Write from memory what was missing, then compare. Nothing is saved until you create the flashcards.',
    es: 'Escribe de memoria lo que faltaba en el esquema y compara. No se guarda nada hasta que crees las tarjetas.',
  },
  'visuals.guided.recall.fields': {
    fr: 'Trous du schéma',
    en: 'Gaps of the drawing',
    es: 'Huecos del esquema',
  },
  'visuals.guided.recall.placeholder': { fr: 'Ta réponse', en: 'Your answer', es: 'Tu respuesta' },
  'visuals.guided.recall.compare': { fr: 'Comparer', en: 'Compare', es: 'Comparar' },
  'visuals.guided.recall.right': { fr: 'Juste', en: 'Right', es: 'Correcto' },
  'visuals.guided.recall.wrong': { fr: 'À revoir :', en: 'To review:', es: 'Por repasar:' },
  'visuals.guided.recall.score': {
    fr: '{{ok}} sur {{total}} retrouvés',
    en: '{{ok}} of {{total}} found',
    es: '{{ok}} de {{total}} recordados',
  },
  'visuals.guided.created': {
    fr: '{{n}} flashcards créées.',
    en: '{{n}} flashcards created.',
    es: '{{n}} tarjetas creadas.',
  },
  'visuals.guided.exists': {
    fr: 'Déjà dans tes flashcards',
    en: 'Already among your flashcards',
    es: 'Ya están en tus tarjetas',
  },
  'visuals.guided.review': { fr: 'Réviser', en: 'Review', es: 'Repasar' },
  'visuals.guided.previousDeck': {
    fr: "L'ancien deck de ce schéma reste dans tes flashcards, tel quel, avec sa progression.",
    en: 'The earlier deck of this drawing stays among your flashcards as it is, with its progress.',
    es: 'El mazo anterior de este esquema sigue en tus tarjetas tal cual, con su progreso.',
  },
  'visuals.guided.failed': {
    fr: "Les flashcards n'ont pas pu être enregistrées.",
    en: 'The flashcards could not be saved.',
    es: 'No se pudieron guardar las tarjetas.',
  },
  'visuals.guided.failedSub': {
    fr: "Le stockage de cet appareil est peut-être plein : rien n'a été créé.",
    en: 'The storage of this device may be full: nothing was created.',
    es: 'Puede que el almacenamiento de este dispositivo esté lleno: no se ha creado nada.',
  },
  'visuals.guided.nothing': {
    fr: "Ce schéma n'a aucun libellé à retenir.",
    en: 'This drawing has no label to remember.',
    es: 'Este esquema no tiene ninguna etiqueta que recordar.',
  },
  'visuals.guided.unavailable': {
    fr: "Le mode guidé n'est pas disponible ici.",
    en: 'Guided recall is not available here.',
    es: 'El modo guiado no está disponible aquí.',
  },
} as const satisfies Texts;
