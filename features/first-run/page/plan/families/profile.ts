// The general kinds of note: what people with different goals start from.

import type { Families } from './family.ts';

/**
 * A fixed table of note families, keyed by id, giving the wording in French, English and Spanish
 * that folders and notes are built from. Each entry has a title, a one-sentence description and
 * headings, while header fields, inner folders and a group appear only where a family needs them.
 * `satisfies Families` checks every entry, so a missing language fails to compile, and `as const`
 * keeps the ids and texts as literal types. Ids are also written out elsewhere: layouts.ts names
 * `drafts`, `published` and `projects`, so a rename must reach it too. `partnerships` declares the
 * group `projects`, which lets it stand in for that family.
 */
export const PROFILE_FAMILIES = {
  courses: {
    fields: ['subject', 'session'],
    title: { fr: 'Cours', en: 'Courses', es: 'Cursos' },
    description: {
      fr: 'Un sous-dossier par matière, créé avec ta première note.',
      en: 'One subfolder per subject, created with your first note.',
      es: 'Una subcarpeta por materia, creada con tu primera nota.',
    },
    headings: [
      { fr: 'Plan', en: 'Outline', es: 'Esquema' },
      { fr: 'Idées clés', en: 'Key ideas', es: 'Ideas clave' },
      { fr: 'À retenir', en: 'To remember', es: 'Para recordar' },
      { fr: 'Questions', en: 'Questions', es: 'Preguntas' },
    ],
  },
  concepts: {
    fields: ['domain'],
    title: { fr: 'Concepts', en: 'Concepts', es: 'Conceptos' },
    description: {
      fr: 'Une idée par note, expliquée avec tes mots.',
      en: 'One idea per note, explained in your own words.',
      es: 'Una idea por nota, explicada con tus palabras.',
    },
    headings: [
      { fr: 'Définition', en: 'Definition', es: 'Definición' },
      { fr: 'Exemple', en: 'Example', es: 'Ejemplo' },
      { fr: 'À relier à', en: 'Connects to', es: 'Se relaciona con' },
    ],
  },
  syntheses: {
    title: { fr: 'Synthèses', en: 'Summaries', es: 'Síntesis' },
    description: {
      fr: 'Un chapitre ou un thème par note, ramené à l’essentiel.',
      en: 'One chapter or theme per note, brought down to its essentials.',
      es: 'Un capítulo o un tema por nota, reducido a lo esencial.',
    },
    headings: [
      { fr: 'L’essentiel', en: 'The essentials', es: 'Lo esencial' },
      { fr: 'Le fil du raisonnement', en: 'The line of reasoning', es: 'El hilo del razonamiento' },
      { fr: 'Ce qui reste flou', en: 'What is still unclear', es: 'Lo que aún no está claro' },
    ],
  },
  practice: {
    fields: ['subject', 'score'],
    children: [
      { fr: 'Annales', en: 'Past papers', es: 'Exámenes' },
      { fr: 'Exercices', en: 'Exercises', es: 'Ejercicios' },
    ],
    title: { fr: 'Entraînement', en: 'Practice', es: 'Práctica' },
    description: {
      fr: 'Annales et exercices corrigés, avec tes erreurs.',
      en: 'Past papers and worked exercises, with your mistakes.',
      es: 'Exámenes anteriores y ejercicios resueltos, con tus errores.',
    },
    headings: [
      { fr: 'Énoncé', en: 'Problem', es: 'Enunciado' },
      { fr: 'Ma réponse', en: 'My answer', es: 'Mi respuesta' },
      { fr: 'Correction', en: 'Correction', es: 'Corrección' },
      { fr: 'Erreur à éviter', en: 'Mistake to avoid', es: 'Error que evitar' },
    ],
  },
  openQuestions: {
    title: { fr: 'Questions ouvertes', en: 'Open questions', es: 'Preguntas abiertas' },
    description: {
      fr: 'Une question par note, tant qu’elle n’a pas de réponse sûre.',
      en: 'One question per note, for as long as it has no sure answer.',
      es: 'Una pregunta por nota, mientras no tenga una respuesta segura.',
    },
    headings: [
      { fr: 'Pourquoi elle compte', en: 'Why it matters', es: 'Por qué importa' },
      { fr: 'Pistes', en: 'Leads', es: 'Pistas' },
      { fr: 'Réponse provisoire', en: 'Answer so far', es: 'Respuesta provisional' },
    ],
  },
  path: {
    fields: ['level', 'status'],
    title: { fr: 'Parcours', en: 'Learning path', es: 'Itinerario' },
    description: {
      fr: 'Une étape de ton apprentissage par note, du premier pas à l’aisance.',
      en: 'One stage of your learning per note, from first steps to fluency.',
      es: 'Una etapa de tu aprendizaje por nota, de los primeros pasos a la soltura.',
    },
    headings: [
      {
        fr: 'Ce que je veux savoir faire',
        en: 'What I want to be able to do',
        es: 'Lo que quiero saber hacer',
      },
      { fr: 'Par où passer', en: 'The way there', es: 'Por dónde pasar' },
      { fr: 'Où j’en suis', en: 'Where I stand', es: 'Por dónde voy' },
    ],
  },
  practicalProjects: {
    fields: ['status'],
    title: { fr: 'Mises en pratique', en: 'Hands-on work', es: 'Puesta en práctica' },
    description: {
      fr: 'Un projet par note, choisi pour mettre en pratique ce que tu apprends.',
      en: 'One project per note, chosen to put what you learn into practice.',
      es: 'Un proyecto por nota, elegido para poner en práctica lo que aprendes.',
    },
    headings: [
      { fr: 'But', en: 'Aim', es: 'Meta' },
      { fr: 'Étapes', en: 'Steps', es: 'Pasos' },
      { fr: 'Ce que j’ai appris', en: 'What I learned', es: 'Lo que he aprendido' },
    ],
  },
  thesis: {
    fields: ['chapter', 'status'],
    children: [{ fr: 'Chapitres', en: 'Chapters', es: 'Capítulos' }],
    title: { fr: 'Thèse', en: 'Thesis', es: 'Tesis' },
    description: {
      fr: 'Une partie du manuscrit par note, rangée dans son chapitre.',
      en: 'One part of the manuscript per note, filed in its chapter.',
      es: 'Una parte del manuscrito por nota, guardada en su capítulo.',
    },
    headings: [
      { fr: 'Idée défendue', en: 'Argument', es: 'Idea defendida' },
      { fr: 'Plan', en: 'Outline', es: 'Esquema' },
      { fr: 'Preuves', en: 'Evidence', es: 'Pruebas' },
      { fr: 'À reprendre', en: 'To rework', es: 'Por retomar' },
    ],
  },
  literature: {
    fields: ['citekey', 'authors', 'year'],
    title: { fr: 'Littérature', en: 'Literature', es: 'Literatura' },
    description: {
      fr: 'Une publication lue par note, y compris celles que tu importes d’un gestionnaire de références.',
      en: 'One publication you have read per note, including those you import from a reference manager.',
      es: 'Una publicación leída por nota, incluidas las que importas de un gestor de referencias.',
    },
    headings: [
      { fr: 'Question', en: 'Question', es: 'Pregunta' },
      { fr: 'Méthode', en: 'Method', es: 'Método' },
      { fr: 'Résultats', en: 'Findings', es: 'Resultados' },
      { fr: 'Mon avis', en: 'My view', es: 'Mi opinión' },
      { fr: 'À citer', en: 'To quote', es: 'Para citar' },
    ],
  },
  ideas: {
    title: { fr: 'Idées', en: 'Ideas', es: 'Ideas' },
    description: {
      fr: 'Une idée par note, notée avant qu’elle ne t’échappe.',
      en: 'One idea per note, written down before it slips away.',
      es: 'Una idea por nota, apuntada antes de que se escape.',
    },
    headings: [
      { fr: 'L’idée', en: 'The idea', es: 'La idea' },
      { fr: 'D’où elle vient', en: 'Where it comes from', es: 'De dónde viene' },
      { fr: 'Où elle mène', en: 'Where it leads', es: 'Adónde lleva' },
    ],
  },
  methods: {
    title: { fr: 'Méthodes', en: 'Methods', es: 'Métodos' },
    description: {
      fr: 'Une méthode par note, assez précise pour être refaite.',
      en: 'One method per note, precise enough to be repeated.',
      es: 'Un método por nota, lo bastante preciso para repetirlo.',
    },
    headings: [
      { fr: 'Quand l’utiliser', en: 'When to use it', es: 'Cuándo usarlo' },
      { fr: 'Étapes', en: 'Steps', es: 'Pasos' },
      { fr: 'Limites', en: 'Limits', es: 'Límites' },
    ],
  },
  meetings: {
    fields: ['date', 'attendees'],
    title: { fr: 'Réunions', en: 'Meetings', es: 'Reuniones' },
    description: {
      fr: 'Une réunion par note, pour savoir plus tard ce qui s’est dit.',
      en: 'One meeting per note, so that you know later what was said.',
      es: 'Una reunión por nota, para saber después qué se dijo.',
    },
    headings: [
      { fr: 'Ordre du jour', en: 'Agenda', es: 'Orden del día' },
      { fr: 'Ce qui s’est dit', en: 'What was said', es: 'Lo que se dijo' },
      { fr: 'Décisions', en: 'Decisions', es: 'Decisiones' },
      { fr: 'À faire', en: 'To do', es: 'Por hacer' },
    ],
  },
  parked: {
    title: { fr: 'Mis de côté', en: 'Parked', es: 'Aparcado' },
    description: {
      fr: 'Une piste par note, laissée pour plus tard avec sa raison.',
      en: 'One lead per note, left for later with the reason why.',
      es: 'Una pista por nota, dejada para más tarde con su motivo.',
    },
    headings: [
      { fr: 'La piste', en: 'The lead', es: 'La pista' },
      { fr: 'Pourquoi plus tard', en: 'Why later', es: 'Por qué más tarde' },
      { fr: 'À reprendre quand', en: 'Pick up again when', es: 'Retomar cuando' },
    ],
  },
  projects: {
    fields: ['status', 'deadline'],
    title: { fr: 'Projets', en: 'Projects', es: 'Proyectos' },
    description: {
      fr: 'Un sous-dossier par projet, créé avec sa première note.',
      en: 'One subfolder per project, created with its first note.',
      es: 'Una subcarpeta por proyecto, creada con su primera nota.',
    },
    headings: [
      { fr: 'Résultat attendu', en: 'Expected outcome', es: 'Resultado esperado' },
      { fr: 'Prochaine action', en: 'Next action', es: 'Próxima acción' },
      { fr: 'Points ouverts', en: 'Open points', es: 'Puntos abiertos' },
      { fr: 'Journal', en: 'Log', es: 'Registro' },
    ],
  },
  areas: {
    title: { fr: 'Responsabilités', en: 'Responsibilities', es: 'Responsabilidades' },
    description: {
      fr: 'Une responsabilité par note, de celles qui n’ont pas de date de fin.',
      en: 'One responsibility per note, of the kind that has no end date.',
      es: 'Una responsabilidad por nota, de las que no tienen fecha de fin.',
    },
    headings: [
      { fr: 'Ce que je veux tenir', en: 'What I want to keep up', es: 'Lo que quiero mantener' },
      { fr: 'Où j’en suis', en: 'Where I stand', es: 'Cómo voy' },
      { fr: 'À surveiller', en: 'To watch', es: 'Que vigilar' },
    ],
  },
  snippets: {
    fields: ['language'],
    title: { fr: 'Extraits de code', en: 'Snippets', es: 'Fragmentos de código' },
    description: {
      fr: 'Un morceau de code par note, prêt à resservir.',
      en: 'One piece of code per note, ready to use again.',
      es: 'Un trozo de código por nota, listo para reutilizar.',
    },
    headings: [
      { fr: 'À quoi il sert', en: 'What it does', es: 'Para qué sirve' },
      { fr: 'Code', en: 'Code', es: 'Código' },
      { fr: 'Pièges', en: 'Pitfalls', es: 'Trampas' },
    ],
  },
  bugs: {
    fields: ['system', 'severity'],
    title: { fr: 'Bugs', en: 'Bugs', es: 'Errores' },
    description: {
      fr: 'Un bug par note, du symptôme à la cause.',
      en: 'One bug per note, from the symptom to the cause.',
      es: 'Un error por nota, del síntoma a la causa.',
    },
    headings: [
      { fr: 'Symptôme', en: 'Symptom', es: 'Síntoma' },
      { fr: 'Comment le reproduire', en: 'How to reproduce it', es: 'Cómo reproducirlo' },
      { fr: 'Cause', en: 'Cause', es: 'Causa' },
      { fr: 'Correctif', en: 'Fix', es: 'Solución' },
    ],
  },
  tools: {
    title: { fr: 'Outils', en: 'Tools', es: 'Herramientas' },
    description: {
      fr: 'Un outil par note, avec ta façon de t’en servir.',
      en: 'One tool per note, with the way you use it.',
      es: 'Una herramienta por nota, con tu forma de usarla.',
    },
    headings: [
      { fr: 'Ce qu’il fait', en: 'What it does', es: 'Qué hace' },
      { fr: 'Réglages', en: 'Settings', es: 'Ajustes' },
      { fr: 'Commandes utiles', en: 'Useful commands', es: 'Comandos útiles' },
    ],
  },
  decisions: {
    title: { fr: 'Décisions', en: 'Decisions', es: 'Decisiones' },
    description: {
      fr: 'Une décision par note, avec sa fourchette de confiance et sa date de revue, comme l’écrit la carte « Nouvelle décision ».',
      en: 'One decision per note, with its confidence range and its review date, as the “New decision” card writes it.',
      es: 'Una decisión por nota, con su margen de confianza y su fecha de revisión, como la escribe la tarjeta «Nueva decisión».',
    },
    headings: [
      { fr: 'Contexte', en: 'Context', es: 'Contexto' },
      { fr: 'Options', en: 'Options', es: 'Opciones' },
      { fr: 'Décision', en: 'Decision', es: 'Decisión' },
      {
        fr: 'Ce qui me ferait changer d’avis',
        en: 'What would change my mind',
        es: 'Lo que me haría cambiar de opinión',
      },
    ],
  },
  people: {
    fields: ['role', 'team'],
    title: { fr: 'Personnes', en: 'People', es: 'Personas' },
    description: {
      fr: 'Une personne par note, pour te souvenir de ce qui compte pour elle.',
      en: 'One person per note, so that you remember what matters to them.',
      es: 'Una persona por nota, para recordar lo que le importa.',
    },
    headings: [
      { fr: 'Ce qu’elle fait', en: 'What they do', es: 'A qué se dedica' },
      { fr: 'Ce qui compte pour elle', en: 'What matters to them', es: 'Lo que le importa' },
      { fr: 'Nos échanges', en: 'Our conversations', es: 'Nuestras conversaciones' },
    ],
  },
  review: {
    fields: ['period'],
    title: { fr: 'Bilans', en: 'Retrospectives', es: 'Balances' },
    description: {
      fr: 'Une période par note, semaine, mois ou trimestre.',
      en: 'One period per note, be it a week, a month or a quarter.',
      es: 'Un periodo por nota, sea una semana, un mes o un trimestre.',
    },
    headings: [
      { fr: 'Ce qui a marché', en: 'What went well', es: 'Lo que ha ido bien' },
      { fr: 'Ce qui a coincé', en: 'What got stuck', es: 'Lo que se ha atascado' },
      { fr: 'Ce que je change', en: 'What I will change', es: 'Lo que voy a cambiar' },
    ],
  },
  clients: {
    fields: ['status'],
    title: { fr: 'Clients', en: 'Clients', es: 'Clientes' },
    description: {
      fr: 'Un sous-dossier par client, créé avec sa première note.',
      en: 'One subfolder per client, created with its first note.',
      es: 'Una subcarpeta por cliente, creada con su primera nota.',
    },
    headings: [
      { fr: 'Besoin', en: 'Need', es: 'Necesidad' },
      { fr: 'Interlocuteurs', en: 'Contacts', es: 'Contactos' },
      { fr: 'Historique', en: 'History', es: 'Historial' },
      { fr: 'Prochaine étape', en: 'Next step', es: 'Próximo paso' },
    ],
  },
  product: {
    fields: ['status'],
    title: { fr: 'Produits', en: 'Product', es: 'Productos' },
    description: {
      fr: 'Un produit par note, de la promesse aux limites.',
      en: 'One product per note, from its promise to its limits.',
      es: 'Un producto por nota, de la promesa a los límites.',
    },
    headings: [
      { fr: 'Pour qui', en: 'For whom', es: 'Para quién' },
      { fr: 'Promesse', en: 'Promise', es: 'Promesa' },
      { fr: 'Limites', en: 'Limits', es: 'Límites' },
    ],
  },
  procedures: {
    title: { fr: 'Procédures', en: 'Procedures', es: 'Procedimientos' },
    description: {
      fr: 'Une façon de faire par note, pour ne pas la réinventer à chaque fois.',
      en: 'One way of doing things per note, so that you need not reinvent it each time.',
      es: 'Una forma de hacer por nota, para no reinventarla cada vez.',
    },
    headings: [
      { fr: 'Quand', en: 'When', es: 'Cuándo' },
      { fr: 'Étapes', en: 'Steps', es: 'Pasos' },
      { fr: 'À vérifier', en: 'To check', es: 'Que comprobar' },
    ],
  },
  holdings: {
    fields: ['ticker', 'status', 'conviction'],
    title: { fr: 'Positions', en: 'Holdings', es: 'Posiciones' },
    description: {
      fr: 'Un placement par note, avec la raison de le garder.',
      en: 'One investment per note, with the reason to keep it.',
      es: 'Una inversión por nota, con el motivo para mantenerla.',
    },
    headings: [
      { fr: 'Pourquoi je l’ai', en: 'Why I own it', es: 'Por qué la tengo' },
      { fr: 'Valeur estimée', en: 'Estimated value', es: 'Valor estimado' },
      { fr: 'Risques', en: 'Risks', es: 'Riesgos' },
      {
        fr: 'Ce qui me ferait vendre',
        en: 'What would make me sell',
        es: 'Lo que me haría vender',
      },
    ],
  },
  tradeJournal: {
    fields: ['ticker', 'date', 'result'],
    title: { fr: 'Journal d’opérations', en: 'Trade journal', es: 'Diario de operaciones' },
    description: {
      fr: 'Une opération par note, commencée avant d’en connaître le résultat.',
      en: 'One trade per note, begun before you know how it ends.',
      es: 'Una operación por nota, empezada antes de conocer el resultado.',
    },
    headings: [
      { fr: 'Pourquoi maintenant', en: 'Why now', es: 'Por qué ahora' },
      { fr: 'Plan de sortie', en: 'Exit plan', es: 'Plan de salida' },
      { fr: 'État d’esprit', en: 'State of mind', es: 'Estado de ánimo' },
      { fr: 'Leçon', en: 'Lesson', es: 'Lección' },
    ],
  },
  postmortems: {
    title: { fr: 'Retours à froid', en: 'Postmortems', es: 'Análisis en frío' },
    description: {
      fr: 'Une opération terminée par note, gagnée ou perdue, relue avec du recul.',
      en: 'One closed trade per note, won or lost, looked at from a distance.',
      es: 'Una operación cerrada por nota, ganada o perdida, vista con distancia.',
    },
    headings: [
      { fr: 'Ce qui s’est passé', en: 'What happened', es: 'Lo que pasó' },
      { fr: 'Chance ou méthode', en: 'Luck or method', es: 'Suerte o método' },
      { fr: 'Règle à en tirer', en: 'Rule to draw from it', es: 'Regla que extraer' },
    ],
  },
  rules: {
    title: { fr: 'Règles', en: 'Rules', es: 'Reglas' },
    description: {
      fr: 'Une règle par note, avec l’erreur qui te l’a apprise.',
      en: 'One rule per note, with the mistake that taught it to you.',
      es: 'Una regla por nota, con el error que te la enseñó.',
    },
    headings: [
      { fr: 'La règle', en: 'The rule', es: 'La regla' },
      { fr: 'D’où elle vient', en: 'Where it comes from', es: 'De dónde viene' },
      { fr: 'Exceptions', en: 'Exceptions', es: 'Excepciones' },
    ],
  },
  macro: {
    title: { fr: 'Macroéconomie', en: 'Macro', es: 'Macroeconomía' },
    description: {
      fr: 'Une tendance de fond par note, comme les taux, l’inflation ou le cycle.',
      en: 'One underlying trend per note, such as rates, inflation or the cycle.',
      es: 'Una tendencia de fondo por nota, como los tipos, la inflación o el ciclo.',
    },
    headings: [
      {
        fr: 'Ce que disent les chiffres',
        en: 'What the figures say',
        es: 'Lo que dicen las cifras',
      },
      { fr: 'Conséquences', en: 'Consequences', es: 'Consecuencias' },
      { fr: 'À surveiller', en: 'To watch', es: 'Que vigilar' },
    ],
  },
  highlights: {
    fields: ['book', 'location'],
    title: { fr: 'Surlignages', en: 'Highlights', es: 'Subrayados' },
    description: {
      fr: 'Un passage marquant par note, y compris ceux que tu importes d’une liseuse.',
      en: 'One striking passage per note, including those you import from an e-reader.',
      es: 'Un pasaje destacado por nota, incluidos los que importas de un lector electrónico.',
    },
    headings: [
      { fr: 'Passage', en: 'Passage', es: 'Pasaje' },
      { fr: 'Ce que j’en retiens', en: 'What I take from it', es: 'Lo que me queda' },
    ],
  },
  authors: {
    fields: ['domain', 'period'],
    title: { fr: 'Auteurs', en: 'Authors', es: 'Autores' },
    description: {
      fr: 'Un auteur par note, avec ses idées et ceux à qui il répond.',
      en: 'One author per note, with their ideas and those they answer.',
      es: 'Un autor por nota, con sus ideas y aquellos a quienes responde.',
    },
    headings: [
      { fr: 'Idées principales', en: 'Main ideas', es: 'Ideas principales' },
      { fr: 'Textes à lire', en: 'What to read', es: 'Qué leer' },
      { fr: 'En dialogue avec', en: 'In dialogue with', es: 'En diálogo con' },
    ],
  },
  works: {
    fields: ['domain', 'author', 'year'],
    title: { fr: 'Ouvrages', en: 'Works', es: 'Obras de referencia' },
    description: {
      fr: 'Une œuvre par note, avec ce que tu en gardes.',
      en: 'One work per note, with what you keep of it.',
      es: 'Una obra por nota, con lo que te quedas de ella.',
    },
    headings: [
      { fr: 'En une phrase', en: 'In one sentence', es: 'En una frase' },
      { fr: 'Idées principales', en: 'Main ideas', es: 'Ideas principales' },
      { fr: 'Ce que j’en garde', en: 'What I keep of it', es: 'Lo que me quedo' },
    ],
  },
  research: {
    title: { fr: 'Recherches', en: 'Research', es: 'Investigación' },
    description: {
      fr: 'Un sujet creusé par note, avant d’écrire dessus.',
      en: 'One subject looked into per note, before you write about it.',
      es: 'Un asunto investigado por nota, antes de escribir sobre él.',
    },
    headings: [
      { fr: 'Question', en: 'Question', es: 'Pregunta' },
      { fr: 'Ce que j’ai trouvé', en: 'What I found', es: 'Lo que he encontrado' },
      { fr: 'Sources', en: 'Sources', es: 'Fuentes' },
    ],
  },
  drafts: {
    fields: ['status', 'due'],
    title: { fr: 'Brouillons', en: 'Drafts', es: 'Borradores' },
    description: {
      fr: 'Un sous-dossier par texte, créé avec son premier jet.',
      en: 'One subfolder per piece, created with its first draft.',
      es: 'Una subcarpeta por texto, creada con su primer borrador.',
    },
    headings: [
      { fr: 'Angle', en: 'Angle', es: 'Enfoque' },
      { fr: 'Plan', en: 'Outline', es: 'Esquema' },
      { fr: 'Texte', en: 'Text', es: 'Texto' },
      { fr: 'À retravailler', en: 'To rework', es: 'Por retocar' },
    ],
  },
  published: {
    fields: ['date', 'channel'],
    title: { fr: 'Publié', en: 'Published', es: 'Publicado' },
    description: {
      fr: 'Un texte publié par note, dans sa version finale.',
      en: 'One published piece per note, in its final version.',
      es: 'Un texto publicado por nota, en su versión final.',
    },
    headings: [
      { fr: 'Texte', en: 'Text', es: 'Texto' },
      { fr: 'Réactions', en: 'Responses', es: 'Reacciones' },
      { fr: 'Suite à donner', en: 'What to follow up', es: 'Qué continuar' },
    ],
  },
  inspirations: {
    title: { fr: 'Inspirations', en: 'Inspirations', es: 'Inspiraciones' },
    description: {
      fr: 'Une trouvaille par note, avec ce qui te plaît en elle.',
      en: 'One find per note, with what you like about it.',
      es: 'Un hallazgo por nota, con lo que te gusta de él.',
    },
    headings: [
      { fr: 'Ce qui me plaît', en: 'What I like', es: 'Lo que me gusta' },
      {
        fr: 'Ce que je pourrais en faire',
        en: 'What I could make of it',
        es: 'Lo que podría hacer con ello',
      },
    ],
  },
  partnerships: {
    group: 'projects',
    fields: ['status'],
    title: { fr: 'Partenariats', en: 'Partnerships', es: 'Colaboraciones' },
    description: {
      fr: 'Un partenariat par note, du premier contact au bilan.',
      en: 'One partnership per note, from the first contact to the outcome.',
      es: 'Una colaboración por nota, del primer contacto al resultado.',
    },
    headings: [
      { fr: 'Ce que chacun apporte', en: 'What each side brings', es: 'Lo que aporta cada parte' },
      { fr: 'Conditions', en: 'Terms', es: 'Condiciones' },
      { fr: 'Prochaine étape', en: 'Next step', es: 'Próximo paso' },
    ],
  },
} as const satisfies Families;
