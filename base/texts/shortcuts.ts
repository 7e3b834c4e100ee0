// What each keyboard shortcut and pointer gesture does, and the overlay that lists them.

import type { Texts } from '#contract/texts/languages.ts';

export const SHORTCUTS_TEXTS = {
  'shortcuts.title': {
    fr: 'Raccourcis clavier',
    en: 'Keyboard shortcuts',
    es: 'Atajos de teclado',
  },
  'shortcuts.sub': {
    fr: '{{mod}}? · à tout moment',
    en: '{{mod}}? · at any time',
    es: '{{mod}}? · en cualquier momento',
  },
  'shortcuts.foot.toggle': { fr: 'ouvrir / fermer', en: 'open / close', es: 'abrir / cerrar' },
  'shortcuts.foot.close': { fr: 'fermer', en: 'close', es: 'cerrar' },

  'shortcuts.key.click': { fr: 'Clic', en: 'Click', es: 'Clic' },
  'shortcuts.key.dblclick': { fr: 'Double-clic', en: 'Double-click', es: 'Doble clic' },
  'shortcuts.key.rightclick': { fr: 'Clic droit', en: 'Right-click', es: 'Clic derecho' },
  'shortcuts.key.emptyclick': {
    fr: 'Clic dans le vide',
    en: 'Click on nothing',
    es: 'Clic en el vacío',
  },
  'shortcuts.key.drag': { fr: 'Glisser', en: 'Drag', es: 'Arrastrar' },
  'shortcuts.key.scroll': { fr: 'Molette', en: 'Wheel', es: 'Rueda' },

  'shortcuts.group.nav.title': {
    fr: 'Navigation globale',
    en: 'Everywhere',
    es: 'Navegación global',
  },
  'shortcuts.group.nav.hint': {
    fr: "Depuis n'importe où dans l'app",
    en: 'From anywhere in the app',
    es: 'Desde cualquier lugar de la aplicación',
  },
  'shortcuts.group.notes.title': { fr: 'Notes', en: 'Notes', es: 'Notas' },
  'shortcuts.group.editor.title': {
    fr: 'Dans l’éditeur',
    en: 'In the editor',
    es: 'En el editor',
  },
  'shortcuts.group.activation.title': {
    fr: "Dans la modal d'activation",
    en: 'In the activation dialog',
    es: 'En el diálogo de activación',
  },
  'shortcuts.group.activation.hint': {
    fr: 'Quand un firmware/partner/decision/ingest est activé',
    en: 'When a firmware/partner/decision/ingest is activated',
    es: 'Cuando se activa un firmware, un partner, una decisión o una ingesta',
  },
  'shortcuts.group.firmware.title': {
    fr: 'Dans le firmware panel ({{mod}}J)',
    en: 'In the firmware panel ({{mod}}J)',
    es: 'En el panel de firmware ({{mod}}J)',
  },
  'shortcuts.group.reader.title': {
    fr: 'Dans le note-reader',
    en: 'In the note reader',
    es: 'En el lector de notas',
  },
  'shortcuts.group.scene3d.title': {
    fr: 'Dans la 3D scene — direct manipulation',
    en: 'In the 3D scene — direct manipulation',
    es: 'En la escena 3D: manipulación directa',
  },
  'shortcuts.group.scene3d.hint': {
    fr: 'Click directement sur le graph pour piloter le reader / windows',
    en: 'Click the map itself to drive the reader and the windows',
    es: 'Haz clic en el propio mapa para controlar el lector y las ventanas',
  },

  'shortcuts.nav.commandBar': {
    fr: 'Command bar — chercher une note, lancer une commande (firmware, partner, actions)',
    en: 'Command bar — find a note, run a command (firmware, partner, actions)',
    es: 'Barra de comandos: buscar una nota, lanzar un comando (firmware, partner, acciones)',
  },
  'shortcuts.nav.kivo': {
    fr: 'Kivo — poser une question à ton coffre',
    en: 'Kivo — ask your universe a question',
    es: 'Kivo: hacer una pregunta a tu universo',
  },
  'shortcuts.nav.back': {
    fr: 'Précédent — note ou panneau',
    en: 'Back — note or panel',
    es: 'Atrás: nota o panel',
  },
  'shortcuts.nav.forward': {
    fr: 'Suivant — note ou panneau',
    en: 'Forward — note or panel',
    es: 'Adelante: nota o panel',
  },
  'shortcuts.nav.firmware': {
    fr: 'Firmware panel — grille des modèles mentaux (built-in + perso)',
    en: 'Firmware panel — grid of mental models (built-in and yours)',
    es: 'Panel de firmware: modelos mentales (los de Orvane y los tuyos)',
  },
  'shortcuts.nav.colorGroups': {
    fr: 'Color Groups — gérer les groupes de couleurs (manuel + IA suggérée)',
    en: 'Colour groups — manage them (by hand and suggested by AI)',
    es: 'Grupos de colores: gestionarlos (a mano y sugeridos por la IA)',
  },
  'shortcuts.nav.hub': {
    fr: 'Hub — analytics + santé de l’univers',
    en: 'Hub — analytics and health of the universe',
    es: 'Hub: analíticas y salud del universo',
  },
  'shortcuts.nav.overlay': {
    fr: 'Cet overlay (raccourcis)',
    en: 'This overlay (shortcuts)',
    es: 'Esta ventana (atajos)',
  },
  'shortcuts.nav.escClose': {
    fr: 'Fermer la modal courante',
    en: 'Close the current dialog',
    es: 'Cerrar el diálogo actual',
  },

  'shortcuts.notes.new': { fr: 'Nouvelle note', en: 'New note', es: 'Nueva nota' },
  'shortcuts.notes.toggleEdit': {
    fr: 'Lecture ⇄ édition',
    en: 'Reading ⇄ editing',
    es: 'Lectura ⇄ edición',
  },
  'shortcuts.notes.rename': {
    fr: 'Renommer (arborescence)',
    en: 'Rename (folder tree)',
    es: 'Renombrar (árbol de carpetas)',
  },
  'shortcuts.notes.undo': {
    fr: 'Annuler une suppression ou un déplacement',
    en: 'Undo a deletion or a move',
    es: 'Deshacer una eliminación o un movimiento',
  },

  'shortcuts.editor.bold': { fr: 'Gras', en: 'Bold', es: 'Negrita' },
  'shortcuts.editor.italic': { fr: 'Italique', en: 'Italic', es: 'Cursiva' },
  'shortcuts.editor.link': { fr: 'Lien', en: 'Link', es: 'Enlace' },
  'shortcuts.editor.save': { fr: 'Enregistrer', en: 'Save', es: 'Guardar' },
  'shortcuts.editor.pasteUrl': {
    fr: 'Coller une URL : lien au titre de la page',
    en: 'Paste a URL: a link with the page’s title',
    es: 'Pegar una URL: enlace con el título de la página',
  },

  'shortcuts.activation.execute': {
    fr: "Exécuter avec l'IA",
    en: 'Run with AI',
    es: 'Ejecutar con la IA',
  },
  'shortcuts.activation.copyPrompt': {
    fr: 'Copier le prompt + contexte',
    en: 'Copy the prompt and its context',
    es: 'Copiar el prompt y su contexto',
  },
  'shortcuts.activation.close': {
    fr: 'Fermer la modal',
    en: 'Close the dialog',
    es: 'Cerrar el diálogo',
  },

  'shortcuts.firmware.navigate': {
    fr: 'Naviguer entre les cards',
    en: 'Move between cards',
    es: 'Moverse entre las tarjetas',
  },
  'shortcuts.firmware.jumpRow': {
    fr: "Sauter d'une ligne (≈ 4 cards)",
    en: 'Jump a row (≈ 4 cards)',
    es: 'Saltar una fila (≈ 4 tarjetas)',
  },
  'shortcuts.firmware.activate': {
    fr: 'Activer la card sélectionnée',
    en: 'Activate the selected card',
    es: 'Activar la tarjeta seleccionada',
  },
  'shortcuts.firmware.close': {
    fr: 'Fermer le panel',
    en: 'Close the panel',
    es: 'Cerrar el panel',
  },

  'shortcuts.reader.toggleSplit': {
    fr: 'Basculer split-view ↔ plein écran',
    en: 'Switch split view ↔ full screen',
    es: 'Alternar vista dividida ↔ pantalla completa',
  },
  'shortcuts.reader.prev': {
    fr: 'Note précédente (historique)',
    en: 'Previous note (history)',
    es: 'Nota anterior (historial)',
  },
  'shortcuts.reader.prevAlt': {
    fr: 'Note précédente (alternative)',
    en: 'Previous note (alternative)',
    es: 'Nota anterior (alternativa)',
  },
  'shortcuts.reader.close': {
    fr: 'Fermer le reader',
    en: 'Close the reader',
    es: 'Cerrar el lector',
  },

  'shortcuts.scene3d.selectNode': {
    fr: 'Sélectionne + replace reader content si ouvert',
    en: 'Selects the note, and shows it in the reader if that is open',
    es: 'Selecciona la nota y la muestra en el lector si está abierto',
  },
  'shortcuts.scene3d.openFloating': {
    fr: 'Ouvre la note dans le lecteur',
    en: 'Opens the note in the reader',
    es: 'Abre la nota en el lector',
  },
  'shortcuts.scene3d.openFloatingAlt': {
    fr: 'Ouvre la note dans le lecteur (alternative)',
    en: 'Opens the note in the reader (alternative)',
    es: 'Abre la nota en el lector (alternativa)',
  },
  'shortcuts.scene3d.contextMenu': {
    fr: 'Menu contextuel (Open · Window · Firmware · Partner · Rename)',
    en: 'Context menu (open · window · firmware · partner · rename)',
    es: 'Menú contextual (abrir · ventana · firmware · partner · renombrar)',
  },
  'shortcuts.scene3d.multiSelect': {
    fr: 'Toggle dans la sélection multi (Synthesize)',
    en: 'Adds to or removes from the selection (to synthesise)',
    es: 'Añade o quita de la selección (para sintetizar)',
  },
  'shortcuts.scene3d.closeReader': {
    fr: 'Ferme le reader / context menu',
    en: 'Closes the reader or the context menu',
    es: 'Cierra el lector o el menú contextual',
  },
  'shortcuts.scene3d.panCamera': {
    fr: 'Pan caméra (inverted)',
    en: 'Pans the camera (inverted)',
    es: 'Desplaza la cámara (invertido)',
  },
  'shortcuts.scene3d.zoom': { fr: 'Zoom in/out', en: 'Zooms in and out', es: 'Acerca y aleja' },
} as const satisfies Texts;
