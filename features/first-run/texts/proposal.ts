// The end of the first conversation: the name of the universe, what it will hold, and its making.

import type { Texts } from '#contract/texts/languages.ts';

/**
 * Maps flat dotted ids to the same sentence in French, English and Spanish, for naming a universe,
 * importing notes, reviewing folders and modules, and building. `as const satisfies Texts` checks
 * the table's shape yet keeps each id and string as a literal type. A `{{…}}` marker must be
 * spelled alike in all three languages. `{{n}}` changes meaning: in `importCount` it is the number
 * found (1 gives "1 note found", 12 gives "12 notes found"), in `importTruncated` the limit that
 * was passed. Short labels agree with an unseen noun, so "Elegida" and "necesaria" are feminine
 * like "carpeta", while "Choisi" and "requis" follow "dossier".
 */
export const PROPOSAL_TEXTS = {
  'interview.universe.title': { fr: 'Ton univers', en: 'Your universe', es: 'Tu universo' },
  'interview.universe.desc': {
    fr: 'Un nom, et ce que tu as déjà. Tes notes existantes sont copiées telles quelles dans « {{folder}} » — rien n’est déplacé.',
    en: 'A name, and what you already have. Your existing notes are copied as they are into “{{folder}}” — nothing is moved.',
    es: 'Un nombre y lo que ya tienes. Tus notas existentes se copian tal cual en «{{folder}}»: no se mueve nada.',
  },
  'onboarding.uniNameLabel': {
    fr: "Nom de l'univers",
    en: 'Universe name',
    es: 'Nombre del universo',
  },
  'onboarding.uniNameEmpty': {
    fr: 'Donne un nom à ton univers pour continuer.',
    en: 'Name your universe to continue.',
    es: 'Dale un nombre a tu universo para continuar.',
  },
  'onboarding.uniPreviewLabel': {
    fr: 'Sera créé ici :',
    en: 'Will be created at:',
    es: 'Se creará aquí:',
  },
  'interview.universe.existing': {
    fr: 'Tu as déjà des notes ?',
    en: 'Do you already have notes?',
    es: '¿Ya tienes notas?',
  },
  'interview.existing.none': {
    fr: 'Je pars de zéro',
    en: 'I start from scratch',
    es: 'Empiezo de cero',
  },
  'interview.existingDesc.none': {
    fr: 'Avec « Orvane — Guide », sept notes pour apprendre le système.',
    en: 'With “Orvane — Guide”, seven notes to learn the system.',
    es: 'Con «Orvane — Guide», siete notas para aprender el sistema.',
  },
  'interview.existing.obsidian': {
    fr: 'Un vault Obsidian',
    en: 'An Obsidian vault',
    es: 'Vault de Obsidian',
  },
  'interview.existingDesc.obsidian': {
    fr: 'Les notes du vault sont copiées, le dossier .obsidian ignoré.',
    en: 'The vault’s notes are copied, the .obsidian folder left out.',
    es: 'Se copian las notas del vault, sin la carpeta .obsidian.',
  },
  'interview.existing.notion': {
    fr: 'Un export Notion',
    en: 'A Notion export',
    es: 'Exportación de Notion',
  },
  'interview.existingDesc.notion': {
    fr: 'Le dossier de l’export décompressé : ses fichiers Markdown sont copiés.',
    en: 'The folder of the unzipped export: its Markdown files are copied.',
    es: 'La exportación descomprimida: se copian sus notas Markdown.',
  },
  'interview.existing.markdown': {
    fr: 'Un dossier Markdown',
    en: 'A Markdown folder',
    es: 'Carpeta Markdown',
  },
  'interview.existingDesc.markdown': {
    fr: 'Tout dossier de fichiers .md, sous-dossiers compris.',
    en: 'Any folder of .md files, subfolders included.',
    es: 'Cualquier carpeta de archivos .md, subcarpetas incluidas.',
  },
  'interview.pickFolder': {
    fr: 'Choisir le dossier',
    en: 'Choose the folder',
    es: 'Elegir la carpeta',
  },
  'onboarding.pickedAt': { fr: 'Choisi :', en: 'Picked:', es: 'Elegida:' },
  'interview.importUnavailable': {
    fr: 'L’import n’est pas disponible dans cette fenêtre.',
    en: 'Notes cannot be imported in this window.',
    es: 'En esta ventana no se pueden importar notas.',
  },
  'interview.importMissing': {
    fr: 'Choisis un dossier, ou passe.',
    en: 'Choose a folder, or go on without.',
    es: 'Elige una carpeta o sigue sin ella.',
  },
  'interview.importTruncated': {
    fr: 'Plus de {{n}} notes : seules les premières seront copiées.',
    en: 'More than {{n}} notes: only the first ones will be copied.',
    es: 'Más de {{n}} notas: solo se copiarán las primeras.',
  },
  'interview.importNone': {
    fr: 'Aucune note Markdown dans ce dossier.',
    en: 'No Markdown notes in this folder.',
    es: 'No hay notas Markdown en esta carpeta.',
  },
  'interview.importCount.one': {
    fr: '{{n}} note trouvée',
    en: '{{n}} note found',
    es: '{{n}} nota encontrada',
  },
  'interview.importCount.many': {
    fr: '{{n}} notes trouvées',
    en: '{{n}} notes found',
    es: '{{n}} notas encontradas',
  },

  'onboarding.propTitle': {
    fr: 'Ton univers de départ',
    en: 'Your starting universe',
    es: 'Tu universo inicial',
  },
  'onboarding.propLeadCreate': {
    fr: 'Adaptés à ton profil — décoche ceux qui ne te servent pas.',
    en: 'Fitted to your profile — untick those you do not need.',
    es: 'Adaptadas a tu perfil: desmarca las que no necesites.',
  },
  'onboarding.propRequired': { fr: 'requis', en: 'required', es: 'necesaria' },
  'onboarding.propRequiredWhy': {
    fr: 'Les nouvelles notes et le dépôt de fichiers écrivent ici.',
    en: 'New notes and dropped files are written here.',
    es: 'Las notas nuevas y los archivos que sueltes se escriben aquí.',
  },
  'interview.preview.modules': {
    fr: 'Modules du tableau de bord',
    en: 'Dashboard modules',
    es: 'Módulos del panel',
  },
  'interview.preview.universe': {
    fr: 'Univers · {{preset}}',
    en: 'Universe · {{preset}}',
    es: 'Universo · {{preset}}',
  },
  'onboarding.recapLang': { fr: 'Langue', en: 'Language', es: 'Idioma' },
  'onboarding.recapAi': { fr: 'IA', en: 'AI', es: 'IA' },
  'onboarding.recapAiHosted': { fr: 'Orvane IA', en: 'Orvane AI', es: 'Orvane IA' },
  'onboarding.recapAiLocal': { fr: '100 % local', en: '100% local', es: '100 % local' },
  'onboarding.recapAiNone': {
    fr: 'À choisir plus tard',
    en: 'To be chosen later',
    es: 'Por elegir más tarde',
  },
  'onboarding.recapProfile': { fr: 'Profil', en: 'Kind of work', es: 'Tipo de trabajo' },
  'onboarding.workTypeShort.mixed': { fr: 'Mixte', en: 'Mixed', es: 'Mixto' },
  'onboarding.workTypeShort.research': { fr: 'Recherche', en: 'Research', es: 'Investigación' },
  'onboarding.workTypeShort.study': { fr: 'Étude', en: 'Study', es: 'Estudio' },
  'onboarding.workTypeShort.writing': { fr: 'Écriture', en: 'Writing', es: 'Escritura' },
  'onboarding.willUse': { fr: 'Emplacement :', en: 'Location:', es: 'Ubicación:' },

  'interview.kivo.loading': {
    fr: 'Kivo lit ce que tu as écrit…',
    en: 'Kivo is reading what you wrote…',
    es: 'Kivo está leyendo lo que has escrito…',
  },
  'interview.kivo.title': { fr: 'Kivo propose', en: 'Kivo suggests', es: 'Kivo propone' },
  'interview.kivo.folder': {
    fr: 'Ajouter le dossier « {{name}} »',
    en: 'Add the folder “{{name}}”',
    es: 'Añadir la carpeta «{{name}}»',
  },
  'interview.kivo.module': {
    fr: 'Ajouter le module « {{name}} »',
    en: 'Add the module “{{name}}”',
    es: 'Añadir el módulo «{{name}}»',
  },
  'interview.kivo.accept': { fr: 'Oui', en: 'Yes', es: 'Sí' },
  'interview.kivo.decline': { fr: 'Non', en: 'No', es: 'No' },

  'interview.create': {
    fr: 'Créer mon univers',
    en: 'Create my universe',
    es: 'Crear mi universo',
  },
  'onboarding.buildTitle': {
    fr: 'Construction de ton univers',
    en: 'Building your universe',
    es: 'Construyendo tu universo',
  },
  'onboarding.building': { fr: 'Construction…', en: 'Building…', es: 'Construyendo…' },
  'interview.copying': {
    fr: 'Copie de tes {{n}} notes… Quelques milliers prennent une minute ou deux.',
    en: 'Copying your {{n}} notes… A few thousand take a minute or two.',
    es: 'Copiando tus {{n}} notas… Unos miles tardan uno o dos minutos.',
  },
  'interview.built': {
    fr: 'Univers configuré.',
    en: 'Universe ready.',
    es: 'Universo configurado.',
  },
  'interview.builtPartly': {
    fr: 'L’univers est créé, mais le disque est plein : il y manque des notes.',
    en: 'The universe is made, but the disk is full: some notes are missing.',
    es: 'El universo está creado, pero el disco está lleno: faltan notas.',
  },
  'onboarding.buildOpen': { fr: 'Ouvrir ORVANE', en: 'Open ORVANE', es: 'Abrir ORVANE' },

  'interview.preset.build': { fr: 'Construire', en: 'Build', es: 'Construir' },
  'interview.preset.learn': { fr: 'Apprendre', en: 'Learn', es: 'Aprender' },
  'interview.preset.read': { fr: 'Lire', en: 'Read', es: 'Leer' },
  'interview.preset.write': { fr: 'Écrire', en: 'Write', es: 'Escribir' },
  'interview.preset.watch': { fr: 'Suivre', en: 'Follow', es: 'Seguir' },

  'interview.module.resurface': {
    fr: 'Rituel du jour',
    en: 'Daily ritual',
    es: 'Ritual del día',
  },
  'interview.module.atomq': { fr: 'Atomes', en: 'Atoms', es: 'Átomos' },
  'interview.module.questions': {
    fr: 'Questions ouvertes',
    en: 'Open questions',
    es: 'Preguntas abiertas',
  },
  'interview.module.decisions': { fr: 'Décisions', en: 'Decisions', es: 'Decisiones' },
  'interview.module.firmware': { fr: 'Firmware', en: 'Firmware', es: 'Firmware' },
  'interview.module.projects': { fr: 'Projets', en: 'Projects', es: 'Proyectos' },
  'interview.module.ideas': { fr: 'Idées', en: 'Ideas', es: 'Ideas' },
  'interview.module.drafts': { fr: 'Brouillons', en: 'Drafts', es: 'Borradores' },
  'interview.module.tensions': { fr: 'Tensions', en: 'Tensions', es: 'Tensiones' },
  'interview.module.cards': { fr: 'Flashcards', en: 'Flashcards', es: 'Tarjetas' },
  'interview.module.coverage': { fr: 'Couverture', en: 'Coverage', es: 'Cobertura' },
  'interview.module.theses': { fr: 'Thèses', en: 'Theses', es: 'Tesis' },
  'interview.module.journal': { fr: 'Journal', en: 'Journal', es: 'Diario' },
  'interview.module.capture': { fr: 'Capture', en: 'Capture', es: 'Captura' },
  'interview.module.graph': { fr: 'Graphe', en: 'Graph', es: 'Mapa' },
  'interview.module.activity': { fr: 'Activité', en: 'Activity', es: 'Actividad' },
  'interview.module.reading': { fr: 'Lecture', en: 'Reading', es: 'Lectura' },

  'onboarding.folderRole.archive': {
    fr: 'Ce qui est terminé ou en pause, gardé sans encombrer.',
    en: 'What is finished or paused, kept out of the way.',
    es: 'Lo terminado o en pausa, guardado sin estorbar.',
  },
  'onboarding.folderRole.areas': {
    fr: 'Les domaines de ta vie à entretenir, sans échéance.',
    en: 'The parts of your life to look after, without a deadline.',
    es: 'Las áreas de tu vida que cuidar, sin fecha límite.',
  },
  'onboarding.folderRole.attachments': {
    fr: 'Les pièces jointes : images, PDF, fichiers.',
    en: 'Attachments: images, PDFs, files.',
    es: 'Los adjuntos: imágenes, PDF, archivos.',
  },
  'onboarding.folderRole.courses': {
    fr: 'Une note par cours ou chapitre, rangée par matière.',
    en: 'One note for each lesson or chapter, filed by subject.',
    es: 'Una nota por clase o capítulo, ordenada por materia.',
  },
  'onboarding.folderRole.drafts': {
    fr: 'Les textes en cours d’écriture.',
    en: 'Texts you are writing.',
    es: 'Los textos que estás escribiendo.',
  },
  'onboarding.folderRole.evergreen': {
    fr: 'Tes notes qui mûrissent et s’enrichissent avec le temps.',
    en: 'Notes that ripen and grow richer with time.',
    es: 'Las notas que maduran y se enriquecen con el tiempo.',
  },
  'onboarding.folderRole.flashcards': {
    fr: 'Ce que tu veux mémoriser, en cartes de révision.',
    en: 'What you want to remember, on cards to review.',
    es: 'Lo que quieres memorizar, en tarjetas de repaso.',
  },
  'onboarding.folderRole.ideas': {
    fr: 'Les idées à creuser avant qu’elles deviennent des textes.',
    en: 'Ideas to dig into before they become texts.',
    es: 'Ideas en las que profundizar antes de que sean textos.',
  },
  'onboarding.folderRole.inbox': {
    fr: 'Ce que tu captures en vitesse, en attendant d’être trié.',
    en: 'What you capture in haste, until it is sorted.',
    es: 'Lo que capturas deprisa, hasta que se ordene.',
  },
  'onboarding.folderRole.index': {
    fr: 'Les cartes qui relient tes notes par thème.',
    en: 'Maps that link your notes by theme.',
    es: 'Los mapas que enlazan tus notas por temas.',
  },
  'onboarding.folderRole.journal': {
    fr: 'Tes notes datées : journal, réunions, bilans.',
    en: 'Your dated notes: journal, meetings, reviews.',
    es: 'Tus notas con fecha: diario, reuniones, balances.',
  },
  'onboarding.folderRole.knowledge': {
    fr: 'Tes connaissances durables, classées par thème.',
    en: 'What you know for good, filed by theme.',
    es: 'Tus conocimientos duraderos, ordenados por temas.',
  },
  'onboarding.folderRole.literature': {
    fr: 'Tes notes de lecture, au plus près de la source.',
    en: 'Your reading notes, close to the source.',
    es: 'Tus notas de lectura, muy cerca de la fuente.',
  },
  'onboarding.folderRole.nextActions': {
    fr: 'Les prochaines actions concrètes, faisables tout de suite.',
    en: 'The next concrete actions, ready to be done.',
    es: 'Las próximas acciones concretas, listas para hacer.',
  },
  'onboarding.folderRole.notes': {
    fr: 'Toutes tes notes au même niveau : ce sont les liens qui font la structure.',
    en: 'All your notes on one level: the links make the structure.',
    es: 'Todas tus notas al mismo nivel: los enlaces hacen la estructura.',
  },
  'onboarding.folderRole.permanent': {
    fr: 'Tes notes permanentes : une idée par note, en tes propres mots.',
    en: 'Your permanent notes: one idea each, in your own words.',
    es: 'Tus notas permanentes: una idea por nota, con tus palabras.',
  },
  'onboarding.folderRole.personal': {
    fr: 'Ce qui relève de ta vie perso.',
    en: 'What belongs to your personal life.',
    es: 'Lo que es de tu vida personal.',
  },
  'onboarding.folderRole.projects': {
    fr: 'Un dossier par chantier en cours : ce qui a un but et une échéance.',
    en: 'A folder for each thing under way that has an aim and a deadline.',
    es: 'Una carpeta por cada cosa en marcha con un objetivo y una fecha.',
  },
  'onboarding.folderRole.published': {
    fr: 'Ce qui est sorti, dans sa version finale.',
    en: 'What came out, in its final version.',
    es: 'Lo publicado, en su versión final.',
  },
  'onboarding.folderRole.questions': {
    fr: 'Les questions qui restent à éclaircir.',
    en: 'Questions that are still open.',
    es: 'Las preguntas que quedan por aclarar.',
  },
  'onboarding.folderRole.resources': {
    fr: 'La matière de référence que tu consultes.',
    en: 'Reference material that you look things up in.',
    es: 'El material de referencia que consultas.',
  },
  'onboarding.folderRole.revisions': {
    fr: 'Tes fiches de synthèse pour préparer examens et partiels.',
    en: 'Your summary sheets to prepare for exams.',
    es: 'Tus fichas de resumen para preparar exámenes.',
  },
  'onboarding.folderRole.someday': {
    fr: 'Les idées pour plus tard, sans engagement.',
    en: 'Ideas for later, without commitment.',
    es: 'Ideas para más adelante, sin compromiso.',
  },
  'onboarding.folderRole.sources': {
    fr: 'Tes lectures de référence : livres, articles, PDF.',
    en: 'What you read and refer to: books, articles, PDFs.',
    es: 'Tus lecturas de referencia: libros, artículos, PDF.',
  },
  'onboarding.folderRole.summaries': {
    fr: 'Tes synthèses de fin de cours.',
    en: 'Your summaries at the end of a course.',
    es: 'Tus resúmenes de fin de curso.',
  },
  'onboarding.folderRole.templates': {
    fr: 'Les modèles de notes.',
    en: 'Models for notes.',
    es: 'Los modelos de notas.',
  },
  'onboarding.folderRole.topics': {
    fr: 'Tes notes par thème : les idées que tu développes et relies.',
    en: 'Your notes by theme: the ideas that you develop and link.',
    es: 'Tus notas por temas: las ideas que desarrollas y enlazas.',
  },
  'onboarding.folderRole.waiting': {
    fr: 'Ce que tu attends de quelqu’un d’autre.',
    en: 'What you are waiting for from somebody else.',
    es: 'Lo que esperas de otra persona.',
  },
} as const satisfies Texts;
