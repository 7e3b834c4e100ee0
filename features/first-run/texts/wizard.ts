// The setup within the main window: what it asks where the small first window does not, and what it
// finds in a folder that somebody brings along.

import type { Texts } from '#contract/texts/languages.ts';

export const WIZARD_TEXTS = {
  'onboarding.stepQuestionnaire': { fr: 'Questionnaire', en: 'Questionnaire', es: 'Cuestionario' },
  'onboarding.newUniverse.step': { fr: 'Nouvel univers', en: 'New universe', es: 'Nuevo universo' },
  'onboarding.defaultMode': {
    fr: 'Utiliser le mode par défaut',
    en: 'Use default mode',
    es: 'Usar el modo predeterminado',
  },
  'onboarding.defaultModeNote': {
    fr: 'Sans clé, tes notes, la recherche et la carte fonctionnent. L’IA peut attendre.',
    en: 'Without a key, your notes, the search and the map work. The AI can wait.',
    es: 'Sin clave funcionan tus notas, la búsqueda y el mapa. La IA puede esperar.',
  },

  'onboarding.profileQ': {
    fr: 'Tu te reconnais le plus dans quel profil ?',
    en: 'Which profile fits you best?',
    es: '¿Con qué perfil te identificas más?',
  },
  'onboarding.profile.student': {
    fr: "Étudiant·e — j'apprends et je révise",
    en: 'Student — I learn and revise',
    es: 'Estudiante: aprendo y repaso',
  },
  'onboarding.profile.researcher': {
    fr: 'Chercheur·se — je creuse des sources',
    en: 'Researcher — I dig into sources',
    es: 'Investigación: profundizo en fuentes',
  },
  'onboarding.profile.creator': {
    fr: 'Créateur·rice — je produis et je publie',
    en: 'Creator — I produce and publish',
    es: 'Creación: produzco y publico',
  },
  'onboarding.profile.other': {
    fr: 'Autre / un peu de tout',
    en: 'Other / a bit of everything',
    es: 'Otro / un poco de todo',
  },
  'onboarding.projectsQ': {
    fr: 'Tu suis combien de chantiers en parallèle ?',
    en: 'How many things do you juggle at once?',
    es: '¿Cuántas cosas llevas a la vez?',
  },
  'onboarding.projects.0-1': { fr: 'Un seul à la fois', en: 'One at a time', es: 'Una a la vez' },
  'onboarding.projects.2-5': { fr: 'Deux à cinq', en: 'Two to five', es: 'De dos a cinco' },
  'onboarding.projects.6-15': { fr: 'Six ou plus', en: 'Six or more', es: 'Seis o más' },

  'onboarding.vaultTitle': {
    fr: 'Connecte ou crée ton univers',
    en: 'Connect or create your universe',
    es: 'Conecta o crea tu universo',
  },
  'onboarding.vaultDesc': {
    fr: 'Où ranger tes notes ? Trois options — toutes interchangeables après coup.',
    en: 'Where to keep your notes? Three options — all swappable later.',
    es: '¿Dónde guardar tus notas? Tres opciones que puedes cambiar después.',
  },
  'onboarding.optCreate': {
    fr: 'Créer un univers de zéro',
    en: 'Create a universe from scratch',
    es: 'Crear un universo desde cero',
  },
  'onboarding.optCreateDesc': {
    fr: 'Un nouveau dossier dédié — tu choisis son nom et son emplacement.',
    en: 'A new dedicated folder — you pick its name and location.',
    es: 'Una carpeta nueva: eliges su nombre y su ubicación.',
  },
  'onboarding.optExisting': {
    fr: 'Choisir un univers ORVANE existant',
    en: 'Choose an existing ORVANE universe',
    es: 'Elegir un universo ORVANE que ya existe',
  },
  'onboarding.optExistingDesc': {
    fr: 'Tu as déjà un dossier organisé pour ORVANE — pointe-le, on lit tel quel.',
    en: 'You already have a folder set up for ORVANE — point us to it, we read as-is.',
    es: 'Ya tienes una carpeta organizada para ORVANE: señálala y la leemos tal cual.',
  },
  'onboarding.optObsidian': {
    fr: 'Connecter un univers Obsidian',
    en: 'Connect an Obsidian universe',
    es: 'Conectar un universo de Obsidian',
  },
  'onboarding.optObsidianDesc': {
    fr: 'Utilise ton univers Obsidian existant — on lit les .md tels quels, sans rien copier ni convertir.',
    en: 'Use your existing Obsidian universe — we read the .md files as-is, no copying or converting.',
    es: 'Usa tu universo de Obsidian: leemos los .md tal cual, sin copiar ni convertir nada.',
  },
  'onboarding.pickFolder': {
    fr: 'Choisir le dossier…',
    en: 'Pick folder…',
    es: 'Elegir la carpeta…',
  },
  'onboarding.pendingPath': {
    fr: "Aucun dossier sélectionné pour l'instant.",
    en: 'No folder picked yet.',
    es: 'Aún no has elegido ninguna carpeta.',
  },
  'onboarding.uniNameDefault': { fr: 'Mon Univers', en: 'My Universe', es: 'Mi Universo' },
  'onboarding.uniLocationLabel': { fr: 'Emplacement', en: 'Location', es: 'Ubicación' },
  'onboarding.uniUseDefault': {
    fr: "Utiliser l'emplacement par défaut",
    en: 'Use the default location',
    es: 'Usar la ubicación predeterminada',
  },
  'onboarding.uniPickLocation': {
    fr: "Choisir l'emplacement…",
    en: 'Choose location…',
    es: 'Elegir la ubicación…',
  },
  'onboarding.newUniverse.title': {
    fr: 'Ton nouvel univers',
    en: 'Your new universe',
    es: 'Tu nuevo universo',
  },
  'onboarding.newUniverse.desc': {
    fr: 'Il sera créé dans un nouveau dossier, à côté de tes autres univers. Ta langue, ta clé IA et ton identité ne changent pas.',
    en: 'It will be created in a new folder, next to your other universes. Your language, AI key and identity stay the same.',
    es: 'Se creará en una carpeta nueva, junto a tus otros universos. Tu idioma, tu clave de IA y tu identidad no cambian.',
  },
  'onboarding.newUniverse.advanced': {
    fr: 'Avancé : changer l’emplacement',
    en: 'Advanced: change location',
    es: 'Avanzado: cambiar la ubicación',
  },
  'onboarding.existsConfirm': {
    fr: 'Un dossier existe déjà à {{path}} et contient des fichiers. Continuer ? Les fichiers existants seront conservés.',
    en: 'A folder already exists at {{path}} and contains files. Continue? Existing files will be kept.',
    es: 'Ya existe una carpeta en {{path}} y contiene archivos. ¿Continuar? Los archivos que hay se conservarán.',
  },
  'onboarding.existsUse': {
    fr: 'Utiliser ce dossier',
    en: 'Use this folder',
    es: 'Usar esta carpeta',
  },

  'onboarding.propTitleImport': {
    fr: 'Ce que ORVANE a trouvé',
    en: 'What ORVANE found',
    es: 'Lo que ORVANE ha encontrado',
  },
  'onboarding.propTitleEmptyImport': {
    fr: 'Ce dossier est vide',
    en: 'This folder is empty',
    es: 'Esta carpeta está vacía',
  },
  'onboarding.propLoading': {
    fr: 'Lecture de « {{name}} »…',
    en: 'Reading “{{name}}”…',
    es: 'Leyendo «{{name}}»…',
  },
  'onboarding.propLeadImport': {
    fr: 'ORVANE lit « {{name}} » tel quel : rien ne sera déplacé ni renommé.',
    en: 'ORVANE reads “{{name}}” as it is: nothing will be moved or renamed.',
    es: 'ORVANE lee «{{name}}» tal cual: no se moverá ni se renombrará nada.',
  },
  'onboarding.propLeadEmptyImport': {
    fr: 'Un départ adapté à ton profil — décoche ce qui ne te sert pas.',
    en: 'A start fitted to your profile — untick what you do not need.',
    es: 'Un comienzo adaptado a tu perfil: desmarca lo que no necesites.',
  },
  'onboarding.notes.one': { fr: '{{n}} note', en: '{{n}} note', es: '{{n}} nota' },
  'onboarding.notes.many': { fr: '{{n}} notes', en: '{{n}} notes', es: '{{n}} notas' },
  'onboarding.folders.one': { fr: '{{n}} dossier', en: '{{n}} folder', es: '{{n}} carpeta' },
  'onboarding.folders.many': { fr: '{{n}} dossiers', en: '{{n}} folders', es: '{{n}} carpetas' },
  'onboarding.importSystem': {
    fr: 'Dossiers techniques laissés tels quels : {{list}}',
    en: 'Technical folders left as they are: {{list}}',
    es: 'Carpetas técnicas que se dejan tal cual: {{list}}',
  },
  'onboarding.importNothingToAdd': {
    fr: 'Rien à ajouter : ton vault a déjà tout ce dont ORVANE a besoin.',
    en: 'Nothing to add: your universe already has all that ORVANE needs.',
    es: 'Nada que añadir: tu universo ya tiene todo lo que ORVANE necesita.',
  },
  'onboarding.importAddHeading': { fr: 'À ajouter', en: 'To add', es: 'Por añadir' },
  'onboarding.importAddTag': { fr: 'nouveau', en: 'new', es: 'nueva' },
  'onboarding.importAddInboxWhy': {
    fr: 'Ton vault n’a pas de boîte de réception : les nouvelles notes en ont besoin.',
    en: 'Your universe has no inbox: new notes need one.',
    es: 'Tu vault no tiene bandeja de entrada: las notas nuevas la necesitan.',
  },
  'onboarding.folderRole.decisions': {
    fr: 'Ce que tu as décidé, et pourquoi.',
    en: 'What you decided, and why.',
    es: 'Lo que has decidido y por qué.',
  },
  'onboarding.folderRole.theses': {
    fr: 'Les idées que tu défends, et ce qui les appuie.',
    en: 'The ideas that you hold, and what supports them.',
    es: 'Las ideas que defiendes y lo que las apoya.',
  },
  'onboarding.recapAiDefault': {
    fr: 'Mode par défaut',
    en: 'Default mode',
    es: 'Modo predeterminado',
  },

  'onboarding.ctaCreate': {
    fr: 'Créer mon univers',
    en: 'Create my universe',
    es: 'Crear mi universo',
  },
  'onboarding.ctaLink': {
    fr: 'Ouvrir ce vault',
    en: 'Open this universe',
    es: 'Abrir este universo',
  },
  'onboarding.newUniverse.cta': {
    fr: 'Créer cet univers',
    en: 'Create this universe',
    es: 'Crear este universo',
  },
  'onboarding.applyFailedSome': {
    fr: 'Certains dossiers restent à créer. Réessaie après avoir vérifié leur accès.',
    en: 'Some folders still need to be created. Check access and try again.',
    es: 'Aún faltan carpetas por crear. Comprueba el acceso e inténtalo de nuevo.',
  },
  'onboarding.handoffFailed': {
    fr: 'Impossible de terminer la configuration. Réessaie : ta configuration est conservée.',
    en: 'Setup could not be completed. Try again: your setup has been kept.',
    es: 'No se pudo terminar la configuración. Inténtalo de nuevo: se ha conservado.',
  },
} as const satisfies Texts;
