// The filters of the universe, and what can be done next in it.

import type { Texts } from '#contract/texts/languages.ts';

export const UNIVERSE_PANEL_TEXTS = {
  'filter.title': { fr: 'Filtres', en: 'Filter rail', es: 'Filtros' },
  'filter.tag': { fr: 'Filtres', en: 'Filters', es: 'Filtros' },
  'filter.count': {
    fr: '{{n}} / {{total}} visibles',
    en: '{{n}} / {{total}} visible',
    es: '{{n}} / {{total}} visibles',
  },
  'filter.reset': { fr: 'Tout montrer', en: 'Reset', es: 'Mostrar todo' },
  'filter.reset.tip': {
    fr: 'Retirer tous les filtres',
    en: 'Reset all filters',
    es: 'Quitar todos los filtros',
  },
  'filter.groups': { fr: 'Groupes', en: 'Groups', es: 'Grupos' },
  'filter.groups.aria': {
    fr: 'Filtrer par groupe de couleur',
    en: 'Filter by color group',
    es: 'Filtrar por grupo de color',
  },
  'filter.groups.empty': {
    fr: 'Aucun groupe de couleur.',
    en: 'No color groups.',
    es: 'Ningún grupo de color.',
  },
  'filter.cluster': { fr: 'Cluster', en: 'Cluster', es: 'Clúster' },
  'filter.cluster.all': { fr: '— Tous —', en: '— All —', es: '— Todos —' },
  'filter.query': { fr: 'Tag / titre', en: 'Tag / title', es: 'Etiqueta / título' },
  'filter.query.placeholder': {
    fr: 'projet, lecture, idée…',
    en: 'project, reading, idea…',
    es: 'proyecto, lectura, idea…',
  },
  'filter.recency': { fr: 'Modifiées depuis', en: 'Changed within', es: 'Modificadas desde hace' },
  'filter.days1': { fr: '1J', en: '1D', es: '1D' },
  'filter.days7': { fr: '7J', en: '7D', es: '7D' },
  'filter.days30': { fr: '30J', en: '30D', es: '30D' },
  'filter.all': { fr: 'Tout', en: 'All', es: 'Todo' },
  'filter.hint': {
    fr: 'Les filtres cachent, sans rien changer aux notes. {{mod}}⇧F les ouvre et les ferme.',
    en: 'Filters hide notes and change nothing in them. {{mod}}⇧F opens and closes them.',
    es: 'Los filtros ocultan, sin cambiar nada en las notas. {{mod}}⇧F los abre y los cierra.',
  },
  'qactions.title': { fr: 'Actions rapides', en: 'Quick actions', es: 'Acciones rápidas' },
  'qactions.ctx.terrain': { fr: 'Dans le terrain', en: 'In the terrain', es: 'En el terreno' },
  'qactions.ctx.selection': {
    fr: 'Avec « {{name}} »',
    en: 'With “{{name}}”',
    es: 'Con «{{name}}»',
  },
  'qactions.ctx.default': {
    fr: 'Que veux-tu faire ?',
    en: 'What would you like to do?',
    es: '¿Qué quieres hacer?',
  },
  'qactions.item.exitTerrain.label': {
    fr: 'Quitter le terrain',
    en: 'Leave the terrain',
    es: 'Salir del terreno',
  },
  'qactions.item.exitTerrain.hint': {
    fr: 'Retrouver l’univers',
    en: 'Back to the universe',
    es: 'Volver al universo',
  },
  'qactions.item.resetFocus.label': {
    fr: 'Recentrer la vue',
    en: 'Reset the view',
    es: 'Centrar la vista',
  },
  'qactions.item.resetFocus.hint': {
    fr: 'Voir l’ensemble',
    en: 'See the whole',
    es: 'Ver el conjunto',
  },
  'qactions.item.dashboard.hintTerrain': {
    fr: 'Laisser le terrain pour la page d’accueil',
    en: 'Leave the terrain for the home page',
    es: 'Dejar el terreno por la página de inicio',
  },
  'qactions.item.dashboard.hint': {
    fr: 'Ce qui t’attend aujourd’hui',
    en: 'What waits for you today',
    es: 'Lo que te espera hoy',
  },
  'qactions.item.open.label': { fr: 'Ouvrir la note', en: 'Open the note', es: 'Abrir la nota' },
  'qactions.item.open.hint': {
    fr: 'La lire et l’écrire',
    en: 'Read it and write in it',
    es: 'Leerla y escribir en ella',
  },
  'qactions.item.askSelection.label': {
    fr: 'Interroger Kivo',
    en: 'Ask Kivo',
    es: 'Preguntar a Kivo',
  },
  'qactions.item.ask.label': { fr: 'Demander à Kivo', en: 'Ask Kivo', es: 'Preguntar a Kivo' },
  'qactions.item.ask.hint': {
    fr: 'Il répond à partir de tes notes',
    en: 'It answers from your notes',
    es: 'Responde a partir de tus notas',
  },
  'qactions.item.filters.label': {
    fr: 'Filtrer l’univers',
    en: 'Filter the universe',
    es: 'Filtrar el universo',
  },
  'qactions.item.filters.hint': {
    fr: 'Par groupe, dossier, tag ou date',
    en: 'By group, folder, tag or date',
    es: 'Por grupo, carpeta, etiqueta o fecha',
  },
  'qactions.item.deselect.label': {
    fr: 'Lâcher la note',
    en: 'Let the note go',
    es: 'Soltar la nota',
  },
  'qactions.item.deselect.hint': {
    fr: 'Revenir à tout l’univers',
    en: 'Back to the whole universe',
    es: 'Volver a todo el universo',
  },
  'qactions.item.flashcards.hint': {
    fr: 'Tes paquets et ce qui est dû',
    en: 'Your decks and what is due',
    es: 'Tus mazos y lo que toca',
  },
  'qactions.item.library.hint': {
    fr: 'Tes livres, articles et vidéos',
    en: 'Your books, articles and videos',
    es: 'Tus libros, artículos y vídeos',
  },
  'qactions.foot.direct': { fr: 'choisir', en: 'choose', es: 'elegir' },
  'qactions.foot.nav': { fr: 'parcourir', en: 'move', es: 'recorrer' },
  'qactions.foot.exec': { fr: 'lancer', en: 'run', es: 'ejecutar' },
  'qactions.foot.close': { fr: 'fermer', en: 'close', es: 'cerrar' },
} as const satisfies Texts;
