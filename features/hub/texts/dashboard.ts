// The boards of the home page: their bar, arranging, and the catalogue of cards.

import type { Texts } from '#contract/texts/languages.ts';

export const DASHBOARD_TEXTS = {
  'dashgrid.tabs.aria': { fr: 'Tableaux', en: 'Boards', es: 'Tableros' },
  'dashgrid.tab.default': { fr: 'Tableau {{n}}', en: 'Board {{n}}', es: 'Tablero {{n}}' },
  'dashgrid.tab.new': { fr: 'Nouveau tableau', en: 'New board', es: 'Nuevo tablero' },
  'dashgrid.search.aria': {
    fr: 'Chercher une note ou une commande',
    en: 'Search for a note or a command',
    es: 'Buscar una nota o un comando',
  },
  'dashgrid.search.placeholder': {
    fr: 'Chercher une note ou une commande…',
    en: 'Search for a note or a command…',
    es: 'Buscar una nota o un comando…',
  },
  'dashgrid.quick.aria': { fr: 'Actions rapides', en: 'Quick actions', es: 'Acciones rápidas' },
  'dashgrid.quick.kivo': { fr: 'Kivo', en: 'Kivo', es: 'Kivo' },
  'dashgrid.quick.ingest': {
    fr: 'Ajouter un document',
    en: 'Add a document',
    es: 'Añadir un documento',
  },
  'dashgrid.quick.ritual': { fr: 'Rituel', en: 'Ritual', es: 'Ritual' },
  'dashgrid.quick.explore': { fr: 'Explorer', en: 'Explore', es: 'Explorar' },
  'dashgrid.arrange.start': { fr: 'Agencer', en: 'Arrange', es: 'Organizar' },
  'dashgrid.arrange.done': { fr: 'Terminer', en: 'Done', es: 'Terminar' },
  'dashgrid.arrange.keys': {
    fr: 'Flèches : déplacer. Maj+flèches : agrandir.',
    en: 'Arrows move it. Shift+arrows resize it.',
    es: 'Flechas: mover. Mayús+flechas: cambiar el tamaño.',
  },
  'dashgrid.addWidget': { fr: 'Ajouter une carte', en: 'Add a card', es: 'Añadir una tarjeta' },
  'dashgrid.settings': {
    fr: 'Réglages du tableau',
    en: 'Page settings',
    es: 'Ajustes de la página',
  },
  'dashgrid.empty': {
    fr: 'Ce tableau est vide. Ajoute une carte pour commencer.',
    en: 'This board is empty. Add a card to begin.',
    es: 'Este tablero está vacío. Añade una tarjeta para empezar.',
  },
  'dashgrid.card.help': {
    fr: 'À quoi sert cette carte',
    en: 'What this card does',
    es: 'Para qué sirve esta tarjeta',
  },
  'dashgrid.card.configure': {
    fr: 'Régler la carte',
    en: 'Card settings',
    es: 'Ajustes de la tarjeta',
  },
  'dashgrid.card.remove': {
    fr: 'Retirer la carte',
    en: 'Remove the card',
    es: 'Quitar la tarjeta',
  },
  'dashgrid.card.removed': {
    fr: 'Carte retirée : {{name}}',
    en: 'Card removed: {{name}}',
    es: 'Tarjeta quitada: {{name}}',
  },
  'dashgrid.widget.unknown': {
    fr: 'Cette version ne connaît pas cette carte.',
    en: 'This version does not know this card.',
    es: 'Esta versión no conoce esta tarjeta.',
  },
  'dashgrid.widget.error': {
    fr: 'Cette carte n’a pas pu se charger.',
    en: 'This card failed to load.',
    es: 'No se pudo cargar esta tarjeta.',
  },
  'dashgrid.unavailable': {
    fr: 'Disponible dans l’app de bureau.',
    en: 'Requires the desktop app.',
    es: 'Requiere la aplicación de escritorio.',
  },
  'dashgrid.picker.title': { fr: 'Ajouter une carte', en: 'Add a card', es: 'Añadir una tarjeta' },
  'dashgrid.picker.close': { fr: 'Fermer', en: 'Close', es: 'Cerrar' },
  'dashgrid.picker.full': {
    fr: 'Un tableau porte {{n}} cartes au plus. Retires-en une pour en ajouter.',
    en: 'A board holds {{n}} cards at most. Remove one to add another.',
    es: 'Un tablero admite {{n}} tarjetas como máximo. Quita una para añadir otra.',
  },
  'dashgrid.picker.used': {
    fr: '{{n}} sur {{max}}',
    en: '{{n}} of {{max}}',
    es: '{{n}} de {{max}}',
  },
  'dashgrid.picker.added': { fr: 'sur le tableau', en: 'on the board', es: 'en el tablero' },
  'dashgrid.picker.count': { fr: '{{n}}', en: '{{n}}', es: '{{n}}' },
  'dashgrid.cat.rituel': { fr: 'Rituel', en: 'Ritual', es: 'Ritual' },
  'dashgrid.cat.cognition': { fr: 'Cognition', en: 'Cognition', es: 'Cognición' },
  'dashgrid.cat.production': { fr: 'Production', en: 'Production', es: 'Producción' },
  'dashgrid.cat.pilotage': { fr: 'Pilotage', en: 'Business', es: 'Gestión' },
  'dashgrid.board.menu.aria': {
    fr: 'Actions pour le tableau {{name}}',
    en: 'Actions for board {{name}}',
    es: 'Acciones del tablero {{name}}',
  },
  'dashgrid.board.duplicate': {
    fr: 'Dupliquer ce tableau',
    en: 'Duplicate this board',
    es: 'Duplicar este tablero',
  },
  'dashgrid.board.settings': {
    fr: 'Réglages du tableau',
    en: 'Dashboard settings',
    es: 'Ajustes del tablero',
  },
  'dashgrid.board.remove': {
    fr: 'Supprimer ce tableau',
    en: 'Delete this board',
    es: 'Eliminar este tablero',
  },
  'dashgrid.board.removeConfirm': {
    fr: 'Confirmer la suppression',
    en: 'Confirm deletion',
    es: 'Confirmar la eliminación',
  },
  'dashgrid.board.removeLast': {
    fr: 'Le dernier tableau ne se supprime pas.',
    en: 'The last board can’t be deleted.',
    es: 'El último tablero no se puede eliminar.',
  },
  'dashgrid.board.removed': {
    fr: 'Supprimé : {{name}}',
    en: 'Deleted: {{name}}',
    es: 'Eliminado: {{name}}',
  },
  'dashgrid.board.copyOf': {
    fr: '{{name}} (copie)',
    en: '{{name}} (copy)',
    es: '{{name}} (copia)',
  },
  'dashgrid.rel.today': { fr: 'auj.', en: 'today', es: 'hoy' },
  'dashgrid.rel.yesterday': { fr: 'hier', en: 'yesterday', es: 'ayer' },
  'dashgrid.rel.days': { fr: 'il y a {{n}} j', en: '{{n}}d ago', es: 'hace {{n}} d' },
  'dashdocs.title.one': {
    fr: 'Un document attend d’être analysé',
    en: 'One document waits to be analysed',
    es: 'Un documento espera ser analizado',
  },
  'dashdocs.title.many': {
    fr: '{{n}} documents attendent d’être analysés',
    en: '{{n}} documents wait to be analysed',
    es: '{{n}} documentos esperan ser analizados',
  },
  'dashdocs.sub.one': {
    fr: 'Orvane en tire des notes. Le fichier reste où il est.',
    en: 'Orvane draws notes from the document. The file stays where it is.',
    es: 'Orvane extrae notas del documento. El archivo se queda donde está.',
  },
  'dashdocs.sub.many': {
    fr: 'Orvane en tire des notes. Les fichiers restent où ils sont.',
    en: 'Orvane draws notes from them. The files stay where they are.',
    es: 'Orvane extrae notas de ellos. Los archivos se quedan donde están.',
  },
  'dashdocs.more.one': { fr: 'et {{n}} autre', en: 'and {{n}} more', es: 'y {{n}} más' },
  'dashdocs.more.many': { fr: 'et {{n}} autres', en: 'and {{n}} more', es: 'y {{n}} más' },
  'dashdocs.dismissAll': { fr: 'Tout ignorer', en: 'Dismiss all', es: 'Descartar todos' },
  'dashdocs.dismissAllTip': {
    fr: 'Ne plus proposer ces documents. Les fichiers restent.',
    en: 'Stop proposing these documents. The files stay.',
    es: 'No proponer más estos documentos. Los archivos se quedan.',
  },
  'dashdocs.analyze': { fr: 'Analyser', en: 'Analyse', es: 'Analizar' },
  'dashdocs.dismiss': { fr: 'Ignorer', en: 'Dismiss', es: 'Descartar' },
  'dashdocs.dismissTip': {
    fr: 'Ne plus proposer ce document. Le fichier reste.',
    en: 'Stop proposing this document. The file stays.',
    es: 'No proponer más este documento. El archivo se queda.',
  },
} as const satisfies Texts;
