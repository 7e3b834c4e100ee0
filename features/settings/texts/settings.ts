// The settings panes.

import type { Texts } from '#contract/texts/languages.ts';

export const SETTINGS_TEXTS = {
  'settings.general.langNotSaved': {
    fr: 'Langue appliquée, mais non enregistrée : elle reviendra au prochain démarrage.',
    en: 'Language applied but not saved: the former one will be back at the next start.',
    es: 'Idioma aplicado, pero no guardado: el anterior volverá en el próximo inicio.',
  },
  'settings.title': {
    fr: 'Réglages',
    en: 'Settings',
    es: 'Ajustes',
  },
  'settings.chrome.search': {
    fr: 'Rechercher ({{mod}}F)',
    en: 'Search ({{mod}}F)',
    es: 'Buscar ({{mod}}F)',
  },
  'settings.chrome.noResults': {
    fr: 'Aucun réglage ne correspond.',
    en: 'No setting matches.',
    es: 'Ningún ajuste coincide.',
  },
  'settings.about.retry': { fr: 'Réessayer', en: 'Retry', es: 'Reintentar' },
  'settings.group.appearance': { fr: 'Ton espace', en: 'Your space', es: 'Tu espacio' },
  'settings.group.data': { fr: 'Tes données', en: 'Your data', es: 'Tus datos' },
  'settings.group.ai': {
    fr: 'IA et connexions',
    en: 'AI and connections',
    es: 'IA y conexiones',
  },
  'settings.group.help': { fr: 'Aide et compte', en: 'Help and account', es: 'Ayuda y cuenta' },
  'settings.tab.appearance': {
    fr: 'Apparence',
    en: 'Appearance',
    es: 'Apariencia',
  },
  'settings.tab.reading': {
    fr: 'Lecture',
    en: 'Reading',
    es: 'Lectura',
  },
  'settings.tab.general': {
    fr: 'Général',
    en: 'General',
    es: 'General',
  },
  'settings.saved.now': {
    fr: 'Enregistré à l’instant',
    en: 'Saved just now',
    es: 'Guardado ahora mismo',
  },
  'settings.unreadable': {
    fr: 'Tes réglages n’ont pas pu être lus. Le fichier est gardé tel quel.',
    en: 'Your settings could not be read. The file is kept as it is.',
    es: 'No se han podido leer tus ajustes. El archivo se conserva tal cual.',
  },
  'settings.beginAnew': {
    fr: 'Repartir de réglages neufs…',
    en: 'Begin with new settings…',
    es: 'Empezar con ajustes nuevos…',
  },
  'settings.saved.seconds': {
    fr: 'Enregistré il y a {{n}} s',
    en: 'Saved {{n}} s ago',
    es: 'Guardado hace {{n}} s',
  },
  'settings.saved.minutes': {
    fr: 'Enregistré il y a {{n}} min',
    en: 'Saved {{n}} min ago',
    es: 'Guardado hace {{n}} min',
  },
  'settings.saved.done': { fr: 'Enregistré', en: 'Saved', es: 'Guardado' },
  'settings.saveFailed': {
    fr: 'Non enregistré. Réessaie.',
    en: 'Not saved. Try again.',
    es: 'No se guardó. Inténtalo de nuevo.',
  },
  'settings.general.intro': {
    fr: 'Ta langue, et la place que prend Orvane.',
    en: 'Your language, and the room that Orvane takes.',
    es: 'Tu idioma, y el sitio que ocupa Orvane.',
  },
  'settings.general.language': {
    fr: 'Langue de l’interface',
    en: 'Interface language',
    es: 'Idioma de la interfaz',
  },
  'settings.general.rememberWindow': {
    fr: 'Retenir la place et la taille de la fenêtre',
    en: 'Remember window position + size on quit',
    es: 'Recordar la posición y el tamaño de la ventana',
  },
  'settingsView.appearance.intro': {
    fr: 'Ce que tu vois tous les jours. Chaque changement s’applique aussitôt.',
    en: 'What you see every day. Every change applies at once.',
    es: 'Lo que ves todos los días. Cada cambio se aplica al momento.',
  },
  'settingsView.appearance.theme': {
    fr: 'Thème',
    en: 'Theme',
    es: 'Tema',
  },
  'settingsView.appearance.theme.dark': {
    fr: 'Sombre',
    en: 'Dark',
    es: 'Oscuro',
  },
  'settingsView.appearance.theme.light': {
    fr: 'Clair',
    en: 'Light',
    es: 'Claro',
  },
  'settingsView.appearance.accent': {
    fr: 'Couleur d’accent',
    en: 'Accent color',
    es: 'Color de acento',
  },
  'settingsView.appearance.accent.violet': {
    fr: 'Violet',
    en: 'Violet',
    es: 'Violeta',
  },
  'settingsView.appearance.accent.amber': {
    fr: 'Ambre',
    en: 'Amber',
    es: 'Ámbar',
  },
  'settingsView.appearance.accent.emerald': {
    fr: 'Émeraude',
    en: 'Emerald',
    es: 'Esmeralda',
  },
  'settingsView.appearance.accent.rose': {
    fr: 'Rose',
    en: 'Rose',
    es: 'Rosa',
  },
  'settingsView.appearance.accent.blue': {
    fr: 'Bleu',
    en: 'Blue',
    es: 'Azul',
  },
  'settingsView.appearance.accent.red': {
    fr: 'Rouge',
    en: 'Red',
    es: 'Rojo',
  },
  'settingsView.appearance.density': {
    fr: 'Densité',
    en: 'UI density',
    es: 'Densidad',
  },
  'settingsView.appearance.density.compact': {
    fr: 'Compacte',
    en: 'Compact',
    es: 'Compacta',
  },
  'settingsView.appearance.density.normal': {
    fr: 'Normale',
    en: 'Normal',
    es: 'Normal',
  },
  'settingsView.appearance.density.spacious': {
    fr: 'Aérée',
    en: 'Spacious',
    es: 'Amplia',
  },
  'settingsView.appearance.font': {
    fr: 'Police',
    en: 'Font',
    es: 'Tipografía',
  },
  'settingsView.appearance.font.system': {
    fr: 'Système',
    en: 'System',
    es: 'Sistema',
  },
  'settingsView.appearance.fontHint': {
    fr: 'Système : la police de ton ordinateur. Le code reste à chasse fixe.',
    en: 'System: your computer’s own font. Code stays monospaced.',
    es: 'Sistema: la tipografía de tu ordenador. El código sigue siendo monoespaciado.',
  },
  'settingsView.appearance.fontScale': {
    fr: 'Taille du texte · {{scale}}×',
    en: 'Font scale · {{scale}}×',
    es: 'Tamaño del texto · {{scale}}×',
  },
  'settingsView.appearance.reducedMotion': {
    fr: 'Animations réduites',
    en: 'Reduced motion',
    es: 'Movimiento reducido',
  },
  'settingsView.appearance.reducedMotion.auto': {
    fr: 'Auto (système)',
    en: 'Auto (system)',
    es: 'Auto (sistema)',
  },
  'settingsView.appearance.reducedMotion.on': {
    fr: 'Activé',
    en: 'On',
    es: 'Activado',
  },
  'settingsView.appearance.reducedMotion.off': {
    fr: 'Désactivé',
    en: 'Off',
    es: 'Desactivado',
  },
  'settingsView.appearance.noteFullWidth': {
    fr: 'Notes en pleine largeur',
    en: 'Full-width notes',
    es: 'Notas a todo el ancho',
  },
  'settingsView.appearance.editorLive': {
    fr: 'Éditeur live',
    en: 'Live editor',
    es: 'Editor en vivo',
  },
  'settingsView.appearance.editorLiveHint': {
    fr: 'On écrit dans la typographie de la lecture ; la syntaxe n’apparaît que sous le curseur.',
    en: 'You write in the typography of reading; syntax shows only under the cursor.',
    es: 'Escribes con la tipografía de la lectura; la sintaxis solo aparece bajo el cursor.',
  },
  'settingsView.reading.intro': {
    fr: 'La même règle quand tu lis et quand tu écris.',
    en: 'The same rule when you read and when you write.',
    es: 'La misma regla cuando lees y cuando escribes.',
  },
  'settingsView.reading.strictBreaks': {
    fr: 'Retours à la ligne stricts',
    en: 'Strict line breaks',
    es: 'Saltos de línea estrictos',
  },
  'settingsView.reading.strictBreaksHint': {
    fr: 'Activé : un retour à la ligne simple est fusionné dans son paragraphe ; laisse une ligne vide pour en commencer un nouveau.',
    en: 'On: a single line break joins its paragraph; leave an empty line to begin a new one.',
    es: 'Activado: un salto de línea simple se une a su párrafo; deja una línea vacía para empezar otro.',
  },
  'settingsView.reading.footer': {
    fr: 'Afficher liens et notes proches sous les notes',
    en: 'Show links and near notes below notes',
    es: 'Mostrar enlaces y notas cercanas bajo las notas',
  },
  'settingsView.reading.footerHint': {
    fr: 'Liens sortants et entrants, notes proches et compteur de mots, après la fin de la note.',
    en: 'Links out and in, near notes and the word count, after the end of the note.',
    es: 'Enlaces salientes y entrantes, notas cercanas y contador de palabras, al final de la nota.',
  },
  'settings.general.archetype': {
    fr: 'Mode d’organisation',
    en: 'Organization mode',
    es: 'Modo de organización',
  },
  'settings.general.archetypeHint': {
    fr: 'Ordre : tu ranges dans des dossiers. Flux : tu relies librement. Une préférence de navigation, qui ne déplace aucun fichier.',
    en: 'Order = you file into folders; Flow = you link freely. It’s a navigation preference — it moves no files.',
    es: 'Orden: archivas en carpetas. Flujo: enlazas libremente. Es una preferencia de navegación: no mueve ningún archivo.',
  },
  'settings.general.archetypeOrder': {
    fr: 'Ordre — dossiers',
    en: 'Order — folders',
    es: 'Orden: carpetas',
  },
  'settings.general.archetypeFlow': {
    fr: 'Flux — liens',
    en: 'Flow — links',
    es: 'Flujo: enlaces',
  },
  'settings.general.background': {
    fr: 'Garder Orvane actif en arrière-plan',
    en: 'Keep Orvane running in the background',
    es: 'Mantener Orvane en segundo plano',
  },
  'settings.general.backgroundHint': {
    fr: 'Orvane reste actif quand tu fermes la fenêtre : il continue en arrière-plan et se rouvre depuis la barre des menus. Il s’arrête quand ta machine est éteinte ou en veille : ce n’est pas un serveur.',
    en: 'Orvane stays active when you close the window: it keeps working in the background and reopens from the menu bar. It stops when your machine is off or asleep — it’s not a server.',
    es: 'Orvane sigue activo cuando cierras la ventana: continúa en segundo plano y se reabre desde la barra de menús. Se detiene cuando tu equipo está apagado o en reposo: no es un servidor.',
  },
  'settings.general.backgroundNoIcon': {
    fr: 'Ton bureau n’a pas de place pour l’icône qui le ramène : fermer la fenêtre quitte Orvane.',
    en: 'Your desktop has no place for the icon that brings it back: closing the window quits Orvane.',
    es: 'Tu escritorio no tiene sitio para el icono que lo devuelve: al cerrar la ventana se cierra Orvane.',
  },
  'settings.general.wrapped': {
    fr: 'Ton année en images',
    en: 'Your year in pictures',
    es: 'Tu año en imágenes',
  },
  'settings.general.wrappedOpen': { fr: 'Revoir l’année', en: 'See the year', es: 'Ver el año' },
  'settings.general.wrappedTip': {
    fr: 'L’univers repousse note après note, puis raconte ton année.',
    en: 'The universe grows back note by note, then tells your year.',
    es: 'El universo vuelve a crecer nota a nota y cuenta tu año.',
  },
  'settings.general.onboarding': {
    fr: 'Premier lancement — les questions du début',
    en: 'Onboarding — initial setup wizard',
    es: 'Primer inicio: las preguntas del principio',
  },
  'settings.general.replayOnboarding': {
    fr: 'Revoir le premier lancement',
    en: 'Replay onboarding',
    es: 'Repetir el primer inicio',
  },
  'settings.general.startGuide': {
    fr: 'Guide de démarrage',
    en: 'Getting started guide',
    es: 'Guía de inicio',
  },
  'settings.general.startGuideOpen': {
    fr: 'Revoir le guide',
    en: 'Replay the guide',
    es: 'Volver a ver la guía',
  },
  'settings.general.startGuideTip': {
    fr: 'Quatre étapes : ta page, ajouter un document, écrire une note, parler à Kivo.',
    en: 'Four steps: the dashboard, adding a document, writing a note, talking to Kivo.',
    es: 'Cuatro pasos: tu página, añadir un documento, escribir una nota, hablar con Kivo.',
  },
  'settings.general.replayTip': {
    fr: 'Ton univers reste comme il est.',
    en: 'Your universe stays as it is.',
    es: 'Tu universo se queda como está.',
  },
} as const satisfies Texts;
