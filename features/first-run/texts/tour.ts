// The guided tour through the main window.

import type { Texts } from '#contract/texts/languages.ts';

/**
 * Supplies the buttons, closing toast and stops of a guided tour; a stop has a title and a
 * description, while the tip is optional: `dashboard`, `flashcards` and `settings` have none. The
 * `fs` stops form a group of their own about cards, documents, notes and Kivo. Shortcut markers
 * touch the key with nothing between, so the value put in must bring its own separator: "Ctrl+"
 * turns `{{mod}}K` into "Ctrl+K", and `{{mod}}{{alt}}R` needs one from both. The key letters are
 * plain text here, so a changed shortcut must be changed in all three languages.
 */
export const TOUR_TEXTS = {
  'tour.skip': { fr: 'Passer', en: 'Skip', es: 'Omitir' },
  'tour.prev': { fr: 'Précédent', en: 'Previous', es: 'Anterior' },
  'tour.next': { fr: 'Suivant', en: 'Next', es: 'Siguiente' },
  'tour.done': { fr: 'Terminer', en: 'Finish', es: 'Terminar' },
  'tour.toast.done': {
    fr: 'Tour terminé — {{mod}}? pour revoir les raccourcis',
    en: 'Tour complete — {{mod}}? to review the shortcuts',
    es: 'Visita terminada: {{mod}}? para volver a ver los atajos',
  },
  'tour.welcome.title': {
    fr: 'Bienvenue dans ORVANE',
    en: 'Welcome to ORVANE',
    es: 'Te damos la bienvenida a ORVANE',
  },
  'tour.welcome.desc': {
    fr: 'Ton second cerveau, construit sur ton vault. Il lit tes notes, propose liens et rappels — tu gardes le dernier mot. Ce guide fait le tour de chaque outil, démonstrations comprises.',
    en: 'Your second brain, built on your vault. It reads your notes, proposes links and reminders — you keep the final say. This guide walks through every tool, live demos included.',
    es: 'Tu segundo cerebro, construido sobre tu universo. Lee tus notas, propone enlaces y recordatorios, y tú tienes la última palabra. Esta guía recorre cada herramienta, con demostraciones.',
  },
  'tour.welcome.tip': {
    fr: 'Deux minutes. Échap pour passer.',
    en: 'Two minutes. Esc to skip.',
    es: 'Dos minutos. Esc para omitir.',
  },
  'tour.dashboard.title': { fr: "Aujourd'hui", en: 'Today', es: 'Hoy' },
  'tour.dashboard.desc': {
    fr: "Ton point de départ : des blocs qui remontent ce qui compte — à trier, à réviser, tes objectifs. Pas un mur d'informations.",
    en: 'Your starting point: blocks that surface what matters — to triage, to review, your objectives. Not a wall of information.',
    es: 'Tu punto de partida: bloques que muestran lo que importa (por clasificar, por repasar, tus objetivos). No un muro de información.',
  },
  'tour.tree.title': { fr: 'Notes', en: 'Notes', es: 'Notas' },
  'tour.tree.desc': {
    fr: "L'arborescence de ton vault. ORVANE la range pour toi — aucune taxonomie à maintenir.",
    en: "Your vault's tree. ORVANE files it for you — no taxonomy to maintain.",
    es: 'El árbol de tu universo. ORVANE lo ordena por ti: no hay taxonomía que mantener.',
  },
  'tour.tree.tip': {
    fr: "Ce bouton du rail l'ouvre et la referme ({{mod}}B).",
    en: 'This rail button opens and closes it ({{mod}}B).',
    es: 'Este botón de la barra lo abre y lo cierra ({{mod}}B).',
  },
  'tour.cmdk.title': { fr: '{{mod}}K — Chercher', en: '{{mod}}K — Search', es: '{{mod}}K: buscar' },
  'tour.cmdk.desc': {
    fr: 'Une seule barre pour chercher une note et atteindre chaque outil : Bibliothèque, Tensions, Firmware, Inbox, Tisser, Réorganiser, Feedback. Tape le nom de ce que tu veux ouvrir.',
    en: 'One bar to find a note and reach every tool: Library, Tensions, Firmware, Inbox, Weave, Reorganize, Feedback. Type the name of what you want to open.',
    es: 'Una sola barra para encontrar una nota y llegar a cada herramienta: Biblioteca, Tensiones, Firmware, Inbox, Tejer, Reorganizar, Feedback. Escribe el nombre de lo que quieres abrir.',
  },
  'tour.cmdk.tip': {
    fr: "C'est aussi ici que ce guide se rejoue.",
    en: 'This is also where this guide replays.',
    es: 'Esta guía también se repite desde aquí.',
  },
  'tour.flashcards.title': { fr: 'Révision', en: 'Review', es: 'Repaso' },
  'tour.flashcards.desc': {
    fr: 'La révision espacée sur tes propres notes : ORVANE génère les cartes, tu révises ce qui est dû, ta mémoire suit.',
    en: 'Spaced repetition on your own notes: ORVANE generates the cards, you review what is due, your memory follows.',
    es: 'El repaso espaciado sobre tus propias notas: ORVANE genera las tarjetas, tú repasas lo que toca y tu memoria te sigue.',
  },
  'tour.map3d.title': { fr: 'La carte', en: 'The map', es: 'El mapa' },
  'tour.map3d.desc': {
    fr: "Ton vault en graphe spatial : chaque note est un nœud, chaque lien un fil. Un mode d'exploration ponctuel — le quotidien se vit ici, dans le Hub.",
    en: 'Your vault as a spatial graph: every note a node, every link a thread. An occasional exploration mode — daily life happens here, in the Hub.',
    es: 'Tu vault en el espacio: cada nota es un punto, cada enlace un hilo. Un modo para explorar de vez en cuando; el día a día se vive aquí, en el Hub.',
  },
  'tour.map3d.tip': {
    fr: '{{mod}}H pour revenir au Hub depuis la carte.',
    en: '{{mod}}H returns to the Hub from the map.',
    es: '{{mod}}H para volver al Hub desde el mapa.',
  },
  'tour.settings.title': { fr: 'Réglages', en: 'Settings', es: 'Ajustes' },
  'tour.settings.desc': {
    fr: 'Clés IA, thème, vaults secondaires, raccourcis : tout se règle ici.',
    en: 'AI keys, theme, secondary vaults, shortcuts: everything is set here.',
    es: 'Claves de IA, tema, universos secundarios, atajos: todo se ajusta aquí.',
  },
  'tour.pdfDrop.title': {
    fr: "Dépose un PDF pour l'atomiser",
    en: 'Drop a PDF to atomize it',
    es: 'Suelta un PDF para atomizarlo',
  },
  'tour.pdfDrop.desc': {
    fr: "Livre, article : dépose le PDF n'importe où dans la fenêtre. ORVANE le découpe selon sa structure réelle et en fait des notes atomiques, avec fiche source.",
    en: 'Book, article: drop the PDF anywhere in the window. ORVANE breaks it down by its real structure and turns it into atomic notes, with a source card.',
    es: 'Libro o artículo: suelta el PDF en cualquier parte de la ventana. ORVANE lo divide según su estructura real y lo convierte en notas atómicas, con su ficha de fuente.',
  },
  'tour.pdfDrop.tip': {
    fr: 'Depuis la Bibliothèque, le bouton « Atomiser » fait la même chose sans drag.',
    en: 'From the Library, the "Atomize" button does the same thing without dragging.',
    es: 'Desde la Biblioteca, el botón «Atomizar» hace lo mismo sin arrastrar.',
  },
  'tour.resurface.title': {
    fr: 'Le rituel du jour',
    en: 'The daily ritual',
    es: 'El ritual del día',
  },
  'tour.resurface.desc': {
    fr: 'Chaque matin, cinq cartes remontent ce que tu allais oublier : une note passée, une tension, une carte due, une connexion neuve, un angle mort. Le voici, en vrai.',
    en: 'Every morning, five cards bring back what you were about to forget: a past note, a tension, a due card, a fresh connection, a blind spot. Here it is, for real.',
    es: 'Cada mañana, cinco tarjetas traen de vuelta lo que ibas a olvidar: una nota pasada, una tensión, una tarjeta pendiente, una conexión nueva, un ángulo muerto. Aquí está, de verdad.',
  },
  'tour.resurface.tip': {
    fr: "S'ouvre seul le matin. Sinon {{mod}}{{alt}}R ou le bouton du tableau de bord.",
    en: 'Opens on its own in the morning. Otherwise {{mod}}{{alt}}R or the dashboard button.',
    es: 'Se abre solo por la mañana. Si no, {{mod}}{{alt}}R o el botón del panel.',
  },
  'tour.end.title': { fr: "C'est chez toi", en: 'This is your place', es: 'Estás en tu casa' },
  'tour.end.desc': {
    fr: "Commence simplement : écris une idée dans une nouvelle note. Demain matin, ton rituel t'attend.",
    en: 'Start simple: write one idea in a new note. Tomorrow morning, your ritual will be waiting.',
    es: 'Empieza con algo sencillo: escribe una idea en una nota nueva. Mañana por la mañana te espera tu ritual.',
  },
  'tour.end.tip': {
    fr: 'Revoir ce guide : {{mod}}K → Guide complet. {{mod}}? liste les raccourcis.',
    en: 'Replay this guide: {{mod}}K → Full guide. {{mod}}? lists the shortcuts.',
    es: 'Volver a ver esta guía: {{mod}}K → Guía completa. {{mod}}? muestra los atajos.',
  },
  'tour.fsCards.title': { fr: 'Ton tableau de bord', en: 'Your dashboard', es: 'Tu panel' },
  'tour.fsCards.desc': {
    fr: "Bienvenue. Chaque bloc est une carte : ce qui remonte du passé, ce qui se contredit, ce qui est à réviser. Le matin, tu ouvres ORVANE et tu lis ces cartes — c'est tout le rituel.",
    en: 'Welcome. Each block is a card: what resurfaces from the past, what contradicts itself, what is due for review. In the morning you open ORVANE and read these cards — that is the whole ritual.',
    es: 'Te damos la bienvenida. Cada bloque es una tarjeta: lo que vuelve del pasado, lo que se contradice, lo que toca repasar. Por la mañana abres ORVANE y lees estas tarjetas: ese es todo el ritual.',
  },
  'tour.fsCards.tip': {
    fr: 'Rien à ranger, rien à classer : les cartes se remplissent de ce que tu as déjà écrit.',
    en: 'Nothing to file, nothing to sort: the cards fill up with what you have already written.',
    es: 'Nada que ordenar, nada que clasificar: las tarjetas se llenan con lo que ya has escrito.',
  },
  'tour.fsDocument.title': {
    fr: 'Ajouter un document',
    en: 'Add a document',
    es: 'Añadir un documento',
  },
  'tour.fsDocument.desc': {
    fr: "Ce bouton met le document là où tu travailles : dans la conversation avec Kivo si elle est ouverte, sinon dans l'Inbox, à trier. Tu peux aussi le déposer n'importe où dans la fenêtre. L'analyse — le découpage en notes et en fiches — reste un bouton « Analyser » que tu choisis.",
    en: 'This button puts the document where you are working: into the conversation with Kivo if it is open, otherwise into the Inbox, to sort. You can also drop it anywhere in the window. The analysis — breaking it into notes and source sheets — stays an “Analyze” button that you choose.',
    es: 'Este botón pone el documento donde estás trabajando: en la conversación con Kivo si está abierta; si no, en el Inbox, por clasificar. También puedes soltarlo en cualquier parte de la ventana. El análisis, que lo divide en notas y fichas, sigue siendo un botón «Analizar» que tú eliges.',
  },
  'tour.fsDocument.tip': {
    fr: 'Un document copié à la main dans le dossier du vault est repéré et proposé ici.',
    en: 'A document copied by hand into the vault folder is spotted and offered here.',
    es: 'Un documento copiado a mano en la carpeta del universo se detecta y se propone aquí.',
  },
  'tour.fsNote.title': { fr: 'Écrire une note', en: 'Write a note', es: 'Escribir una nota' },
  'tour.fsNote.desc': {
    fr: "Une idée qui passe : tu l'écris ici, elle arrive dans l'Inbox, et ORVANE t'aide à la ranger. Depuis n'importe quel écran de l'app, le raccourci ouvre une page vide.",
    en: 'An idea passing through: write it here, it lands in the Inbox, and ORVANE helps you file it. From any screen of the app, the shortcut opens a blank page.',
    es: 'Una idea que pasa: la escribes aquí, llega al Inbox y ORVANE te ayuda a ordenarla. Desde cualquier pantalla de la aplicación, el atajo abre una página en blanco.',
  },
  'tour.fsNote.tip': {
    fr: "Une note courte vaut mieux qu'une note parfaite. Le tri, c'est le travail du système.",
    en: "A short note beats a perfect one. Sorting is the system's job.",
    es: 'Más vale una nota corta que una nota perfecta. Clasificar es trabajo del sistema.',
  },
  'tour.fsKivo.title': { fr: 'Parler à Kivo', en: 'Talk to Kivo', es: 'Hablar con Kivo' },
  'tour.fsKivo.desc': {
    fr: "Ouvre Kivo ici et écris ta question : il cherche dans TES notes, cite ses sources, et propose — il n'écrit jamais sans ton accord.",
    en: 'Open Kivo here and type your question: it searches YOUR notes, cites its sources, and proposes — it never writes without your approval.',
    es: 'Abre Kivo aquí y escribe tu pregunta: busca en TUS notas, cita sus fuentes y propone; nunca escribe sin tu acuerdo.',
  },
  'tour.fsKivo.tip': {
    fr: "Demande-lui « qu'est-ce que j'ai écrit sur… » pour voir ce qu'il retrouve.",
    en: 'Ask it “what have I written about…” to see what it digs up.',
    es: 'Pregúntale «¿qué he escrito sobre…?» para ver lo que encuentra.',
  },
} as const satisfies Texts;
