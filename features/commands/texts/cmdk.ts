// Entries of the command palette.

import type { Texts } from '#contract/texts/languages.ts';

export const CMDK_TEXTS = {
  'cmdk.foldertree.title': {
    fr: 'Arborescence de l’univers (sidebar)',
    en: 'Folder tree of the universe (sidebar)',
    es: 'Árbol de carpetas del universo (barra lateral)',
  },
  'cmdk.resurface.title': {
    fr: 'Daily Resurface (5 cartes · 90 s)',
    en: 'Daily Resurface (5 cards · 90 s)',
    es: 'Daily Resurface (5 tarjetas · 90 s)',
  },
  'cmdk.filters.title': {
    fr: 'Filtres visualisation (couches · cluster · tag · récence)',
    en: 'View filters (layers · cluster · tag · recency)',
    es: 'Filtros de vista (capas · clúster · etiqueta · recencia)',
  },
  'cmdk.vaultswitch.title': {
    fr: 'Changer d’univers / Gérer mes univers',
    en: 'Switch universe / Manage my universes',
    es: 'Cambiar de universo / Gestionar mis universos',
  },
  'cmdk.settings.title': { fr: 'Réglages', en: 'Settings', es: 'Ajustes' },

  'cmdk.dashboard.title': { fr: 'Tableau de bord', en: 'Dashboard', es: 'Panel de control' },
  'cmdk.mode.title': {
    fr: 'Changer de mode (Hub, Explore, Map)',
    en: 'Switch mode (Hub, Explore, Map)',
    es: 'Cambiar de modo (Hub, Explore, Map)',
  },
  'cmdk.planetary.title': {
    fr: 'Disposition planétaire',
    en: 'Planetary layout',
    es: 'Disposición planetaria',
  },
  'cmdk.force.title': { fr: 'Disposition libre', en: 'Free layout', es: 'Disposición libre' },
  'cmdk.terrain.title': { fr: 'Terrain de chaleur', en: 'Heat terrain', es: 'Terreno de calor' },
  'cmdk.reset.title': { fr: 'Recentrer la vue', en: 'Reset the view', es: 'Restablecer la vista' },
  'cmdk.shortcuts.title': {
    fr: 'Raccourcis clavier',
    en: 'Keyboard shortcuts',
    es: 'Atajos de teclado',
  },
  'cmdk.navBack.title': { fr: 'Précédent', en: 'Back', es: 'Atrás' },
  'cmdk.navForward.title': { fr: 'Suivant', en: 'Forward', es: 'Adelante' },
  'cmdk.clearsel.title': {
    fr: 'Désélectionner la note',
    en: 'Clear the selection',
    es: 'Quitar la selección',
  },
  'cmdk.regenMoc.title': {
    fr: 'Régénérer la MOC',
    en: 'Regenerate the MOC',
    es: 'Regenerar el MOC',
  },
  'actions.map.open.title': { fr: 'Ouvrir la carte', en: 'Open the map', es: 'Abrir el mapa' },
  'cmdk.flashcards.title': {
    fr: 'Réviser les cartes',
    en: 'Review flashcards',
    es: 'Repasar las tarjetas',
  },
  'cmdk.tensions.title': { fr: 'Tensions', en: 'Tensions', es: 'Tensiones' },
  'cmdk.bibliotheque.title': { fr: 'Bibliothèque', en: 'Library', es: 'Biblioteca' },
  'cmdk.assistants.title': {
    fr: 'Assistants connectés',
    en: 'Connected assistants',
    es: 'Asistentes conectados',
  },
  'cmdk.askKivo.title': { fr: 'Demander à Kivo', en: 'Ask Kivo', es: 'Preguntar a Kivo' },
  'cmdk.review.title': {
    fr: 'Revue des propositions',
    en: 'Review of proposals',
    es: 'Revisión de propuestas',
  },
  'cmdk.weave.title': { fr: 'Relier les notes', en: 'Link the notes', es: 'Enlazar las notas' },
  'cmdk.firmware.title': { fr: 'Modèles mentaux', en: 'Mental models', es: 'Modelos mentales' },
  'cmdk.inboxtriage.title': {
    fr: 'Classer l’inbox',
    en: 'Sort the inbox',
    es: 'Clasificar la bandeja',
  },
  'cmdk.reorg.title': {
    fr: 'Réorganiser les dossiers',
    en: 'Reorganize the folders',
    es: 'Reorganizar las carpetas',
  },
  'cmdk.wrapped.title': {
    fr: 'Rétrospective de l’année',
    en: 'The year in review',
    es: 'Retrospectiva del año',
  },
  'cmdk.regenObj.title': {
    fr: 'Renouveler les objectifs du jour',
    en: 'Renew today’s objectives',
    es: 'Renovar los objetivos del día',
  },
  'cmdk.tour.title': {
    fr: 'Guide de démarrage — les premiers gestes',
    en: 'Getting started — your first moves',
    es: 'Guía de inicio: los primeros gestos',
  },
  'cmdk.tourFull.title': {
    fr: 'Guide complet — chaque outil, en démonstration',
    en: 'Full guide — every tool, demonstrated',
    es: 'Guía completa: cada herramienta, con demostración',
  },
  'ingest.link.name': { fr: 'Ajouter un lien', en: 'Add a link', es: 'Añadir un enlace' },
  'cmdk.decideExport.title': {
    fr: 'Exporter le journal des décisions',
    en: 'Export the decision journal',
    es: 'Exportar el diario de decisiones',
  },
  'cmdk.decideExport.done': {
    fr: 'Décisions exportées : {{n}} · {{path}}',
    en: 'Decisions exported: {{n}} · {{path}}',
    es: 'Decisiones exportadas: {{n}} · {{path}}',
  },
  'cmdk.decideExport.failed': {
    fr: 'Le journal des décisions n’a pas pu être exporté',
    en: 'The decision journal could not be exported',
    es: 'No se pudo exportar el diario de decisiones',
  },
  'cmdk.newNote.title': { fr: 'Nouvelle note', en: 'New note', es: 'Nueva nota' },
  'cmdk.newNote.named': {
    fr: 'Créer la note « {{title}} »',
    en: 'Create the note “{{title}}”',
    es: 'Crear la nota «{{title}}»',
  },
  'cmdk.groups.title': {
    fr: 'Couleurs des notes',
    en: 'Colours of notes',
    es: 'Colores de las notas',
  },
  'cmdk.ctx.rename': { fr: 'Renommer la note', en: 'Rename the note', es: 'Renombrar la nota' },
  'cmdk.ctx.openSelected': {
    fr: 'Ouvrir la note sélectionnée',
    en: 'Open the selected note',
    es: 'Abrir la nota seleccionada',
  },
  'cmdk.ctx.regenMoc': {
    fr: 'Régénérer la MOC de ce dossier',
    en: 'Regenerate the MOC of this folder',
    es: 'Regenerar el MOC de esta carpeta',
  },
  'cmdk.ctx.reviewNote': {
    fr: 'Réviser cette note',
    en: 'Review this note',
    es: 'Repasar esta nota',
  },
  'cmdk.intent.search': { fr: 'Chercher : {{q}}', en: 'Search: {{q}}', es: 'Buscar: {{q}}' },
  'cmdk.intent.synthesize': {
    fr: 'Synthèse : {{q}}',
    en: 'Synthesis: {{q}}',
    es: 'Síntesis: {{q}}',
  },
  'cmdk.intent.capture': { fr: 'Capture : {{q}}', en: 'Capture: {{q}}', es: 'Capturar: {{q}}' },
  'cmdk.intent.schedule': {
    fr: 'Planifier : {{q}}',
    en: 'Schedule: {{q}}',
    es: 'Planificar: {{q}}',
  },
  'cmdk.intent.decide': {
    fr: 'Évidence pour décider : {{q}}',
    en: 'Evidence to decide: {{q}}',
    es: 'Evidencia para decidir: {{q}}',
  },
  'cmdk.intent.tension': { fr: 'Tensions : {{q}}', en: 'Tensions: {{q}}', es: 'Tensiones: {{q}}' },
  'cmdk.intent.subtitle': {
    fr: 'Intent · ↵ pour exécuter',
    en: 'Intent · ↵ to run',
    es: 'Intención · ↵ para ejecutar',
  },
  'cmdk.layer.tensions.show': {
    fr: 'Montrer les tensions dans l’univers',
    en: 'Show tensions in the universe',
    es: 'Mostrar las tensiones en el universo',
  },
  'cmdk.layer.tensions.hide': {
    fr: 'Masquer les tensions dans l’univers',
    en: 'Hide tensions in the universe',
    es: 'Ocultar las tensiones en el universo',
  },
  'cmdk.layer.tensions.found': {
    fr: 'Tensions entre les notes : {{n}}',
    en: 'Tensions between notes: {{n}}',
    es: 'Tensiones entre notas: {{n}}',
  },
  'cmdk.layer.lacunes.show': {
    fr: 'Montrer les notes qui manquent dans l’univers',
    en: 'Show missing notes in the universe',
    es: 'Mostrar las notas que faltan en el universo',
  },
  'cmdk.layer.lacunes.hide': {
    fr: 'Masquer les notes qui manquent dans l’univers',
    en: 'Hide missing notes in the universe',
    es: 'Ocultar las notas que faltan en el universo',
  },
  'cmdk.layer.lacunes.found': {
    fr: 'Notes citées qui manquent : {{n}}',
    en: 'Cited notes that are missing: {{n}}',
    es: 'Notas citadas que faltan: {{n}}',
  },
  'cmdk.cat.context': { fr: 'Contexte', en: 'Context', es: 'Contexto' },
  'cmdk.cat.frequents': { fr: 'Fréquents', en: 'Frequent', es: 'Frecuentes' },
  'cmdk.cat.cognition': { fr: 'Cognition', en: 'Cognition', es: 'Cognición' },
  'cmdk.cat.capture': { fr: 'Capture', en: 'Capture', es: 'Captura' },
  'cmdk.cat.view': { fr: 'Vue', en: 'View', es: 'Vista' },
  'cmdk.cat.system': { fr: 'Système', en: 'System', es: 'Sistema' },
  'cmdk.cat.note': { fr: 'Note', en: 'Note', es: 'Nota' },
  'cmdk.cat.intent': { fr: 'Intent', en: 'Intent', es: 'Intención' },
  'cmdk.cat.other': { fr: 'Autres', en: 'Other', es: 'Otros' },
  'cmdk.cat.resources': { fr: 'Resources', en: 'Resources', es: 'Recursos' },
  'cmdk.cat.technical': { fr: 'Technical', en: 'Technical', es: 'Técnico' },
  'cmdk.cat.concepts': { fr: 'Concepts', en: 'Concepts', es: 'Conceptos' },
  'cmdk.cat.ideas': { fr: 'Ideas', en: 'Ideas', es: 'Ideas' },
} as const satisfies Texts;
