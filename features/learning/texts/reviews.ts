// The flashcards: their decks, a review and its end, and new cards from notes.

import type { Texts } from '#contract/texts/languages.ts';

export const FLASHCARD_TEXTS = {
  'rail.flashcards.label': { fr: 'Cartes', en: 'Flashcards', es: 'Tarjetas' },
  'flashcards.dialog.aria': {
    fr: 'Révision des cartes',
    en: 'Flashcard review',
    es: 'Repaso de tarjetas',
  },
  'flashcards.picker.heading': { fr: 'Tes paquets', en: 'Your decks', es: 'Tus mazos' },
  'flashcards.empty.noDeckCanGenerate': {
    fr: 'Tes cartes apparaîtront ici. Choisis une note, Kivo en tire les questions.',
    en: 'Your cards will appear here. Choose a note, and Kivo draws questions from it.',
    es: 'Tus tarjetas aparecerán aquí. Elige una nota y Kivo saca las preguntas.',
  },
  'flashcards.empty.noDeck': {
    fr: 'Tes cartes apparaîtront ici dès qu’une note contient un quiz.',
    en: 'Your cards will appear here once a note holds a quiz.',
    es: 'Tus tarjetas aparecerán aquí en cuanto una nota contenga un cuestionario.',
  },
  'flashcards.bucket.today.title': { fr: 'Aujourd’hui', en: 'Today', es: 'Hoy' },
  'flashcards.bucket.today.hint': {
    fr: 'Des cartes attendent.',
    en: 'Cards are waiting.',
    es: 'Hay tarjetas esperando.',
  },
  'flashcards.bucket.neglected.title': { fr: 'Délaissés', en: 'Neglected', es: 'Olvidados' },
  'flashcards.bucket.neglected.hint': {
    fr: 'Sans visite depuis deux semaines.',
    en: 'Not opened for two weeks.',
    es: 'Sin abrir desde hace dos semanas.',
  },
  'flashcards.bucket.recent.title': { fr: 'Récents', en: 'Recent', es: 'Recientes' },
  'flashcards.bucket.recent.hint': {
    fr: 'Rien à revoir aujourd’hui.',
    en: 'Nothing due today.',
    es: 'Nada que repasar hoy.',
  },
  'flashcards.deck.due': { fr: '{{n}} à revoir', en: '{{n}} to review', es: '{{n}} por repasar' },
  'flashcards.deck.uptodate': { fr: 'à jour', en: 'up to date', es: 'al día' },
  'flashcards.deck.meta.one': {
    fr: '{{n}} carte · {{pct}} %',
    en: '{{n}} card · {{pct}}%',
    es: '{{n}} tarjeta · {{pct}} %',
  },
  'flashcards.deck.meta.many': {
    fr: '{{n}} cartes · {{pct}} %',
    en: '{{n}} cards · {{pct}}%',
    es: '{{n}} tarjetas · {{pct}} %',
  },
  'flashcards.deck.neverReviewed': { fr: 'jamais', en: 'never', es: 'nunca' },
  'flashcards.deck.lastSession': { fr: '{{rel}}', en: '{{rel}}', es: '{{rel}}' },
  'flashcards.rel.seconds': { fr: '{{n}} s', en: '{{n}} s', es: '{{n}} s' },
  'flashcards.rel.minutes': { fr: '{{n}} min', en: '{{n}} min', es: '{{n}} min' },
  'flashcards.rel.hours': { fr: '{{n}} h', en: '{{n}} h', es: '{{n}} h' },
  'flashcards.rel.days': { fr: '{{n}} j', en: '{{n}} d', es: '{{n}} d' },
  'flashcards.spaced.title': {
    fr: 'Ce qu’on allait oublier revient',
    en: 'What was about to fade comes back',
    es: 'Vuelve lo que ibas a olvidar',
  },
  'flashcards.spaced.sub': {
    fr: 'Cherche la réponse avant de la regarder.',
    en: 'Look for the answer before you see it.',
    es: 'Busca la respuesta antes de mirarla.',
  },
  'flashcards.reveal': { fr: 'Voir la réponse', en: 'Show the answer', es: 'Ver la respuesta' },
  'flashcards.key.space': { fr: 'Espace', en: 'Space', es: 'Espacio' },
  'flashcards.rate.forgot': { fr: 'Oublié', en: 'Forgot', es: 'Olvidada' },
  'flashcards.rate.hard': { fr: 'Difficile', en: 'Hard', es: 'Difícil' },
  'flashcards.rate.correct': { fr: 'Correct', en: 'Good', es: 'Correcta' },
  'flashcards.rate.easy': { fr: 'Facile', en: 'Easy', es: 'Fácil' },
  'flashcards.progress.one': {
    fr: '{{mastered}} sue sur {{total}}',
    en: '{{mastered}} known out of {{total}}',
    es: '{{mastered}} sabida de {{total}}',
  },
  'flashcards.progress.many': {
    fr: '{{mastered}} sues sur {{total}}',
    en: '{{mastered}} known out of {{total}}',
    es: '{{mastered}} sabidas de {{total}}',
  },
  'flashcards.notKept': {
    fr: 'Ce résultat n’est pas enregistré',
    en: 'This result is not saved',
    es: 'Este resultado no se ha guardado',
  },
  'flashcards.notKept.sub': {
    fr: 'Il n’y a plus de place. Libère de l’espace sur le disque : tes résultats seront gardés à la prochaine carte.',
    en: 'There is no room left. Free some disk space: your results are kept with the next card.',
    es: 'No queda sitio. Libera espacio en el disco: tus resultados se guardarán con la próxima tarjeta.',
  },
  'flashcards.summary.bravo': { fr: 'Bravo', en: 'Well done', es: 'Bravo' },
  'flashcards.summary.memorized.one': {
    fr: 'carte mémorisée',
    en: 'card memorised',
    es: 'tarjeta memorizada',
  },
  'flashcards.summary.memorized.many': {
    fr: 'cartes mémorisées',
    en: 'cards memorised',
    es: 'tarjetas memorizadas',
  },
  'flashcards.summary.total.one': {
    fr: '{{n}} réponse en tout',
    en: '{{n}} answer in all',
    es: '{{n}} respuesta en total',
  },
  'flashcards.summary.total.many': {
    fr: '{{n}} réponses en tout',
    en: '{{n}} answers in all',
    es: '{{n}} respuestas en total',
  },
  'flashcards.summary.easy': { fr: 'faciles : {{n}}', en: '{{n}} easy', es: 'fáciles: {{n}}' },
  'flashcards.summary.correct': {
    fr: 'correctes : {{n}}',
    en: '{{n}} good',
    es: 'correctas: {{n}}',
  },
  'flashcards.summary.hard': {
    fr: 'difficiles : {{n}}',
    en: '{{n}} hard',
    es: 'difíciles: {{n}}',
  },
  'flashcards.summary.forgot': {
    fr: 'oubliées : {{n}}',
    en: '{{n}} forgotten',
    es: 'olvidadas: {{n}}',
  },
  'flashcards.summary.xp': { fr: '+{{n}} XP', en: '+{{n}} XP', es: '+{{n}} XP' },
  'flashcards.summary.close': { fr: 'Terminer', en: 'Finish', es: 'Terminar' },
  'flashcards.summary.next': {
    fr: 'Continuer ce paquet',
    en: 'Continue this deck',
    es: 'Seguir con este mazo',
  },
  'flashcards.summary.again': { fr: 'Recommencer', en: 'Start over', es: 'Empezar de nuevo' },
  'flashcards.emptySession.title': {
    fr: 'Rien à revoir ici',
    en: 'Nothing to review here',
    es: 'Nada que repasar aquí',
  },
  'flashcards.emptySession.body': {
    fr: 'Toutes les cartes de ce paquet sont à jour.',
    en: 'All cards of this deck are up to date.',
    es: 'Todas las tarjetas de este mazo están al día.',
  },
  'flashcards.emptySession.hint': {
    fr: 'Elles reviennent le jour où tu commences à les oublier.',
    en: 'They return on the day you begin to forget them.',
    es: 'Vuelven el día en que empiezas a olvidarlas.',
  },
  'flashcards.emptySession.pickAnother': {
    fr: 'Choisir un paquet',
    en: 'Choose a deck',
    es: 'Elegir un mazo',
  },
  'sr.review.scheduled': { fr: 'Elle reviendra', en: 'It will return', es: 'Volverá' },
  'sr.review.today': {
    fr: 'La précédente revient aujourd’hui',
    en: 'The last one returns today',
    es: 'La anterior vuelve hoy',
  },
  'sr.review.minutes': {
    fr: 'La précédente revient dans {{n}} min',
    en: 'The last one returns in {{n}} min',
    es: 'La anterior vuelve en {{n}} min',
  },
  'sr.review.hours': {
    fr: 'La précédente revient dans {{n}} h',
    en: 'The last one returns in {{n}} h',
    es: 'La anterior vuelve en {{n}} h',
  },
  'sr.review.tomorrow': {
    fr: 'La précédente revient demain',
    en: 'The last one returns tomorrow',
    es: 'La anterior vuelve mañana',
  },
  'sr.review.days': {
    fr: 'La précédente revient dans {{n}} jours',
    en: 'The last one returns in {{n}} days',
    es: 'La anterior vuelve en {{n}} días',
  },
  'sr.review.weeks': {
    fr: 'La précédente revient dans {{n}} sem.',
    en: 'The last one returns in {{n}} wk',
    es: 'La anterior vuelve en {{n}} sem.',
  },
  'sr.review.months': {
    fr: 'La précédente revient dans {{n}} mois',
    en: 'The last one returns in {{n}} mo',
    es: 'La anterior vuelve en {{n}} mes(es)',
  },
  'sr.review.years': {
    fr: 'La précédente revient dans {{n}} an(s)',
    en: 'The last one returns in {{n}} yr',
    es: 'La anterior vuelve en {{n}} año(s)',
  },

  'flashcards.add.aria': { fr: 'Ajouter des cartes', en: 'Add cards', es: 'Añadir tarjetas' },
  'flashcards.add.title': {
    fr: 'Ajouter des cartes depuis tes notes',
    en: 'Add cards from your notes',
    es: 'Añadir tarjetas desde tus notas',
  },
  'flashcards.add.tag': { fr: 'Créer des cartes', en: 'Make flashcards', es: 'Crear tarjetas' },
  'flashcards.add.deckTitle': {
    fr: 'Mes notes choisies',
    en: 'My chosen notes',
    es: 'Mis notas elegidas',
  },
  'flashcards.add.searchPlaceholder': {
    fr: 'Chercher une note',
    en: 'Find a note',
    es: 'Buscar una nota',
  },
  'flashcards.add.loading': {
    fr: 'Tes notes arrivent…',
    en: 'Your notes are coming…',
    es: 'Tus notas están llegando…',
  },
  'flashcards.add.loadFailed': {
    fr: 'Tes notes n’ont pas pu être lues.',
    en: 'Your notes could not be read.',
    es: 'No se pudieron leer tus notas.',
  },
  'flashcards.add.noResults': {
    fr: 'Aucune note ne porte ces mots.',
    en: 'No note has these words.',
    es: 'Ninguna nota tiene estas palabras.',
  },
  'flashcards.add.counter.zero': {
    fr: 'Choisis une note',
    en: 'Choose a note',
    es: 'Elige una nota',
  },
  'flashcards.add.counter': {
    fr: 'Notes : {{n}}, {{max}} cartes au plus',
    en: 'Notes: {{n}}, {{max}} cards at most',
    es: 'Notas: {{n}}, {{max}} tarjetas como máximo',
  },
  'flashcards.add.generate': {
    fr: 'Créer les cartes',
    en: 'Make the cards',
    es: 'Crear las tarjetas',
  },
  'flashcards.add.progress': {
    fr: 'Notes lues : {{done}} sur {{total}}',
    en: 'Notes read: {{done}} of {{total}}',
    es: 'Notas leídas: {{done}} de {{total}}',
  },
  'flashcards.add.done': {
    fr: 'Cartes créées : {{n}}',
    en: 'Cards made: {{n}}',
    es: 'Tarjetas creadas: {{n}}',
  },
  'flashcards.add.none': {
    fr: 'Aucune carte à tirer de ces notes',
    en: 'No cards to draw from these notes',
    es: 'No hay tarjetas que sacar de estas notas',
  },
  'flashcards.add.partial': {
    fr: 'Certaines notes n’ont pas donné de cartes : le modèle n’a pas répondu à chaque fois.',
    en: 'Some notes gave no cards: the model did not answer each time.',
    es: 'Algunas notas no dieron tarjetas: el modelo no respondió siempre.',
  },
  'flashcards.add.failed': {
    fr: 'Aucune carte créée',
    en: 'No cards made',
    es: 'No se creó ninguna tarjeta',
  },
  'flashcards.add.notStored': {
    fr: 'Il n’y a plus de place pour tes cartes. Libère de l’espace sur le disque, puis réessaie.',
    en: 'There is no room left for your cards. Free some disk space, then try again.',
    es: 'No queda sitio para tus tarjetas. Libera espacio en el disco e inténtalo de nuevo.',
  },
  'flashcards.add.recovery': {
    fr: 'Tes notes restent choisies : réessaie, ou change de modèle.',
    en: 'Your notes stay chosen: try again, or change the model.',
    es: 'Tus notas siguen elegidas: inténtalo de nuevo o cambia de modelo.',
  },
} as const satisfies Texts;
