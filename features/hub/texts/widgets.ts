// The catalogue of cards: what each is called, what it shows, and for some a word of help.

import type { Texts } from '#contract/texts/languages.ts';

/**
 * Describes the cards a user can choose from, in three languages. A card under dashgrid.w has a
 * label and a desc, and eight of them add a help text that explains where the content comes from.
 * The dashmod entries at the end give only a desc, and the texts used inside those cards are
 * mostly in MODULE_TEXTS under the same prefix. No string here has a placeholder, so each can be
 * shown as it stands. The table only states what cards do; the behaviour it describes lives in the
 * code of the cards.
 */
export const WIDGET_TEXTS = {
  'dashgrid.w.resurface.label': {
    fr: 'Rituel du jour',
    en: 'Today’s ritual',
    es: 'Ritual del día',
  },
  'dashgrid.w.resurface.desc': {
    fr: 'Quelques cartes pour commencer la journée',
    en: 'A few cards to start the day with',
    es: 'Unas tarjetas para empezar el día',
  },
  'dashgrid.w.resurface.help': {
    fr: 'Chaque jour, quelques cartes choisies dans tes notes : une ancienne idée, une tension, une carte due.',
    en: 'Every day, a few cards picked from your notes: an old idea, a tension, a card that is due.',
    es: 'Cada día, unas tarjetas elegidas de tus notas: una idea antigua, una tensión, una tarjeta pendiente.',
  },
  'dashgrid.w.flashcards.label': { fr: 'Cartes', en: 'Flashcards', es: 'Tarjetas de repaso' },
  'dashgrid.w.flashcards.desc': {
    fr: 'Ce qui est à revoir aujourd’hui',
    en: 'What is due today',
    es: 'Lo que toca repasar hoy',
  },
  'dashgrid.w.flashcards.help': {
    fr: 'Les cartes à revoir aujourd’hui, tous paquets confondus.',
    en: 'The cards due today, across all decks.',
    es: 'Las tarjetas pendientes de hoy, de todos los mazos.',
  },
  'dashgrid.w.tensions.label': { fr: 'Tensions', en: 'Tensions', es: 'Tensiones' },
  'dashgrid.w.tensions.desc': {
    fr: 'Les notes qui se contredisent',
    en: 'Notes that contradict each other',
    es: 'Notas que se contradicen',
  },
  'dashgrid.w.objectives.label': {
    fr: 'Objectifs du jour',
    en: 'Today’s objectives',
    es: 'Objetivos del día',
  },
  'dashgrid.w.objectives.desc': {
    fr: 'À cocher au fil de la journée',
    en: 'To tick as the day goes by',
    es: 'Para marcar a lo largo del día',
  },
  'dashgrid.w.objectives.help': {
    fr: 'Kivo les propose chaque matin d’après tes notes récentes.',
    en: 'Kivo proposes them every morning from your recent notes.',
    es: 'Kivo los propone cada mañana a partir de tus notas recientes.',
  },
  'dashgrid.w.intelligence.label': { fr: 'Intelligence', en: 'Intelligence', es: 'Inteligencia' },
  'dashgrid.w.intelligence.desc': {
    fr: 'La forme de ton univers',
    en: 'The shape of your universe',
    es: 'La forma de tu universo',
  },
  'dashgrid.w.chats.label': { fr: 'Conversations', en: 'Conversations', es: 'Conversaciones' },
  'dashgrid.w.chats.desc': {
    fr: 'Les cinq dernières avec Kivo',
    en: 'The last five with Kivo',
    es: 'Las cinco últimas con Kivo',
  },
  'dashgrid.w.digest.label': { fr: 'Synthèses', en: 'Digests', es: 'Síntesis' },
  'dashgrid.w.digest.desc': {
    fr: 'Assemblées par Kivo',
    en: 'Assembled by Kivo',
    es: 'Reunidas por Kivo',
  },
  'dashgrid.w.artefacts.label': { fr: 'Pages', en: 'Pages', es: 'Páginas' },
  'dashgrid.w.artefacts.desc': {
    fr: 'Les pages que Kivo a faites',
    en: 'The pages Kivo made',
    es: 'Las páginas que hizo Kivo',
  },
  'dashgrid.w.process.label': { fr: 'Routines', en: 'Routines', es: 'Rutinas' },
  'dashgrid.w.process.desc': {
    fr: 'Ta façon de travailler',
    en: 'The way you work',
    es: 'Tu forma de trabajar',
  },
  'dashgrid.w.domains.label': { fr: 'Domaines', en: 'Domains', es: 'Dominios' },
  'dashgrid.w.domains.desc': {
    fr: 'Ce que ton profil raconte',
    en: 'What your profile tells',
    es: 'Lo que cuenta tu perfil',
  },
  'dashgrid.w.biblio.label': { fr: 'Bibliothèque', en: 'Library', es: 'Biblioteca' },
  'dashgrid.w.biblio.desc': {
    fr: 'Les sources touchées récemment',
    en: 'Recently touched sources',
    es: 'Fuentes tocadas hace poco',
  },
  'dashgrid.w.ingests.label': { fr: 'Ajouts', en: 'Additions', es: 'Añadidos' },
  'dashgrid.w.ingests.desc': {
    fr: 'Les notes tirées de tes sources',
    en: 'Notes drawn from your sources',
    es: 'Notas extraídas de tus fuentes',
  },
  'dashgrid.w.clock.label': { fr: 'Horloge', en: 'Clock', es: 'Reloj' },
  'dashgrid.w.clock.desc': {
    fr: 'À aiguilles ou en chiffres',
    en: 'With hands or in figures',
    es: 'Con agujas o en cifras',
  },
  'dashgrid.w.calendar.label': { fr: 'Calendrier', en: 'Calendar', es: 'Calendario' },
  'dashgrid.w.calendar.desc': {
    fr: 'Le mois, jour par jour',
    en: 'The month, day by day',
    es: 'El mes, día a día',
  },
  'dashgrid.w.image.label': { fr: 'Image', en: 'Image', es: 'Imagen' },
  'dashgrid.w.image.desc': {
    fr: 'Une image à toi',
    en: 'A picture of yours',
    es: 'Una imagen tuya',
  },
  'dashgrid.w.video.label': { fr: 'Vidéo', en: 'Video', es: 'Vídeo' },
  'dashgrid.w.video.desc': {
    fr: 'Muette tant que tu ne l’ouvres pas',
    en: 'Silent until you play it',
    es: 'En silencio hasta que la abras',
  },
  'dashgrid.w.pinned.label': { fr: 'Note épinglée', en: 'Pinned note', es: 'Nota fijada' },
  'dashgrid.w.pinned.desc': {
    fr: 'Le début d’une note',
    en: 'The beginning of a note',
    es: 'El comienzo de una nota',
  },
  'dashgrid.w.weather.label': { fr: 'Météo', en: 'Weather', es: 'Tiempo' },
  'dashgrid.w.weather.desc': {
    fr: 'Le ciel là où tu veux',
    en: 'The sky where you want it',
    es: 'El cielo donde quieras',
  },
  'dashgrid.w.activity.label': { fr: 'Activité', en: 'Activity', es: 'Actividad' },
  'dashgrid.w.activity.desc': {
    fr: 'Tes 26 dernières semaines',
    en: 'Your last 26 weeks',
    es: 'Tus últimas 26 semanas',
  },
  'dashgrid.w.folder.label': { fr: 'Dossier', en: 'Folder', es: 'Carpeta' },
  'dashgrid.w.folder.desc': {
    fr: 'À ouvrir depuis la page',
    en: 'To open from the page',
    es: 'Para abrir desde la página',
  },
  'dashgrid.w.bizFinance.label': { fr: 'Finances', en: 'Finances', es: 'Finanzas' },
  'dashgrid.w.bizFinance.desc': {
    fr: 'Revenus, résultat, trésorerie',
    en: 'Revenue, profit, cash',
    es: 'Ingresos, resultado, tesorería',
  },
  'dashgrid.w.bizFinance.help': {
    fr: 'Tes chiffres du mois, lus dans les sources que tu as connectées.',
    en: 'This month’s figures, read from the sources you connected.',
    es: 'Tus cifras del mes, leídas de las fuentes que conectaste.',
  },
  'dashgrid.w.bizAiCosts.label': { fr: 'Coûts IA', en: 'AI costs', es: 'Costes de IA' },
  'dashgrid.w.bizAiCosts.desc': {
    fr: 'Le mois, et sa part du revenu',
    en: 'The month, as a share of revenue',
    es: 'El mes y su parte de los ingresos',
  },
  'dashgrid.w.bizAiCosts.help': {
    fr: 'Ce que les appels aux modèles ont coûté depuis le début du mois.',
    en: 'What calls to models have cost since the month began.',
    es: 'Lo que han costado las llamadas a modelos desde principios de mes.',
  },
  'dashgrid.w.bizGrowth.label': { fr: 'Croissance', en: 'Growth', es: 'Crecimiento' },
  'dashgrid.w.bizGrowth.desc': {
    fr: 'Contacts, clients, audience',
    en: 'Leads, customers, audience',
    es: 'Contactos, clientes, audiencia',
  },
  'dashgrid.w.bizGrowth.help': {
    fr: 'Contacts, clients et conversion, comparés à il y a 30 jours.',
    en: 'Leads, customers and conversion, compared with 30 days ago.',
    es: 'Contactos, clientes y conversión, comparados con hace 30 días.',
  },
  'dashgrid.w.ceoCap.label': { fr: 'Cap', en: 'Direction', es: 'Rumbo' },
  'dashgrid.w.ceoCap.desc': {
    fr: 'Semaine, mois, trimestre',
    en: 'Week, month, quarter',
    es: 'Semana, mes, trimestre',
  },
  'dashgrid.w.ceoCap.help': {
    fr: 'Tes priorités, gardées dans tasks/objectives.md. Kivo les lit, et n’y écrit jamais.',
    en: 'Your priorities, kept in tasks/objectives.md. Kivo reads them and never writes there.',
    es: 'Tus prioridades, guardadas en tasks/objectives.md. Kivo las lee y nunca escribe ahí.',
  },
  'dashgrid.w.bizIntelligence.label': { fr: 'Signaux', en: 'Signals', es: 'Señales' },
  'dashgrid.w.bizIntelligence.desc': {
    fr: 'Ce que tes chiffres disent',
    en: 'What your figures say',
    es: 'Lo que dicen tus cifras',
  },
  'dashgrid.w.bizIntelligence.help': {
    fr: 'Les alertes viennent de règles fixes. Le reste, un modèle le propose une fois par jour.',
    en: 'Alerts come from fixed rules. The rest is proposed by a model once a day.',
    es: 'Las alertas vienen de reglas fijas. El resto lo propone un modelo una vez al día.',
  },
  'dashgrid.w.weather.consent': {
    fr: 'La météo va sur internet',
    en: 'Weather goes online',
    es: 'El tiempo va a internet',
  },
  'dashgrid.w.weather.consentBody': {
    fr: 'Seul le lieu est envoyé. Clique encore pour l’ajouter.',
    en: 'Only the place is sent. Click again to add it.',
    es: 'Solo se envía el lugar. Haz clic otra vez para añadirla.',
  },
  'dashmod.decisions.desc': {
    fr: 'Les récentes, et ce qu’elles sont devenues',
    en: 'Recent ones, and what became of them',
    es: 'Las recientes, y en qué quedaron',
  },
  'dashmod.firmware.desc': {
    fr: 'Celui qui dort depuis longtemps',
    en: 'The one you left longest',
    es: 'El que lleva más tiempo dormido',
  },
  'dashmod.projects.desc': {
    fr: 'Leur avancée, la prochaine étape',
    en: 'How far along, what comes next',
    es: 'Su avance y el siguiente paso',
  },
  'dashmod.coverage.desc': {
    fr: 'Ce qu’une lecture a donné',
    en: 'What a reading has yielded',
    es: 'Lo que dio una lectura',
  },
  'dashmod.reading.desc': {
    fr: 'Tes livres, lus jusqu’où',
    en: 'Your books, and how far you read',
    es: 'Tus libros, y hasta dónde los leíste',
  },
  'dashmod.graph.desc': {
    fr: 'La note qui relie le plus loin',
    en: 'The note that reaches furthest',
    es: 'La nota que llega más lejos',
  },
  'dashmod.atomq.desc': {
    fr: 'Les documents en attente',
    en: 'Documents that wait',
    es: 'Los documentos pendientes',
  },
  'dashmod.questions.desc': {
    fr: 'Tes questions ouvertes',
    en: 'Your open questions',
    es: 'Tus preguntas abiertas',
  },
  'dashmod.theses.desc': {
    fr: 'Ce que tu soutiens',
    en: 'What you stand for',
    es: 'Lo que sostienes',
  },
  'dashmod.ideas.desc': { fr: 'Les cinq dernières', en: 'The last five', es: 'Las cinco últimas' },
  'dashmod.drafts.desc': {
    fr: 'Tes textes en cours',
    en: 'The texts you are writing',
    es: 'Tus textos en curso',
  },
  'dashmod.journal.desc': {
    fr: 'Tes dernières entrées',
    en: 'Your latest entries',
    es: 'Tus últimas entradas',
  },
  'dashmod.capture.desc': {
    fr: 'Ce qui attend d’être trié',
    en: 'What waits to be sorted',
    es: 'Lo que espera ser ordenado',
  },
} as const satisfies Texts;
