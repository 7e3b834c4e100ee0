// The kinds of note of the fields of study, from medicine to psychology.

import type { Families } from './family.ts';

/**
 * Pure data with no logic: each key names one family and holds its title, description and ordered
 * section headings in French, English and Spanish. Most entries also list `fields`, and some carry
 * a `group` or a `place`, never both; an entry may have none of the three, as `formulas` does. The
 * key is what tells families apart, since titles can repeat: `literaryWorks` and `artworks` are
 * both "Œuvres" in French and "Obras" in Spanish. `as const` keeps keys and strings as literal,
 * readonly types, while `satisfies Families` checks the shape without widening them; a plain `:
 * Families` annotation would replace those literal types with the declared one.
 */
export const DISCIPLINE_FAMILIES = {
  pathologies: {
    fields: ['system', 'specialty'],
    title: { fr: 'Pathologies', en: 'Diseases', es: 'Patologías' },
    description: {
      fr: 'Une maladie par note, du mécanisme au traitement.',
      en: 'One disease per note, from its mechanism to its treatment.',
      es: 'Una enfermedad por nota, del mecanismo al tratamiento.',
    },
    headings: [
      { fr: 'Définition', en: 'Definition', es: 'Definición' },
      { fr: 'Mécanisme', en: 'Mechanism', es: 'Mecanismo' },
      { fr: 'Signes', en: 'Signs', es: 'Signos' },
      { fr: 'Diagnostic', en: 'Diagnosis', es: 'Diagnóstico' },
      { fr: 'Traitement', en: 'Treatment', es: 'Tratamiento' },
      { fr: 'Complications', en: 'Complications', es: 'Complicaciones' },
      { fr: 'Pièges', en: 'Pitfalls', es: 'Trampas' },
    ],
  },
  pharmacology: {
    fields: ['class', 'specialty'],
    title: { fr: 'Pharmacologie', en: 'Pharmacology', es: 'Farmacología' },
    description: {
      fr: 'Un médicament ou une classe par note.',
      en: 'One drug or class of drugs per note.',
      es: 'Un fármaco o una clase por nota.',
    },
    headings: [
      { fr: 'Mode d’action', en: 'How it works', es: 'Modo de acción' },
      { fr: 'Indications', en: 'Indications', es: 'Indicaciones' },
      { fr: 'Posologie', en: 'Dosage', es: 'Posología' },
      { fr: 'Contre-indications', en: 'Contraindications', es: 'Contraindicaciones' },
      { fr: 'Effets indésirables', en: 'Side effects', es: 'Efectos adversos' },
      { fr: 'Interactions', en: 'Interactions', es: 'Interacciones' },
    ],
  },
  clinicalCases: {
    fields: ['specialty'],
    title: { fr: 'Cas cliniques', en: 'Clinical cases', es: 'Casos clínicos' },
    description: {
      fr: 'Un cas par note, sans rien qui permette de reconnaître le patient.',
      en: 'One case per note, with nothing that would identify the patient.',
      es: 'Un caso por nota, sin nada que permita reconocer al paciente.',
    },
    headings: [
      { fr: 'Motif', en: 'Presenting complaint', es: 'Motivo de consulta' },
      { fr: 'Examen', en: 'Examination', es: 'Exploración' },
      { fr: 'Hypothèses', en: 'Differential diagnosis', es: 'Hipótesis' },
      { fr: 'Prise en charge', en: 'Management', es: 'Manejo' },
      { fr: 'Leçon', en: 'Lesson', es: 'Lección' },
    ],
  },
  medProcedures: {
    group: 'methods',
    title: { fr: 'Gestes médicaux', en: 'Procedures', es: 'Técnicas médicas' },
    description: {
      fr: 'Un geste par note, de la préparation à la surveillance.',
      en: 'One procedure per note, from preparation to aftercare.',
      es: 'Una técnica por nota, de la preparación a la vigilancia.',
    },
    headings: [
      { fr: 'Indications', en: 'Indications', es: 'Indicaciones' },
      { fr: 'Matériel', en: 'Equipment', es: 'Material' },
      { fr: 'Étapes', en: 'Steps', es: 'Pasos' },
      { fr: 'Complications', en: 'Complications', es: 'Complicaciones' },
      { fr: 'Surveillance', en: 'Aftercare', es: 'Vigilancia' },
    ],
  },
  caseLaw: {
    fields: ['court', 'date', 'branch'],
    title: { fr: 'Fiches d’arrêt', en: 'Case briefs', es: 'Sentencias' },
    description: {
      fr: 'Une décision de justice par note, des faits à la portée.',
      en: 'One court ruling per note, from the facts to its reach.',
      es: 'Una resolución judicial por nota, de los hechos a su alcance.',
    },
    headings: [
      { fr: 'Faits', en: 'Facts', es: 'Hechos' },
      { fr: 'Procédure', en: 'Procedure', es: 'Procedimiento' },
      { fr: 'Prétentions', en: 'Claims', es: 'Pretensiones' },
      { fr: 'Problème de droit', en: 'Legal question', es: 'Cuestión jurídica' },
      { fr: 'Solution', en: 'Ruling', es: 'Fallo' },
      { fr: 'Portée', en: 'Reach', es: 'Alcance' },
    ],
  },
  statutes: {
    fields: ['code', 'article'],
    title: { fr: 'Textes', en: 'Statutes', es: 'Leyes' },
    description: {
      fr: 'Un article ou une loi par note, avec ce que les juges en ont fait.',
      en: 'One article or act per note, with what the courts have made of it.',
      es: 'Un artículo o una ley por nota, con lo que los jueces han hecho de él.',
    },
    headings: [
      { fr: 'Texte', en: 'Text', es: 'Texto' },
      { fr: 'Conditions', en: 'Conditions', es: 'Requisitos' },
      { fr: 'Effets', en: 'Effects', es: 'Efectos' },
      { fr: 'Interprétation', en: 'Interpretation', es: 'Interpretación' },
    ],
  },
  notions: {
    group: 'concepts',
    fields: ['domain'],
    title: { fr: 'Notions', en: 'Notions', es: 'Nociones' },
    description: {
      fr: 'Une notion par note, distinguée de celles avec lesquelles on la confond.',
      en: 'One notion per note, told apart from those it is mistaken for.',
      es: 'Una noción por nota, distinguida de aquellas con las que se confunde.',
    },
    headings: [
      { fr: 'Définition', en: 'Definition', es: 'Definición' },
      { fr: 'À ne pas confondre avec', en: 'Not to be confused with', es: 'No confundir con' },
      { fr: 'Exemple', en: 'Example', es: 'Ejemplo' },
      { fr: 'Débats', en: 'Debates', es: 'Debates' },
    ],
  },
  doctrine: {
    place: 'knowledge',
    fields: ['author', 'year'],
    title: { fr: 'Doctrine', en: 'Legal scholarship', es: 'Doctrina' },
    description: {
      fr: 'Un article ou un commentaire de juriste par note.',
      en: 'One article or commentary by a legal scholar per note.',
      es: 'Un artículo o un comentario de jurista por nota.',
    },
    headings: [
      { fr: 'Position', en: 'Position', es: 'Postura' },
      { fr: 'Arguments', en: 'Arguments', es: 'Argumentos' },
      { fr: 'Critiques', en: 'Criticism', es: 'Críticas' },
    ],
  },
  events: {
    fields: ['date', 'period'],
    title: { fr: 'Événements', en: 'Events', es: 'Acontecimientos' },
    description: {
      fr: 'Un événement par note, avec ses causes et ses suites.',
      en: 'One event per note, with its causes and its aftermath.',
      es: 'Un acontecimiento por nota, con sus causas y sus consecuencias.',
    },
    headings: [
      { fr: 'Causes', en: 'Causes', es: 'Causas' },
      { fr: 'Déroulement', en: 'Course of events', es: 'Desarrollo' },
      { fr: 'Conséquences', en: 'Consequences', es: 'Consecuencias' },
      {
        fr: 'Lectures des historiens',
        en: 'What historians say',
        es: 'Lo que dicen los historiadores',
      },
    ],
  },
  figures: {
    group: 'authors',
    fields: ['born', 'died', 'period'],
    title: { fr: 'Personnages', en: 'People', es: 'Personajes' },
    description: {
      fr: 'Un personnage par note, avec son rôle et son époque.',
      en: 'One historical figure per note, with their part and their time.',
      es: 'Un personaje por nota, con su papel y su época.',
    },
    headings: [
      { fr: 'Vie', en: 'Life', es: 'Vida' },
      { fr: 'Rôle', en: 'Part played', es: 'Papel' },
      { fr: 'Postérité', en: 'Legacy', es: 'Legado' },
    ],
  },
  places: {
    fields: ['region'],
    title: { fr: 'Lieux', en: 'Places', es: 'Lugares' },
    description: {
      fr: 'Un lieu par note, tel qu’il a changé avec le temps.',
      en: 'One place per note, as it changed over time.',
      es: 'Un lugar por nota, tal como cambió con el tiempo.',
    },
    headings: [
      { fr: 'Situation', en: 'Location', es: 'Situación' },
      { fr: 'Histoire', en: 'History', es: 'Historia' },
      { fr: 'Ce qu’il en reste', en: 'What remains', es: 'Lo que queda' },
    ],
  },
  primarySources: {
    place: 'knowledge',
    fields: ['date'],
    title: { fr: 'Sources primaires', en: 'Primary sources', es: 'Fuentes primarias' },
    description: {
      fr: 'Un document d’époque par note, avec sa critique.',
      en: 'One document of the time per note, with a critical look at it.',
      es: 'Un documento de época por nota, con su crítica.',
    },
    headings: [
      { fr: 'Nature et auteur', en: 'Kind and author', es: 'Tipo y autor' },
      { fr: 'Extrait', en: 'Excerpt', es: 'Fragmento' },
      { fr: 'Ce qu’il apprend', en: 'What it tells us', es: 'Lo que enseña' },
      { fr: 'Ce qu’il tait', en: 'What it leaves out', es: 'Lo que calla' },
    ],
  },
  texts: {
    group: 'works',
    fields: ['author'],
    title: { fr: 'Grands textes', en: 'Key texts', es: 'Textos clave' },
    description: {
      fr: 'Un texte par note, suivi pas à pas.',
      en: 'One text per note, followed step by step.',
      es: 'Un texto por nota, seguido paso a paso.',
    },
    headings: [
      { fr: 'Problème', en: 'Problem', es: 'Problema' },
      { fr: 'Thèse', en: 'Thesis', es: 'Tesis' },
      { fr: 'Mouvement du texte', en: 'How it unfolds', es: 'Movimiento del texto' },
      { fr: 'Objections', en: 'Objections', es: 'Objeciones' },
    ],
  },
  arguments: {
    title: { fr: 'Arguments', en: 'Arguments', es: 'Argumentos' },
    description: {
      fr: 'Un argument par note, avec ce qu’on peut lui opposer.',
      en: 'One argument per note, with what can be said against it.',
      es: 'Un argumento por nota, con lo que se le puede oponer.',
    },
    headings: [
      { fr: 'Prémisses', en: 'Premises', es: 'Premisas' },
      { fr: 'Conclusion', en: 'Conclusion', es: 'Conclusión' },
      { fr: 'Objections', en: 'Objections', es: 'Objeciones' },
      { fr: 'Réponses', en: 'Replies', es: 'Respuestas' },
    ],
  },
  literaryWorks: {
    group: 'works',
    fields: ['author', 'movement', 'genre'],
    title: { fr: 'Œuvres', en: 'Literary works', es: 'Obras' },
    description: {
      fr: 'Une œuvre par note, avec tes pistes de lecture.',
      en: 'One work per note, with your ways into it.',
      es: 'Una obra por nota, con tus claves de lectura.',
    },
    headings: [
      { fr: 'Résumé', en: 'Synopsis', es: 'Resumen' },
      { fr: 'Personnages', en: 'Characters', es: 'Personajes' },
      { fr: 'Thèmes', en: 'Themes', es: 'Temas' },
      { fr: 'Style', en: 'Style', es: 'Estilo' },
      { fr: 'Passages clés', en: 'Key passages', es: 'Pasajes clave' },
    ],
  },
  quotes: {
    fields: ['work', 'page'],
    title: { fr: 'Citations', en: 'Quotes', es: 'Citas' },
    description: {
      fr: 'Une citation par note, avec ce que tu en fais.',
      en: 'One quote per note, with what you make of it.',
      es: 'Una cita por nota, con lo que haces de ella.',
    },
    headings: [
      { fr: 'Citation', en: 'Quote', es: 'Cita' },
      { fr: 'Contexte', en: 'Context', es: 'Contexto' },
      { fr: 'Commentaire', en: 'Comment', es: 'Comentario' },
    ],
  },
  mechanisms: {
    group: 'concepts',
    fields: ['school'],
    title: { fr: 'Mécanismes', en: 'Mechanisms', es: 'Mecanismos' },
    description: {
      fr: 'Un mécanisme économique par note, de la cause à l’effet.',
      en: 'One economic mechanism per note, from cause to effect.',
      es: 'Un mecanismo económico por nota, de la causa al efecto.',
    },
    headings: [
      { fr: 'Enchaînement', en: 'Chain of effects', es: 'Encadenamiento' },
      { fr: 'Conditions', en: 'Conditions', es: 'Condiciones' },
      { fr: 'Exemple', en: 'Example', es: 'Ejemplo' },
      { fr: 'Limites', en: 'Limits', es: 'Límites' },
    ],
  },
  schools: {
    group: 'authors',
    fields: ['school', 'period'],
    title: { fr: 'Écoles de pensée', en: 'Schools of thought', es: 'Escuelas de pensamiento' },
    description: {
      fr: 'Une école par note, avec ses auteurs et ses adversaires.',
      en: 'One school per note, with its authors and its opponents.',
      es: 'Una escuela por nota, con sus autores y sus adversarios.',
    },
    headings: [
      { fr: 'Idées centrales', en: 'Core ideas', es: 'Ideas centrales' },
      { fr: 'Auteurs', en: 'Authors', es: 'Autores' },
      { fr: 'Critiques', en: 'Criticism', es: 'Críticas' },
    ],
  },
  keyData: {
    fields: ['indicator', 'date'],
    title: { fr: 'Chiffres clés', en: 'Key figures', es: 'Cifras clave' },
    description: {
      fr: 'Un indicateur par note, avec sa source et sa date.',
      en: 'One indicator per note, with its source and date.',
      es: 'Un indicador por nota, con su fuente y su fecha.',
    },
    headings: [
      { fr: 'Valeur', en: 'Value', es: 'Valor' },
      { fr: 'Évolution', en: 'Trend', es: 'Evolución' },
      { fr: 'Source', en: 'Source', es: 'Fuente' },
    ],
  },
  facts: {
    fields: ['period', 'country'],
    title: { fr: 'Faits économiques', en: 'Economic facts', es: 'Hechos económicos' },
    description: {
      fr: 'Un épisode économique par note, crise, réforme ou essor.',
      en: 'One economic episode per note, be it a crisis, a reform or a boom.',
      es: 'Un episodio económico por nota, sea una crisis, una reforma o un auge.',
    },
    headings: [
      { fr: 'Contexte', en: 'Context', es: 'Contexto' },
      { fr: 'Ce qui s’est passé', en: 'What happened', es: 'Lo que pasó' },
      { fr: 'Explications', en: 'Explanations', es: 'Explicaciones' },
    ],
  },
  experiments: {
    group: 'methods',
    fields: ['status', 'date'],
    title: { fr: 'Expériences', en: 'Experiments', es: 'Experimentos' },
    description: {
      fr: 'Une expérience par note, du protocole au résultat.',
      en: 'One experiment per note, from the protocol to the result.',
      es: 'Un experimento por nota, del protocolo al resultado.',
    },
    headings: [
      { fr: 'Hypothèse', en: 'Hypothesis', es: 'Hipótesis' },
      { fr: 'Protocole', en: 'Protocol', es: 'Protocolo' },
      { fr: 'Observations', en: 'Observations', es: 'Observaciones' },
      { fr: 'Résultat', en: 'Result', es: 'Resultado' },
      { fr: 'À refaire autrement', en: 'What to do differently', es: 'Qué hacer de otro modo' },
    ],
  },
  papers: {
    place: 'knowledge',
    fields: ['authors', 'year', 'status'],
    title: { fr: 'Articles', en: 'Papers', es: 'Artículos' },
    description: {
      fr: 'Articles scientifiques, un par note.',
      en: 'Scientific papers, one per note.',
      es: 'Artículos científicos, uno por nota.',
    },
    headings: [
      { fr: 'Question', en: 'Question', es: 'Pregunta' },
      { fr: 'Méthode', en: 'Method', es: 'Método' },
      { fr: 'Résultats', en: 'Results', es: 'Resultados' },
      { fr: 'Limites', en: 'Limits', es: 'Límites' },
    ],
  },
  formulas: {
    title: { fr: 'Formules', en: 'Formulas', es: 'Fórmulas' },
    description: {
      fr: 'Une formule par note, avec ses unités et son domaine de validité.',
      en: 'One formula per note, with its units and where it holds.',
      es: 'Una fórmula por nota, con sus unidades y su ámbito de validez.',
    },
    headings: [
      { fr: 'Formule', en: 'Formula', es: 'Fórmula' },
      { fr: 'Grandeurs et unités', en: 'Quantities and units', es: 'Magnitudes y unidades' },
      { fr: 'Quand elle vaut', en: 'When it holds', es: 'Cuándo vale' },
      { fr: 'Exemple', en: 'Example', es: 'Ejemplo' },
    ],
  },
  calculations: {
    fields: ['project'],
    title: { fr: 'Calculs', en: 'Calculations', es: 'Cálculos' },
    description: {
      fr: 'Un calcul par note, avec des hypothèses qu’un autre peut vérifier.',
      en: 'One calculation per note, with assumptions that others can check.',
      es: 'Un cálculo por nota, con hipótesis que otros pueden comprobar.',
    },
    headings: [
      { fr: 'Données', en: 'Inputs', es: 'Datos' },
      { fr: 'Hypothèses', en: 'Assumptions', es: 'Hipótesis' },
      { fr: 'Calcul', en: 'Calculation', es: 'Cálculo' },
      { fr: 'Résultat', en: 'Result', es: 'Resultado' },
      { fr: 'Vérification', en: 'Check', es: 'Comprobación' },
    ],
  },
  components: {
    fields: ['supplier'],
    title: { fr: 'Composants', en: 'Components', es: 'Componentes' },
    description: {
      fr: 'Un composant par note, avec ce que sa fiche technique ne dit pas.',
      en: 'One component per note, with what its data sheet does not say.',
      es: 'Un componente por nota, con lo que su ficha técnica no dice.',
    },
    headings: [
      { fr: 'Caractéristiques', en: 'Specifications', es: 'Características' },
      { fr: 'Usage', en: 'Use', es: 'Uso' },
      { fr: 'Solutions de rechange', en: 'Alternatives', es: 'Alternativas' },
    ],
  },
  standards: {
    title: { fr: 'Normes', en: 'Standards', es: 'Normas' },
    description: {
      fr: 'Une norme par note, avec ce qu’elle t’impose.',
      en: 'One standard per note, with what it requires of you.',
      es: 'Una norma por nota, con lo que te exige.',
    },
    headings: [
      { fr: 'Champ', en: 'Scope', es: 'Ámbito' },
      { fr: 'Exigences', en: 'Requirements', es: 'Requisitos' },
      { fr: 'Comment s’y conformer', en: 'How to comply', es: 'Cómo cumplirla' },
    ],
  },
  designDecisions: {
    group: 'decisions',
    title: { fr: 'Choix de conception', en: 'Decisions', es: 'Decisiones de diseño' },
    description: {
      fr: 'Un choix technique par note, avec les solutions écartées.',
      en: 'One technical choice per note, with the solutions turned down.',
      es: 'Una elección técnica por nota, con las soluciones descartadas.',
    },
    headings: [
      { fr: 'Contexte', en: 'Context', es: 'Contexto' },
      { fr: 'Solutions envisagées', en: 'Options considered', es: 'Opciones consideradas' },
      { fr: 'Choix', en: 'Choice', es: 'Elección' },
      { fr: 'Conséquences', en: 'Consequences', es: 'Consecuencias' },
    ],
  },
  artworks: {
    group: 'works',
    fields: ['artist', 'medium', 'period'],
    title: { fr: 'Œuvres', en: 'Artworks', es: 'Obras' },
    description: {
      fr: 'Une œuvre par note, décrite avant d’être interprétée.',
      en: 'One artwork per note, described before it is interpreted.',
      es: 'Una obra por nota, descrita antes de interpretarla.',
    },
    headings: [
      { fr: 'Description', en: 'Description', es: 'Descripción' },
      { fr: 'Composition', en: 'Composition', es: 'Composición' },
      { fr: 'Contexte', en: 'Context', es: 'Contexto' },
      { fr: 'Interprétation', en: 'Interpretation', es: 'Interpretación' },
    ],
  },
  artists: {
    group: 'authors',
    fields: ['period', 'medium'],
    title: { fr: 'Artistes', en: 'Artists', es: 'Artistas' },
    description: {
      fr: 'Un artiste par note, avec ses périodes et ses influences.',
      en: 'One artist per note, with their periods and influences.',
      es: 'Un artista por nota, con sus etapas y sus influencias.',
    },
    headings: [
      { fr: 'Parcours', en: 'Career', es: 'Trayectoria' },
      { fr: 'Manière', en: 'Manner', es: 'Estilo' },
      { fr: 'Œuvres à voir', en: 'Works to see', es: 'Obras que ver' },
      { fr: 'Influences', en: 'Influences', es: 'Influencias' },
    ],
  },
  techniques: {
    group: 'methods',
    fields: ['medium'],
    title: { fr: 'Techniques', en: 'Techniques', es: 'Técnicas' },
    description: {
      fr: 'Une technique par note, avec tes essais.',
      en: 'One technique per note, with your own attempts.',
      es: 'Una técnica por nota, con tus pruebas.',
    },
    headings: [
      { fr: 'Matériel', en: 'Materials', es: 'Materiales' },
      { fr: 'Étapes', en: 'Steps', es: 'Pasos' },
      { fr: 'Mes essais', en: 'My attempts', es: 'Mis pruebas' },
    ],
  },
  references: {
    place: 'knowledge',
    title: { fr: 'Références', en: 'References', es: 'Referencias' },
    description: {
      fr: 'Une image, un livre ou un lieu par note, à garder sous les yeux.',
      en: 'One picture, book or place per note, to keep in sight.',
      es: 'Una imagen, un libro o un lugar por nota, para tenerlo a la vista.',
    },
    headings: [
      { fr: 'Ce que c’est', en: 'What it is', es: 'Qué es' },
      { fr: 'Pourquoi je la garde', en: 'Why I keep it', es: 'Por qué la guardo' },
    ],
  },
  companies: {
    fields: ['industry'],
    title: { fr: 'Entreprises', en: 'Companies', es: 'Empresas' },
    description: {
      fr: 'Une entreprise par note, avec la façon dont elle gagne sa vie.',
      en: 'One company per note, with the way it makes its living.',
      es: 'Una empresa por nota, con la forma en que se gana la vida.',
    },
    headings: [
      { fr: 'Activité', en: 'What it does', es: 'Actividad' },
      { fr: 'Modèle économique', en: 'Business model', es: 'Modelo de negocio' },
      {
        fr: 'Forces et faiblesses',
        en: 'Strengths and weaknesses',
        es: 'Fortalezas y debilidades',
      },
    ],
  },
  markets: {
    fields: ['industry'],
    title: { fr: 'Marchés', en: 'Markets', es: 'Mercados' },
    description: {
      fr: 'Un marché par note, avec ceux qui l’animent.',
      en: 'One market per note, with those who drive it.',
      es: 'Un mercado por nota, con quienes lo mueven.',
    },
    headings: [
      { fr: 'Taille et tendance', en: 'Size and trend', es: 'Tamaño y tendencia' },
      { fr: 'Acteurs', en: 'Players', es: 'Actores' },
      { fr: 'Besoins mal servis', en: 'Unmet needs', es: 'Necesidades sin cubrir' },
    ],
  },
  frameworks: {
    group: 'concepts',
    title: { fr: 'Cadres d’analyse', en: 'Frameworks', es: 'Marcos de análisis' },
    description: {
      fr: 'Un cadre d’analyse par note, avec un cas où il sert.',
      en: 'One framework per note, with a case where it helps.',
      es: 'Un marco de análisis por nota, con un caso en el que sirve.',
    },
    headings: [
      { fr: 'Principe', en: 'Principle', es: 'Principio' },
      { fr: 'Quand l’utiliser', en: 'When to use it', es: 'Cuándo usarlo' },
      { fr: 'Exemple', en: 'Example', es: 'Ejemplo' },
      { fr: 'Limites', en: 'Limits', es: 'Límites' },
    ],
  },
  caseStudies: {
    fields: ['company', 'industry'],
    title: { fr: 'Études de cas', en: 'Case studies', es: 'Casos prácticos' },
    description: {
      fr: 'Un cas par note, du problème à ses enseignements.',
      en: 'One case per note, from the problem to what it teaches.',
      es: 'Un caso por nota, del problema a lo que enseña.',
    },
    headings: [
      { fr: 'Situation', en: 'Situation', es: 'Situación' },
      { fr: 'Décision prise', en: 'Decision taken', es: 'Decisión tomada' },
      { fr: 'Résultat', en: 'Outcome', es: 'Resultado' },
      { fr: 'Enseignements', en: 'What it teaches', es: 'Lo que enseña' },
    ],
  },
  theories: {
    group: 'concepts',
    fields: ['paradigm'],
    title: { fr: 'Théories', en: 'Theories', es: 'Teorías' },
    description: {
      fr: 'Une théorie par note, avec les faits qui la soutiennent ou la contredisent.',
      en: 'One theory per note, with the facts for and against it.',
      es: 'Una teoría por nota, con los hechos a favor y en contra.',
    },
    headings: [
      { fr: 'Idée centrale', en: 'Core idea', es: 'Idea central' },
      { fr: 'Appuis', en: 'Evidence for', es: 'A favor' },
      { fr: 'Critiques', en: 'Criticism', es: 'Críticas' },
      { fr: 'Applications', en: 'Applications', es: 'Aplicaciones' },
    ],
  },
  studies: {
    fields: ['authors', 'year'],
    title: { fr: 'Études', en: 'Studies', es: 'Estudios' },
    description: {
      fr: 'Une étude par note, avec ce qu’elle permet vraiment de conclure.',
      en: 'One study per note, with what it really allows us to conclude.',
      es: 'Un estudio por nota, con lo que de verdad permite concluir.',
    },
    headings: [
      { fr: 'Question', en: 'Question', es: 'Pregunta' },
      {
        fr: 'Participants et méthode',
        en: 'Participants and method',
        es: 'Participantes y método',
      },
      { fr: 'Résultats', en: 'Results', es: 'Resultados' },
      { fr: 'Limites', en: 'Limits', es: 'Límites' },
    ],
  },
  disorders: {
    fields: ['category'],
    title: { fr: 'Troubles', en: 'Disorders', es: 'Trastornos' },
    description: {
      fr: 'Un trouble par note, des critères à l’accompagnement.',
      en: 'One disorder per note, from its criteria to its care.',
      es: 'Un trastorno por nota, de los criterios al acompañamiento.',
    },
    headings: [
      { fr: 'Critères', en: 'Criteria', es: 'Criterios' },
      { fr: 'Ce que vit la personne', en: 'What it is like', es: 'Cómo se vive' },
      { fr: 'Origines', en: 'Origins', es: 'Orígenes' },
      { fr: 'Accompagnement', en: 'Care', es: 'Acompañamiento' },
    ],
  },
  interventions: {
    group: 'methods',
    fields: ['paradigm'],
    title: { fr: 'Interventions', en: 'Interventions', es: 'Intervenciones' },
    description: {
      fr: 'Une intervention par note, avec les preuves de son effet.',
      en: 'One intervention per note, with the evidence that it works.',
      es: 'Una intervención por nota, con las pruebas de su efecto.',
    },
    headings: [
      { fr: 'Pour qui', en: 'For whom', es: 'Para quién' },
      { fr: 'Déroulement', en: 'How it goes', es: 'Desarrollo' },
      { fr: 'Preuves', en: 'Evidence', es: 'Pruebas' },
      { fr: 'Précautions', en: 'Precautions', es: 'Precauciones' },
    ],
  },
} as const satisfies Families;
