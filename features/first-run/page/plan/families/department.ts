// The departments of a company, or of a business of one, and what is filed under them.

import type { Families } from './family.ts';

/**
 * Departments list their folders in `subs`, by id. An id may come from another table, as
 * `decisions` and `clients` do, and may stand under several departments: `goals` is in both
 * `company` and `activity`. Entries with `place: 'sub'` are such folders and carry the headings
 * and fields of a note; `audience` has these too, but no parent here. Titles become folder names,
 * so they keep to three words without dots, and a description is one sentence with its only full
 * stop at the end. `as const` keeps the keys exact for `FamilyId`, while `satisfies` still checks
 * the shape.
 */
export const DEPARTMENT_FAMILIES = {
  company: {
    subs: ['vision', 'strategy', 'goals', 'decisions'],
    title: { fr: 'Entreprise', en: 'Company', es: 'Empresa' },
    description: {
      fr: 'Où va l’entreprise, et pourquoi.',
      en: 'Where the company is going, and why.',
      es: 'Adónde va la empresa y por qué.',
    },
  },
  productDept: {
    subs: ['roadmap', 'features', 'feedback', 'design', 'development'],
    title: { fr: 'Produit', en: 'Product', es: 'Producto' },
    description: {
      fr: 'Ce que vous construisez, pour qui, et dans quel ordre.',
      en: 'What you are building, for whom, and in what order.',
      es: 'Lo que construís, para quién y en qué orden.',
    },
  },
  growth: {
    subs: ['acquisition', 'content', 'clients', 'sales'],
    title: { fr: 'Croissance', en: 'Growth', es: 'Crecimiento' },
    description: {
      fr: 'Comment les clients arrivent, achètent et restent.',
      en: 'How customers come, buy and stay.',
      es: 'Cómo llegan, compran y se quedan los clientes.',
    },
  },
  intelligence: {
    subs: ['competitors', 'markets', 'insights'],
    title: { fr: 'Veille', en: 'Intelligence', es: 'Vigilancia' },
    description: {
      fr: 'Ce qui se passe autour de toi, et ce que tu en conclus.',
      en: 'What is happening around you, and what you make of it.',
      es: 'Lo que pasa a tu alrededor y lo que concluyes de ello.',
    },
  },
  admin: {
    subs: ['finance', 'legal'],
    title: { fr: 'Gestion', en: 'Administration', es: 'Gestión' },
    description: {
      fr: 'Les comptes, les contrats et les échéances.',
      en: 'The accounts, the contracts and the due dates.',
      es: 'Las cuentas, los contratos y los vencimientos.',
    },
  },
  activity: {
    subs: ['pricing', 'goals', 'decisions'],
    title: { fr: 'Activité', en: 'Business', es: 'Actividad' },
    description: {
      fr: 'Ce que tu vends, à quel prix, et où tu veux aller.',
      en: 'What you sell, at what price, and where you want to go.',
      es: 'Lo que vendes, a qué precio y adónde quieres llegar.',
    },
  },
  prospecting: {
    subs: ['pipeline', 'proposals'],
    title: { fr: 'Prospection', en: 'Prospecting', es: 'Prospección' },
    description: {
      fr: 'Les clients que tu n’as pas encore.',
      en: 'The clients you do not have yet.',
      es: 'Los clientes que aún no tienes.',
    },
  },
  contentDept: {
    subs: ['ideas', 'drafts', 'published'],
    title: { fr: 'Contenu', en: 'Content', es: 'Contenido' },
    description: {
      fr: 'Tout ce que tu écris, de l’idée à la publication.',
      en: 'Everything you write, from the idea to publication.',
      es: 'Todo lo que escribes, de la idea a la publicación.',
    },
  },
  offer: {
    subs: ['leadMagnets', 'sales'],
    title: { fr: 'Offre', en: 'Offer', es: 'Oferta' },
    description: {
      fr: 'Ce que tu proposes à ceux qui te suivent.',
      en: 'What you offer to those who follow you.',
      es: 'Lo que ofreces a quienes te siguen.',
    },
  },
  audience: {
    fields: ['channel'],
    title: { fr: 'Audience', en: 'Audience', es: 'Audiencia' },
    description: {
      fr: 'Un groupe de lecteurs par note, avec ce qu’il attend de toi.',
      en: 'One group of readers per note, with what they expect of you.',
      es: 'Un grupo de lectores por nota, con lo que espera de ti.',
    },
    headings: [
      { fr: 'Qui ils sont', en: 'Who they are', es: 'Quiénes son' },
      { fr: 'Ce qu’ils cherchent', en: 'What they look for', es: 'Lo que buscan' },
      { fr: 'Ce qui leur parle', en: 'What speaks to them', es: 'Lo que les llega' },
    ],
  },
  vision: {
    place: 'sub',
    title: { fr: 'Vision', en: 'Vision', es: 'Visión' },
    description: {
      fr: 'Le monde que tu veux rendre possible, en une note relue chaque année.',
      en: 'The world you want to make possible, in one note read again each year.',
      es: 'El mundo que quieres hacer posible, en una nota que relees cada año.',
    },
    headings: [
      { fr: 'Ce qui doit changer', en: 'What must change', es: 'Lo que debe cambiar' },
      { fr: 'Dans dix ans', en: 'Ten years from now', es: 'Dentro de diez años' },
      { fr: 'Ce que nous ne ferons pas', en: 'What we will not do', es: 'Lo que no haremos' },
    ],
  },
  strategy: {
    place: 'sub',
    fields: ['horizon'],
    title: { fr: 'Stratégie', en: 'Strategy', es: 'Estrategia' },
    description: {
      fr: 'Une stratégie par note, faite d’un diagnostic, d’une ligne directrice et d’actions cohérentes.',
      en: 'One strategy per note, made of a diagnosis, a guiding policy and coherent actions.',
      es: 'Una estrategia por nota, hecha de un diagnóstico, una política rectora y acciones coherentes.',
    },
    headings: [
      { fr: 'Diagnostic', en: 'Diagnosis', es: 'Diagnóstico' },
      { fr: 'Ligne directrice', en: 'Guiding policy', es: 'Política rectora' },
      { fr: 'Actions cohérentes', en: 'Coherent actions', es: 'Acciones coherentes' },
    ],
  },
  goals: {
    place: 'sub',
    fields: ['quarter', 'status'],
    title: { fr: 'Objectifs', en: 'Goals', es: 'Objetivos' },
    description: {
      fr: 'Un objectif par note, avec la mesure qui dira s’il est atteint.',
      en: 'One goal per note, with the measure that will tell whether it is reached.',
      es: 'Un objetivo por nota, con la medida que dirá si se ha alcanzado.',
    },
    headings: [
      { fr: 'Pourquoi celui-ci', en: 'Why this one', es: 'Por qué este' },
      { fr: 'Mesure', en: 'Measure', es: 'Medida' },
      { fr: 'Points d’étape', en: 'Progress', es: 'Avances' },
    ],
  },
  roadmap: {
    place: 'sub',
    title: { fr: 'Feuille de route', en: 'Roadmap', es: 'Hoja de ruta' },
    description: {
      fr: 'Une étape du produit par note, avec ce qu’elle rend possible.',
      en: 'One stage of the product per note, with what it makes possible.',
      es: 'Una etapa del producto por nota, con lo que hace posible.',
    },
    headings: [
      { fr: 'Maintenant', en: 'Now', es: 'Ahora' },
      { fr: 'Ensuite', en: 'Next', es: 'Después' },
      { fr: 'Plus tard', en: 'Later', es: 'Más adelante' },
    ],
  },
  features: {
    place: 'sub',
    fields: ['status'],
    title: { fr: 'Fonctionnalités', en: 'Features', es: 'Funcionalidades' },
    description: {
      fr: 'Une fonctionnalité par note, du besoin à la livraison.',
      en: 'One feature per note, from the need to its release.',
      es: 'Una funcionalidad por nota, de la necesidad a la entrega.',
    },
    headings: [
      { fr: 'Besoin', en: 'Need', es: 'Necesidad' },
      { fr: 'Solution', en: 'Solution', es: 'Solución' },
      { fr: 'Cas limites', en: 'Edge cases', es: 'Casos límite' },
      {
        fr: 'Comment savoir si ça marche',
        en: 'How to tell that it works',
        es: 'Cómo saber si funciona',
      },
    ],
  },
  feedback: {
    place: 'sub',
    fields: ['source', 'date'],
    title: { fr: 'Retours', en: 'Feedback', es: 'Comentarios' },
    description: {
      fr: 'Un retour d’utilisateur par note, dans ses propres mots.',
      en: 'One user’s feedback per note, in their own words.',
      es: 'El comentario de un usuario por nota, con sus propias palabras.',
    },
    headings: [
      { fr: 'Ses mots', en: 'Their words', es: 'Sus palabras' },
      { fr: 'Le besoin derrière', en: 'The need behind it', es: 'La necesidad de fondo' },
      { fr: 'Suite donnée', en: 'What came of it', es: 'Qué se hizo' },
    ],
  },
  design: {
    place: 'sub',
    title: { fr: 'Design', en: 'Design', es: 'Diseño' },
    description: {
      fr: 'Un écran, un parcours ou un principe par note.',
      en: 'One screen, flow or principle per note.',
      es: 'Una pantalla, un recorrido o un principio por nota.',
    },
    headings: [
      { fr: 'Intention', en: 'Intent', es: 'Intención' },
      { fr: 'Essais', en: 'Attempts', es: 'Pruebas' },
      { fr: 'Version retenue', en: 'Chosen version', es: 'Versión elegida' },
    ],
  },
  development: {
    place: 'sub',
    title: { fr: 'Développement', en: 'Development', es: 'Desarrollo' },
    description: {
      fr: 'Un sujet technique par note, pour celui qui le reprendra.',
      en: 'One technical subject per note, for whoever takes it over.',
      es: 'Un asunto técnico por nota, para quien lo retome.',
    },
    headings: [
      { fr: 'Fonctionnement', en: 'How it works', es: 'Cómo funciona' },
      { fr: 'Choix techniques', en: 'Technical choices', es: 'Decisiones técnicas' },
      { fr: 'Points fragiles', en: 'Weak spots', es: 'Puntos débiles' },
    ],
  },
  acquisition: {
    place: 'sub',
    fields: ['channel'],
    title: { fr: 'Acquisition', en: 'Acquisition', es: 'Captación' },
    description: {
      fr: 'Un canal par note, avec ce qu’il coûte et ce qu’il rapporte.',
      en: 'One channel per note, with what it costs and what it brings.',
      es: 'Un canal por nota, con lo que cuesta y lo que aporta.',
    },
    headings: [
      { fr: 'Hypothèse', en: 'Hypothesis', es: 'Hipótesis' },
      { fr: 'Essai', en: 'Test', es: 'Prueba' },
      { fr: 'Chiffres', en: 'Figures', es: 'Cifras' },
      { fr: 'Conclusion', en: 'Conclusion', es: 'Conclusión' },
    ],
  },
  content: {
    place: 'sub',
    fields: ['format', 'status'],
    title: { fr: 'Contenus', en: 'Content', es: 'Contenidos' },
    description: {
      fr: 'Un contenu par note, article, vidéo ou lettre.',
      en: 'One piece of content per note, be it an article, a video or a letter.',
      es: 'Un contenido por nota, sea un artículo, un vídeo o un boletín.',
    },
    headings: [
      { fr: 'Message', en: 'Message', es: 'Mensaje' },
      { fr: 'Pour qui', en: 'For whom', es: 'Para quién' },
      { fr: 'Plan', en: 'Outline', es: 'Esquema' },
    ],
  },
  sales: {
    place: 'sub',
    title: { fr: 'Ventes', en: 'Sales', es: 'Ventas' },
    description: {
      fr: 'Une façon de vendre par note, avec les objections et tes réponses.',
      en: 'One way of selling per note, with the objections and your answers.',
      es: 'Una forma de vender por nota, con las objeciones y tus respuestas.',
    },
    headings: [
      { fr: 'Promesse', en: 'Promise', es: 'Promesa' },
      { fr: 'Objections', en: 'Objections', es: 'Objeciones' },
      { fr: 'Réponses', en: 'Answers', es: 'Respuestas' },
    ],
  },
  competitors: {
    place: 'sub',
    title: { fr: 'Concurrents', en: 'Competitors', es: 'Competidores' },
    description: {
      fr: 'Un concurrent par note, vu par ses clients.',
      en: 'One competitor per note, as its customers see it.',
      es: 'Un competidor por nota, visto por sus clientes.',
    },
    headings: [
      { fr: 'Offre et prix', en: 'Offer and price', es: 'Oferta y precio' },
      { fr: 'Ce qu’il fait mieux', en: 'What it does better', es: 'Lo que hace mejor' },
      { fr: 'Ce qu’il laisse de côté', en: 'What it leaves aside', es: 'Lo que deja de lado' },
    ],
  },
  insights: {
    place: 'sub',
    title: { fr: 'Enseignements', en: 'Insights', es: 'Hallazgos' },
    description: {
      fr: 'Un enseignement par note, avec les faits qui l’appuient.',
      en: 'One insight per note, with the facts behind it.',
      es: 'Un hallazgo por nota, con los hechos que lo respaldan.',
    },
    headings: [
      { fr: 'Constat', en: 'Observation', es: 'Observación' },
      { fr: 'Faits', en: 'Facts', es: 'Hechos' },
      { fr: 'Ce que ça change', en: 'What it changes', es: 'Lo que cambia' },
    ],
  },
  finance: {
    place: 'sub',
    fields: ['period'],
    title: { fr: 'Finances', en: 'Finance', es: 'Finanzas' },
    description: {
      fr: 'Une période par note, avec ses chiffres et leur explication.',
      en: 'One period per note, with its figures and what explains them.',
      es: 'Un periodo por nota, con sus cifras y lo que las explica.',
    },
    headings: [
      { fr: 'Recettes', en: 'Income', es: 'Ingresos' },
      { fr: 'Dépenses', en: 'Expenses', es: 'Gastos' },
      { fr: 'Trésorerie', en: 'Cash', es: 'Tesorería' },
      { fr: 'À décider', en: 'To decide', es: 'Por decidir' },
    ],
  },
  legal: {
    place: 'sub',
    fields: ['due'],
    title: { fr: 'Juridique', en: 'Legal', es: 'Legal' },
    description: {
      fr: 'Un contrat ou une obligation par note, avec son échéance.',
      en: 'One contract or obligation per note, with its due date.',
      es: 'Un contrato o una obligación por nota, con su vencimiento.',
    },
    headings: [
      { fr: 'Objet', en: 'Subject', es: 'Objeto' },
      { fr: 'Engagements', en: 'Commitments', es: 'Compromisos' },
      { fr: 'Échéances', en: 'Due dates', es: 'Vencimientos' },
    ],
  },
  pricing: {
    place: 'sub',
    title: { fr: 'Tarifs', en: 'Pricing', es: 'Tarifas' },
    description: {
      fr: 'Une prestation par note, avec son prix et ce qui le justifie.',
      en: 'One service per note, with its price and what justifies it.',
      es: 'Un servicio por nota, con su precio y lo que lo justifica.',
    },
    headings: [
      { fr: 'Ce qui est compris', en: 'What is included', es: 'Lo que incluye' },
      { fr: 'Prix', en: 'Price', es: 'Precio' },
      { fr: 'Conditions', en: 'Terms', es: 'Condiciones' },
    ],
  },
  pipeline: {
    place: 'sub',
    fields: ['status', 'value'],
    title: { fr: 'Affaires en cours', en: 'Pipeline', es: 'Oportunidades' },
    description: {
      fr: 'Une affaire en discussion par note, jusqu’à la réponse.',
      en: 'One deal under discussion per note, until the answer comes.',
      es: 'Un negocio en conversación por nota, hasta la respuesta.',
    },
    headings: [
      { fr: 'Besoin', en: 'Need', es: 'Necesidad' },
      { fr: 'Qui décide', en: 'Who decides', es: 'Quién decide' },
      { fr: 'Prochaine relance', en: 'Next follow-up', es: 'Próximo seguimiento' },
    ],
  },
  proposals: {
    place: 'sub',
    fields: ['status', 'amount'],
    title: { fr: 'Propositions', en: 'Proposals', es: 'Propuestas' },
    description: {
      fr: 'Une proposition envoyée par note, avec ce qu’il en est advenu.',
      en: 'One proposal sent per note, with what became of it.',
      es: 'Una propuesta enviada por nota, con lo que fue de ella.',
    },
    headings: [
      { fr: 'Demande', en: 'Request', es: 'Petición' },
      { fr: 'Ce que je propose', en: 'What I propose', es: 'Lo que propongo' },
      { fr: 'Délais et prix', en: 'Dates and price', es: 'Plazos y precio' },
      { fr: 'Réponse', en: 'Answer', es: 'Respuesta' },
    ],
  },
  leadMagnets: {
    place: 'sub',
    title: { fr: 'Contenus offerts', en: 'Lead magnets', es: 'Contenidos gratuitos' },
    description: {
      fr: 'Un contenu offert par note, en échange d’une adresse.',
      en: 'One free piece per note, given in return for an address.',
      es: 'Un contenido gratuito por nota, a cambio de una dirección.',
    },
    headings: [
      { fr: 'Promesse', en: 'Promise', es: 'Promesa' },
      { fr: 'Contenu', en: 'Content', es: 'Contenido' },
      { fr: 'Suite proposée', en: 'What comes after', es: 'Lo que viene después' },
    ],
  },
} as const satisfies Families;
