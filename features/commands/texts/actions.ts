// What the application can do: each action's name and what it does. Requests in any language are held
// against all three.

import type { Texts } from '#contract/texts/languages.ts';

export const ACTION_TEXTS = {
  'actions.revision.open.desc': {
    fr: 'Ouvre les cartes à réviser.',
    en: 'Open the cards to review.',
    es: 'Abre las tarjetas por repasar.',
  },
  'actions.revision.start.title': {
    fr: 'Commencer la révision',
    en: 'Start reviewing',
    es: 'Empezar el repaso',
  },
  'actions.revision.start.desc': {
    fr: 'Lance la révision du paquet qui a le plus de cartes à revoir.',
    en: 'Start with the deck that has the most cards due.',
    es: 'Empieza por el mazo con más tarjetas pendientes.',
  },
  'actions.quiz.take.title': {
    fr: 'Faire le quiz d’une note',
    en: 'Take the quiz of a note',
    es: 'Hacer el cuestionario de una nota',
  },
  'actions.quiz.take.desc': {
    fr: 'Pose les questions qui sont dans une note.',
    en: 'Ask the questions that a note holds.',
    es: 'Hace las preguntas que contiene una nota.',
  },
  'actions.tensions.open.desc': {
    fr: 'Montre les notes qui se contredisent.',
    en: 'Show notes that contradict each other.',
    es: 'Muestra las notas que se contradicen.',
  },
  'actions.library.open.desc': {
    fr: 'Ouvre les sources, les auteurs et les livres.',
    en: 'Open the sources, authors and books.',
    es: 'Abre las fuentes, los autores y los libros.',
  },
  'actions.map.open.desc': {
    fr: 'Montre la carte des notes en 3D.',
    en: 'Show the map of the notes in 3D.',
    es: 'Muestra el mapa de las notas en 3D.',
  },
  'actions.note.open.title': { fr: 'Ouvrir une note', en: 'Open a note', es: 'Abrir una nota' },
  'actions.note.open.desc': {
    fr: 'Ouvre une note dans le lecteur.',
    en: 'Open a note in the reader.',
    es: 'Abre una nota en el lector.',
  },
  'actions.visualize.title': {
    fr: 'Visualiser un passage',
    en: 'Visualize a passage',
    es: 'Visualizar un pasaje',
  },
  'actions.visualize.desc': {
    fr: 'Prépare un dessin ou un schéma d’un passage de la note.',
    en: 'Prepare a drawing or a diagram of a passage of the note.',
    es: 'Prepara un dibujo o un diagrama de un pasaje de la nota.',
  },
  'actions.document.add.desc': {
    fr: 'Choisit un fichier à ajouter à l’univers.',
    en: 'Choose a file to add to the universe.',
    es: 'Elige un archivo para añadir al universo.',
  },
  'actions.settings.open.desc': {
    fr: 'Ouvre les réglages de l’application.',
    en: 'Open the settings of the application.',
    es: 'Abre los ajustes de la aplicación.',
  },
  'actions.note.trash.title': {
    fr: 'Supprimer une note',
    en: 'Delete a note',
    es: 'Eliminar una nota',
  },
  'actions.note.trash.desc': {
    fr: 'Met une note à la corbeille.',
    en: 'Move a note to the trash.',
    es: 'Mueve una nota a la papelera.',
  },
  'actions.assistants.open.desc': {
    fr: 'Montre les assistants extérieurs et ce qu’ils proposent.',
    en: 'Show outside assistants and what they propose.',
    es: 'Muestra los asistentes externos y lo que proponen.',
  },
  'actions.resurface.open.desc': {
    fr: 'Ramène cinq idées oubliées, en 90 secondes.',
    en: 'Bring back five forgotten ideas, in 90 seconds.',
    es: 'Recupera cinco ideas olvidadas, en 90 segundos.',
  },
  'actions.history.open.title': {
    fr: 'Historique',
    en: 'History',
    es: 'Historial',
  },
  'actions.history.open.desc': {
    fr: 'Montre les derniers changements, et les annule.',
    en: 'Show the latest changes, and undo them.',
    es: 'Muestra los últimos cambios, y los deshace.',
  },
  'actions.note.rename.title': {
    fr: 'Renommer une note',
    en: 'Rename a note',
    es: 'Renombrar una nota',
  },
  'actions.note.rename.desc': {
    fr: 'Change le nom d’une note ; les liens suivent.',
    en: 'Change the name of a note; links follow.',
    es: 'Cambia el nombre de una nota; los enlaces la siguen.',
  },
  'actions.note.move.title': { fr: 'Déplacer une note', en: 'Move a note', es: 'Mover una nota' },
  'actions.note.move.desc': {
    fr: 'Range une note dans un autre dossier ; les liens suivent.',
    en: 'Put a note in another folder; links follow.',
    es: 'Pone una nota en otra carpeta; los enlaces la siguen.',
  },
  'actions.map.focus.title': {
    fr: 'Mode Focus de la carte',
    en: 'Focus mode of the map',
    es: 'Modo Enfoque del mapa',
  },
  'actions.map.focus.desc': {
    fr: 'Ne garde sur la carte que les notes repères.',
    en: 'Keep only the landmark notes on the map.',
    es: 'Deja en el mapa solo las notas de referencia.',
  },
  'actions.moc.folder.title': {
    fr: 'Régénérer la MOC d’un dossier',
    en: 'Regenerate the MOC of a folder',
    es: 'Regenerar el MOC de una carpeta',
  },
  'actions.moc.folder.desc': {
    fr: 'Réécrit le sommaire d’un dossier.',
    en: 'Write the contents page of a folder anew.',
    es: 'Reescribe el índice de una carpeta.',
  },
  'actions.ingest.link.desc': {
    fr: 'Ajoute ce que contient une page web.',
    en: 'Add what a web page holds.',
    es: 'Añade lo que contiene una página web.',
  },
  'actions.askkivo.open.desc': {
    fr: 'Ouvre la conversation avec Kivo.',
    en: 'Open the conversation with Kivo.',
    es: 'Abre la conversación con Kivo.',
  },
  'actions.revue.open.desc': {
    fr: 'Montre tout ce qui attend un oui ou un non.',
    en: 'Show all that waits for a yes or a no.',
    es: 'Muestra todo lo que espera un sí o un no.',
  },
  'actions.revue.link.desc': {
    fr: 'Cherche les liens qui manquent entre les notes.',
    en: 'Look for links missing between notes.',
    es: 'Busca los enlaces que faltan entre notas.',
  },
  'actions.firmware.open.desc': {
    fr: 'Ouvre les modèles mentaux.',
    en: 'Open the mental models.',
    es: 'Abre los modelos mentales.',
  },
  'actions.revue.classify.desc': {
    fr: 'Propose un dossier pour chaque note de l’inbox.',
    en: 'Propose a folder for each note of the inbox.',
    es: 'Propone una carpeta para cada nota de la bandeja.',
  },
  'actions.revue.tidy.desc': {
    fr: 'Propose un meilleur ordre pour les dossiers.',
    en: 'Propose a better order for the folders.',
    es: 'Propone un orden mejor para las carpetas.',
  },
  'actions.feedback.open.desc': {
    fr: 'Envoie un problème ou une idée à ceux qui font Orvane.',
    en: 'Send a problem or an idea to the makers of Orvane.',
    es: 'Envía un problema o una idea a quienes hacen Orvane.',
  },
  'actions.dashboard.open.desc': {
    fr: 'Ouvre la page d’accueil.',
    en: 'Open the home page.',
    es: 'Abre la página de inicio.',
  },
  'actions.wrapped.open.desc': {
    fr: 'Raconte l’année en images.',
    en: 'Tell the year in pictures.',
    es: 'Cuenta el año en imágenes.',
  },
  'actions.view.mode.desc': {
    fr: 'Choisit entre Hub, Explore et Map.',
    en: 'Choose between Hub, Explore and Map.',
    es: 'Elige entre Hub, Explore y Map.',
  },
  'actions.view.filters.desc': {
    fr: 'Choisit ce que la carte montre.',
    en: 'Choose what the map shows.',
    es: 'Elige lo que muestra el mapa.',
  },
  'actions.view.foldertree.desc': {
    fr: 'Montre ou cache les dossiers.',
    en: 'Show or hide the folders.',
    es: 'Muestra u oculta las carpetas.',
  },
  'actions.view.planetary.desc': {
    fr: 'Range la carte en sphères.',
    en: 'Arrange the map in spheres.',
    es: 'Ordena el mapa en esferas.',
  },
  'actions.view.reset.desc': {
    fr: 'Ramène la caméra à son point de départ.',
    en: 'Take the camera back to where it began.',
    es: 'Devuelve la cámara a su punto de partida.',
  },
  'actions.objectives.regenerate.desc': {
    fr: 'Propose d’autres objectifs pour la journée.',
    en: 'Propose other objectives for the day.',
    es: 'Propone otros objetivos para el día.',
  },
  'actions.guide.start.desc': {
    fr: 'Reprend les premiers pas depuis le début.',
    en: 'Go through the first steps again.',
    es: 'Repite los primeros pasos desde el principio.',
  },
  'actions.guide.full.desc': {
    fr: 'Fait le tour de toute l’application.',
    en: 'Go all the way around the application.',
    es: 'Recorre toda la aplicación.',
  },
  'actions.changelog.open.desc': {
    fr: 'Dit ce qui a changé dans cette version.',
    en: 'Tell what changed in this version.',
    es: 'Cuenta qué ha cambiado en esta versión.',
  },
  'actions.shortcuts.open.desc': {
    fr: 'Montre tous les raccourcis.',
    en: 'Show all the shortcuts.',
    es: 'Muestra todos los atajos.',
  },
  'actions.nav.back.desc': {
    fr: 'Revient à la note d’avant.',
    en: 'Go back to the note before.',
    es: 'Vuelve a la nota anterior.',
  },
  'actions.nav.forward.desc': {
    fr: 'Va à la note d’après.',
    en: 'Go on to the note after.',
    es: 'Va a la nota siguiente.',
  },
  'actions.universe.switch.desc': {
    fr: 'Ouvre un autre univers, ou un dossier de notes.',
    en: 'Open another universe, or a folder of notes.',
    es: 'Abre otro universo, o una carpeta de notas.',
  },
  'actions.selection.clear.desc': {
    fr: 'Ne sélectionne plus rien sur la carte.',
    en: 'Select nothing on the map any more.',
    es: 'Deja de seleccionar en el mapa.',
  },
  'actions.moc.regenerate.desc': {
    fr: 'Réécrit le sommaire du dossier de la note sélectionnée.',
    en: 'Write the contents page of the selected note’s folder anew.',
    es: 'Reescribe el índice de la carpeta de la nota seleccionada.',
  },
  'actions.note.create.title': { fr: 'Créer une note', en: 'Create a note', es: 'Crear una nota' },
  'actions.note.create.desc': {
    fr: 'Propose une nouvelle note à partir d’une demande.',
    en: 'Propose a new note from a request.',
    es: 'Propone una nota nueva a partir de una petición.',
  },
  'actions.note.edit.title': { fr: 'Modifier une note', en: 'Edit a note', es: 'Editar una nota' },
  'actions.note.edit.desc': {
    fr: 'Propose des changements précis dans une note.',
    en: 'Propose precise changes in a note.',
    es: 'Propone cambios precisos en una nota.',
  },
  'actions.links.add.title': { fr: 'Relier des notes', en: 'Link notes', es: 'Enlazar notas' },
  'actions.links.add.desc': {
    fr: 'Propose des liens vers les notes qui parlent de la même chose.',
    en: 'Propose links to notes about the same thing.',
    es: 'Propone enlaces a las notas que hablan de lo mismo.',
  },
  'actions.tension.note.title': {
    fr: 'Réconcilier deux notes',
    en: 'Reconcile two notes',
    es: 'Reconciliar dos notas',
  },
  'actions.tension.note.desc': {
    fr: 'Propose une note sur ce qui oppose deux notes.',
    en: 'Propose a note on what sets two notes against each other.',
    es: 'Propone una nota sobre lo que opone a dos notas.',
  },
  'actions.flashcards.create.title': {
    fr: 'Créer des cartes de révision',
    en: 'Create flashcards',
    es: 'Crear tarjetas de repaso',
  },
  'actions.flashcards.create.desc': {
    fr: 'Propose des cartes tirées d’une note.',
    en: 'Propose cards drawn from a note.',
    es: 'Propone tarjetas sacadas de una nota.',
  },
  'actions.quiz.add.title': {
    fr: 'Ajouter un quiz à une note',
    en: 'Add a quiz to a note',
    es: 'Añadir un cuestionario a una nota',
  },
  'actions.quiz.add.desc': {
    fr: 'Propose des questions à la fin d’une note.',
    en: 'Propose questions at the end of a note.',
    es: 'Propone preguntas al final de una nota.',
  },
  'actions.profile.remember.title': {
    fr: 'Retenir quelque chose de toi',
    en: 'Remember something about you',
    es: 'Recordar algo de ti',
  },
  'actions.profile.remember.desc': {
    fr: 'Propose d’ajouter une ligne à ton profil.',
    en: 'Propose to add a line to your profile.',
    es: 'Propone añadir una línea a tu perfil.',
  },
  'actions.web.search.title': {
    fr: 'Chercher sur le web',
    en: 'Search the web',
    es: 'Buscar en la web',
  },
  'actions.web.search.desc': {
    fr: 'Cherche en ligne ce que les notes ne disent pas.',
    en: 'Look online for what the notes do not say.',
    es: 'Busca en línea lo que las notas no dicen.',
  },
  'actions.url.read.title': { fr: 'Lire un lien', en: 'Read a link', es: 'Leer un enlace' },
  'actions.url.read.desc': {
    fr: 'Lit la page, la vidéo ou la discussion d’une adresse.',
    en: 'Read the page, video or discussion at an address.',
    es: 'Lee la página, el vídeo o la conversación de una dirección.',
  },
} as const satisfies Texts;
