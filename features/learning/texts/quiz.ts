// Quizzes: as cards in notes, while they are taken, and the form for a question of one's own.

import type { Texts } from '#contract/texts/languages.ts';

export const QUIZ_TEXTS = {
  'quiz.card.tag': { fr: 'Quiz', en: 'Quiz', es: 'Cuestionario' },
  'quiz.card.count.one': { fr: '{{n}} question', en: '{{n}} question', es: '{{n}} pregunta' },
  'quiz.card.count.many': { fr: '{{n}} questions', en: '{{n}} questions', es: '{{n}} preguntas' },
  'quiz.card.run': { fr: 'Faire le quiz', en: 'Take the quiz', es: 'Hacer el cuestionario' },
  'quiz.card.add.absent': {
    fr: 'Ajouter à mes révisions',
    en: 'Add to my reviews',
    es: 'Añadir a mis repasos',
  },
  'quiz.card.add.outdated': {
    fr: 'Mettre mes révisions à jour',
    en: 'Update my reviews',
    es: 'Actualizar mis repasos',
  },
  'quiz.card.add.synced': { fr: 'Réviser', en: 'Review', es: 'Repasar' },
  'quiz.card.status.outdated': {
    fr: 'Modifié depuis tes révisions',
    en: 'Edited since your reviews',
    es: 'Modificado desde tus repasos',
  },
  'quiz.card.status.synced': {
    fr: 'Dans tes révisions',
    en: 'In your reviews',
    es: 'En tus repasos',
  },
  'quiz.card.added': {
    fr: 'Questions ajoutées à tes révisions : {{n}}',
    en: 'Questions added to your reviews: {{n}}',
    es: 'Preguntas añadidas a tus repasos: {{n}}',
  },
  'quiz.card.updated': {
    fr: 'Tes révisions suivent la note',
    en: 'Your reviews follow the note',
    es: 'Tus repasos siguen la nota',
  },
  'quiz.card.syncFailed': {
    fr: 'Ce quiz n’a pas pu rejoindre tes révisions. La note, elle, est intacte : réessaie.',
    en: 'This quiz could not join your reviews. The note itself is intact: try again.',
    es: 'Este cuestionario no pudo unirse a tus repasos. La nota está intacta: inténtalo de nuevo.',
  },
  'quiz.none': {
    fr: 'Cette note n’a pas de quiz à faire.',
    en: 'This note has no quiz to take.',
    es: 'Esta nota no tiene ningún cuestionario.',
  },
  'quiz.none.sub': {
    fr: 'Tu peux écrire une question dans « Réviser les cartes », avec le bouton +.',
    en: 'You can write a question in “Review flashcards”, with the + button.',
    es: 'Puedes escribir una pregunta en «Repasar las tarjetas», con el botón +.',
  },
  'quiz.card.invalid': {
    fr: 'À corriger, ligne {{line}}.',
    en: 'To fix, line {{line}}.',
    es: 'Por corregir, línea {{line}}.',
  },
  'quiz.error.empty': {
    fr: 'Il n’y a pas encore de question.',
    en: 'There is no question yet.',
    es: 'Todavía no hay preguntas.',
  },
  'quiz.error.json-invalid': {
    fr: 'Ce JSON ne peut pas être lu.',
    en: 'This JSON cannot be read.',
    es: 'Este JSON no se puede leer.',
  },
  'quiz.error.json-shape': {
    fr: 'Ce JSON ne contient pas de liste de questions.',
    en: 'This JSON holds no list of questions.',
    es: 'Este JSON no contiene una lista de preguntas.',
  },
  'quiz.error.option-before-question': {
    fr: 'Une réponse vient avant toute question.',
    en: 'An answer comes before any question.',
    es: 'Una respuesta aparece antes de cualquier pregunta.',
  },
  'quiz.error.explanation-before-question': {
    fr: 'Une explication vient avant toute question.',
    en: 'An explanation comes before any question.',
    es: 'Una explicación aparece antes de cualquier pregunta.',
  },
  'quiz.error.option-after-explanation': {
    fr: 'Une réponse suit l’explication : place-la avant.',
    en: 'An answer follows the explanation: put it before.',
    es: 'Una respuesta sigue a la explicación: ponla antes.',
  },
  'quiz.error.unexpected-line': {
    fr: 'Cette ligne n’est ni une question, ni une réponse, ni une explication.',
    en: 'This line is no question, answer or explanation.',
    es: 'Esta línea no es ni pregunta, ni respuesta, ni explicación.',
  },
  'quiz.error.empty-question': {
    fr: 'La question est vide.',
    en: 'The question is empty.',
    es: 'La pregunta está vacía.',
  },
  'quiz.error.empty-option': {
    fr: 'Une réponse est vide.',
    en: 'An answer is empty.',
    es: 'Una respuesta está vacía.',
  },
  'quiz.error.too-few-options': {
    fr: 'Il faut au moins deux réponses.',
    en: 'At least two answers are needed.',
    es: 'Hacen falta al menos dos respuestas.',
  },
  'quiz.error.too-many-options': {
    fr: 'Dix réponses au plus.',
    en: 'Ten answers at most.',
    es: 'Diez respuestas como máximo.',
  },
  'quiz.error.no-correct-option': {
    fr: 'Aucune réponse n’est cochée comme juste.',
    en: 'No answer is ticked as right.',
    es: 'Ninguna respuesta está marcada como correcta.',
  },
  'quiz.error.too-many-questions': {
    fr: 'Cent questions au plus.',
    en: 'A hundred questions at most.',
    es: 'Cien preguntas como máximo.',
  },
  'quiz.error.too-long': {
    fr: 'Ce texte est trop long.',
    en: 'This text is too long.',
    es: 'Este texto es demasiado largo.',
  },

  'quiz.review.pickOne': {
    fr: 'Choisis la bonne réponse',
    en: 'Choose the right answer',
    es: 'Elige la respuesta correcta',
  },
  'quiz.review.pickMany': {
    fr: 'Plusieurs réponses sont justes : choisis-les toutes.',
    en: 'Several answers are right: choose them all.',
    es: 'Varias respuestas son correctas: elígelas todas.',
  },
  'quiz.review.submit': { fr: 'Valider', en: 'Check', es: 'Comprobar' },
  'quiz.review.right': { fr: 'Juste', en: 'Right', es: 'Correcto' },
  'quiz.review.wrong': { fr: 'Pas cette fois', en: 'Not this time', es: 'Esta vez no' },
  'quiz.review.progress': {
    fr: 'Question {{n}} sur {{total}}',
    en: 'Question {{n}} of {{total}}',
    es: 'Pregunta {{n}} de {{total}}',
  },
  'quiz.review.next': { fr: 'Question suivante', en: 'Next question', es: 'Siguiente pregunta' },
  'quiz.review.seeScore': { fr: 'Voir le score', en: 'See the score', es: 'Ver el resultado' },
  'quiz.summary.title': { fr: 'Quiz terminé', en: 'Quiz finished', es: 'Cuestionario terminado' },
  'quiz.summary.perfect': {
    fr: 'Toutes les réponses sont justes',
    en: 'Every answer is right',
    es: 'Todas las respuestas son correctas',
  },
  'quiz.summary.missed': {
    fr: 'Réponses à revoir : {{n}}',
    en: 'Answers to look at again: {{n}}',
    es: 'Respuestas por repasar: {{n}}',
  },
  'quiz.summary.again': {
    fr: 'Refaire le quiz',
    en: 'Take it again',
    es: 'Repetir el cuestionario',
  },
  'quiz.summary.saving': {
    fr: 'Le score s’écrit dans la note…',
    en: 'The score is being written into the note…',
    es: 'El resultado se está escribiendo en la nota…',
  },
  'quiz.summary.saved': {
    fr: 'Score noté dans « {{note}} »',
    en: 'Score saved in “{{note}}”',
    es: 'Resultado guardado en «{{note}}»',
  },
  'quiz.summary.saveFailed': {
    fr: 'Le score n’a pas pu être écrit dans la note. Il compte dans tes révisions.',
    en: 'The score could not be written into the note. It counts in your reviews.',
    es: 'El resultado no se pudo escribir en la nota. Cuenta en tus repasos.',
  },

  'quiz.form.menu.fromNotes': {
    fr: 'Créer des cartes depuis tes notes',
    en: 'Make cards from your notes',
    es: 'Crear tarjetas desde tus notas',
  },
  'quiz.form.menu.mcq': {
    fr: 'Écrire une question à choix',
    en: 'Write a multiple-choice question',
    es: 'Escribir una pregunta de opciones',
  },
  'quiz.form.title': { fr: 'Nouvelle question', en: 'New question', es: 'Nueva pregunta' },
  'quiz.form.note': { fr: 'Note', en: 'Note', es: 'Nota' },
  'quiz.form.notePlaceholder': {
    fr: 'Où ranger la question',
    en: 'Where the question goes',
    es: 'Dónde guardar la pregunta',
  },
  'quiz.form.question': { fr: 'Question', en: 'Question', es: 'Pregunta' },
  'quiz.form.options': {
    fr: 'Réponses : coche les justes',
    en: 'Answers: tick the right ones',
    es: 'Respuestas: marca las correctas',
  },
  'quiz.form.optionPlaceholder': { fr: 'Réponse {{n}}', en: 'Answer {{n}}', es: 'Respuesta {{n}}' },
  'quiz.form.right': { fr: 'Réponse juste', en: 'Right answer', es: 'Respuesta correcta' },
  'quiz.form.rightAria': {
    fr: 'La réponse {{n}} est juste',
    en: 'Answer {{n}} is right',
    es: 'La respuesta {{n}} es correcta',
  },
  'quiz.form.addOption': {
    fr: 'Ajouter une réponse',
    en: 'Add an answer',
    es: 'Añadir una respuesta',
  },
  'quiz.form.removeOption': {
    fr: 'Retirer cette réponse',
    en: 'Remove this answer',
    es: 'Quitar esta respuesta',
  },
  'quiz.form.explanation': {
    fr: 'Explication (facultatif)',
    en: 'Explanation (optional)',
    es: 'Explicación (opcional)',
  },
  'quiz.form.submit': {
    fr: 'Ajouter la question',
    en: 'Add the question',
    es: 'Añadir la pregunta',
  },
  'quiz.form.added': {
    fr: 'Question ajoutée à « {{note}} »',
    en: 'Question added to “{{note}}”',
    es: 'Pregunta añadida a «{{note}}»',
  },
  'quiz.form.notesFailed': {
    fr: 'Tes notes n’ont pas pu être lues.',
    en: 'Your notes could not be read.',
    es: 'No se pudieron leer tus notas.',
  },
  'quiz.form.pickNote': {
    fr: 'Choisis la note qui garde la question.',
    en: 'Choose the note that keeps the question.',
    es: 'Elige la nota que guarda la pregunta.',
  },
  'quiz.form.noteMissing': {
    fr: 'Cette note n’existe plus. Choisis-en une autre.',
    en: 'This note is gone. Choose another.',
    es: 'Esta nota ya no existe. Elige otra.',
  },
  'quiz.form.writeFailed': {
    fr: 'La question n’a pas été écrite : la note n’a pas pu être lue, ou vient de changer. Réessaie.',
    en: 'The question was not written: the note could not be read, or has just changed. Try again.',
    es: 'La pregunta no se escribió: la nota no se pudo leer o acaba de cambiar. Inténtalo de nuevo.',
  },
} as const satisfies Texts;
