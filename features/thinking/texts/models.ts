// What people read of the mental models. Their French stands in the catalogue.

import type { Texts } from '#contract/texts/languages.ts';
import { BUILTIN_FIRMWARES, type BuiltinFirmwareId } from '../common/models.ts';
import { type Words, wordTexts } from './catalogue-texts.ts';

/**
 * English and Spanish for each model, under the field names used in the keys (`title`, `desc`,
 * `attribution`), not those of the catalogue. List lengths differ between models but must agree
 * between languages: `second-order` has five `when` and four `pitfalls`, `antifragile` four and
 * three. Adding or removing an item therefore means the same change in the French catalogue, at
 * the same position, since items pair by index alone. `attribution` is repeated even where it
 * reads the same in both languages, because a field left out makes `wordTexts` throw; it can also
 * differ, as "Aristotle" and "Aristóteles" do.
 */
const TRANSLATIONS: Readonly<Record<BuiltinFirmwareId, { en: Words; es: Words }>> = {
  inversion: {
    en: {
      title: 'Inversion',
      desc: 'Look for how to fail, then avoid it.',
      attribution: 'Carl Jacobi · Charlie Munger',
      when: [
        'Your plan seems obvious and nobody has attacked it yet.',
        'You are about to commit money, time or your reputation.',
        'You cannot say what “success” means here.',
        'A team agrees too quickly.',
        'You want to simplify: remove what harms before you add.',
      ],
      pitfalls: [
        'Listing exotic disasters and forgetting ordinary failures.',
        'Stopping at criticism without drawing one action from it.',
        'Inverting a vague question: you get a vague fear.',
      ],
    },
    es: {
      title: 'Inversión',
      desc: 'Busca cómo fracasar y luego evítalo.',
      attribution: 'Carl Jacobi · Charlie Munger',
      when: [
        'Tu plan parece evidente y nadie lo ha atacado todavía.',
        'Estás a punto de comprometer dinero, tiempo o tu reputación.',
        'No logras decir qué significa «tener éxito» aquí.',
        'Un equipo se pone de acuerdo demasiado rápido.',
        'Quieres simplificar: quitar lo que daña antes de añadir.',
      ],
      pitfalls: [
        'Enumerar catástrofes exóticas y olvidar los fracasos corrientes.',
        'Quedarse en la crítica sin sacar de ella una sola acción.',
        'Invertir una pregunta vaga: se obtiene un miedo vago.',
      ],
    },
  },
  'first-principles': {
    en: {
      title: 'First Principles',
      desc: 'Start again from what is beyond dispute.',
      attribution: 'Aristotle · René Descartes',
      when: [
        'You are told “we have always done it this way”.',
        'The price or the time something takes seems absurd.',
        'All known solutions look alike.',
        'You are learning a field and want to hold its foundations.',
      ],
      pitfalls: [
        'Taking a common opinion for a first truth.',
        'Rebuilding everything when a known solution was enough.',
        'Stopping once it is taken apart, without rebuilding.',
      ],
    },
    es: {
      title: 'Primeros Principios',
      desc: 'Vuelve a partir de lo que es indiscutible.',
      attribution: 'Aristóteles · René Descartes',
      when: [
        'Te responden «siempre lo hemos hecho así».',
        'El precio o el plazo de algo parece absurdo.',
        'Todas las soluciones conocidas se parecen.',
        'Aprendes un campo y quieres dominar sus bases.',
      ],
      pitfalls: [
        'Tomar una opinión extendida por una verdad primera.',
        'Reconstruirlo todo cuando bastaba una solución conocida.',
        'Quedarse en el desmontaje, sin volver a construir.',
      ],
    },
  },
  'circle-of-competence': {
    en: {
      title: 'Circle of Competence',
      desc: 'Do you know, or think you know?',
      attribution: 'Warren Buffett · Charlie Munger',
      when: [
        'You are offered a chance in a field next to yours.',
        'You must decide alone on something you have never done.',
        'You hesitate between learning, teaming up and declining.',
        'You hear yourself say “it cannot be that hard”.',
      ],
      pitfalls: [
        'Mistaking having read about a subject for having practised it.',
        'Making it an excuse never to try anything.',
        'Rating yourself without asking someone of the trade.',
      ],
    },
    es: {
      title: 'Círculo de Competencia',
      desc: '¿De verdad sabes, o crees saber?',
      attribution: 'Warren Buffett · Charlie Munger',
      when: [
        'Te ofrecen una ocasión en un campo vecino al tuyo.',
        'Debes decidir en solitario sobre algo que nunca has hecho.',
        'Dudas entre aprender, asociarte y renunciar.',
        'Te oyes decir «no puede ser tan complicado».',
      ],
      pitfalls: [
        'Confundir haber leído sobre un tema con haberlo practicado.',
        'Usarlo como excusa para no probar nunca nada.',
        'Puntuarse sin pedir opinión a alguien del oficio.',
      ],
    },
  },
  'second-order': {
    en: {
      title: 'Second Order',
      desc: 'And then, who reacts?',
      attribution: 'Frédéric Bastiat · Howard Marks',
      when: [
        'Your decision will change how other people behave.',
        'The immediate effect is so pleasant that nobody looks further.',
        'You are setting a rule, a price or a reward.',
        'The decision is hard to undo.',
        'A competitor, a partner or someone close will respond.',
      ],
      pitfalls: [
        'Unrolling chains so long that anything becomes possible.',
        'Assuming that others will not react.',
        'Analysing for days what could be undone tomorrow.',
        'Forgetting that doing nothing has a second order too.',
      ],
    },
    es: {
      title: 'Segundo Orden',
      desc: 'Y después, ¿quién reacciona?',
      attribution: 'Frédéric Bastiat · Howard Marks',
      when: [
        'Tu decisión cambiará el comportamiento de otras personas.',
        'El efecto inmediato es tan agradable que nadie mira más lejos.',
        'Fijas una regla, un precio o una recompensa.',
        'La decisión es difícil de deshacer.',
        'Un competidor, un socio o alguien cercano va a responder.',
      ],
      pitfalls: [
        'Encadenar tantas consecuencias que todo resulta posible.',
        'Suponer que los demás no reaccionarán.',
        'Analizar durante días lo que podía deshacerse mañana.',
        'Olvidar que no hacer nada también tiene un segundo orden.',
      ],
    },
  },
  'cout-opportunite': {
    en: {
      title: 'Opportunity Cost',
      desc: 'What you will not do meanwhile.',
      attribution: 'Frédéric Bastiat · Friedrich von Wieser',
      when: [
        'You say “it costs nothing” or “might as well”.',
        'Two good projects compete for the same month.',
        'You carry on with something because you started it.',
        'You are asked a favour that will take more than an hour.',
        'Your diary is full, and nothing that matters moves.',
      ],
      pitfalls: [
        'Comparing with an ideal alternative you would never have chosen.',
        'Putting a figure on everything, rest and friendship included.',
        'Spending an hour to work out a ten-minute choice.',
      ],
    },
    es: {
      title: 'Coste de Oportunidad',
      desc: 'Lo que no harás mientras tanto.',
      attribution: 'Frédéric Bastiat · Friedrich von Wieser',
      when: [
        'Dices «no cuesta nada» o «ya que estamos».',
        'Dos buenos proyectos se disputan el mismo mes.',
        'Sigues con algo porque lo empezaste.',
        'Te piden un favor que llevará más de una hora.',
        'Tu agenda está llena y nada importante avanza.',
      ],
      pitfalls: [
        'Comparar con una alternativa ideal que nunca habrías elegido.',
        'Ponerle cifra a todo, incluso al descanso y a la amistad.',
        'Pasar una hora calculando una decisión de diez minutos.',
      ],
    },
  },
  antifragile: {
    en: {
      title: 'Antifragility',
      desc: 'What disorder makes better.',
      attribution: 'Nassim Nicholas Taleb',
      when: [
        'You depend on a single client, tool or person.',
        'The future of the field cannot be predicted.',
        'You are designing something that must last for years.',
        'Something has just failed and you want to gain from it.',
      ],
      pitfalls: [
        'Calling antifragile what is merely solid.',
        'Seeking shocks before limiting the worst loss.',
        'Making so many small bets that you follow none.',
      ],
    },
    es: {
      title: 'Antifragilidad',
      desc: 'Lo que el desorden mejora.',
      attribution: 'Nassim Nicholas Taleb',
      when: [
        'Dependes de un solo cliente, una sola herramienta o una sola persona.',
        'El futuro del campo es imposible de prever.',
        'Diseñas un proyecto que debe durar años.',
        'Algo acaba de fracasar y quieres sacar provecho de ello.',
      ],
      pitfalls: [
        'Llamar antifrágil a lo que solo es sólido.',
        'Buscar los golpes sin haber limitado la peor pérdida.',
        'Multiplicar las apuestas pequeñas hasta no seguir ninguna.',
      ],
    },
  },
  bayes: {
    en: {
      title: 'Bayesian Updating',
      desc: 'How much should this proof weigh?',
      attribution: 'Thomas Bayes · Pierre-Simon Laplace',
      when: [
        'New information contradicts what you thought.',
        'You must decide without being sure.',
        'Two competent people disagree.',
        'You want to know which evidence to look for next.',
      ],
      pitfalls: [
        'Starting from 0 or 100%: no evidence can change it any more.',
        'Forgetting the base rate and seeing only the case at hand.',
        'Counting the same evidence twice because it came by two roads.',
      ],
    },
    es: {
      title: 'Actualización Bayesiana',
      desc: '¿Cuánto debe pesar esta prueba?',
      attribution: 'Thomas Bayes · Pierre-Simon Laplace',
      when: [
        'Una información nueva contradice lo que pensabas.',
        'Debes decidir sin estar seguro.',
        'Dos personas competentes no están de acuerdo.',
        'Quieres saber qué prueba buscar después.',
      ],
      pitfalls: [
        'Partir de 0 o de 100 %: ninguna prueba cambia ya nada.',
        'Olvidar la frecuencia base y ver solo el caso presente.',
        'Contar dos veces la misma prueba, llegada por dos caminos.',
      ],
    },
  },
  pareto: {
    en: {
      title: 'Pareto',
      desc: 'The few that do nearly everything.',
      attribution: 'Vilfredo Pareto · Joseph Juran',
      when: [
        'Your to-do list is longer than the week.',
        'You have figures by client, product or channel.',
        'You want to improve something without redoing it all.',
        'A field is decided by a few very large results.',
      ],
      pitfalls: [
        'Reciting “80/20” without having counted.',
        'Cutting what quietly feeds the part that succeeds.',
        'Applying the rule where everything counts, as in a checklist.',
      ],
    },
    es: {
      title: 'Pareto',
      desc: 'Los pocos que lo hacen casi todo.',
      attribution: 'Vilfredo Pareto · Joseph Juran',
      when: [
        'Tu lista de tareas es más larga que la semana.',
        'Tienes cifras por cliente, por producto o por canal.',
        'Quieres mejorar algo sin rehacerlo todo.',
        'Un campo se decide en unos pocos resultados enormes.',
      ],
      pitfalls: [
        'Recitar «80/20» sin haber contado.',
        'Cortar lo que alimenta en silencio la parte que funciona.',
        'Aplicar la regla donde todo cuenta, como en una lista de control.',
      ],
    },
  },
  ooda: {
    en: {
      title: 'OODA Loop',
      desc: 'Observe, orient, decide, act. Again.',
      attribution: 'John Boyd',
      when: [
        'The situation changes while you think.',
        'An opponent or a market answers each of your moves.',
        'An outage or a crisis is under way.',
        'You are paralysed by the amount of information.',
      ],
      pitfalls: [
        'Going round fast without ever revising what you understand.',
        'Using it for a slow and important choice.',
        'Acting without looking at what the move has changed.',
      ],
    },
    es: {
      title: 'Bucle OODA',
      desc: 'Observa, orienta, decide, actúa. Otra vez.',
      attribution: 'John Boyd',
      when: [
        'La situación cambia mientras piensas.',
        'Un adversario o un mercado responde a cada uno de tus gestos.',
        'Hay una avería o una crisis en curso.',
        'Te paraliza la cantidad de información.',
      ],
      pitfalls: [
        'Dar vueltas deprisa sin revisar nunca lo que entiendes.',
        'Usarlo para una decisión lenta e importante.',
        'Actuar sin mirar lo que el gesto ha cambiado.',
      ],
    },
  },
};

/**
 * Renames the French catalogue fields to match the translations: `name` becomes `title`,
 * `oneLiner` becomes `desc`, `source` becomes `attribution`. Without that, the sizes would agree
 * but the lookup by field would fail. The last pitfall of `second-order` ends up under
 * `firmware.model.second-order.pitfalls3`. Both checks in `wordTexts` matter here, with two lists
 * per model: if Spanish `inversion` had six `when` and two `pitfalls` instead of five and three,
 * the total would still be eleven, and only the missing `pitfalls2` would raise the error. It all
 * runs at load, so a mismatch stops the import.
 */
export const MODEL_TEXTS: Texts = Object.fromEntries(
  BUILTIN_FIRMWARES.flatMap(({ id, name, oneLiner, source, when, pitfalls }) =>
    wordTexts(`firmware.model.${id}`, {
      fr: { title: name, desc: oneLiner, attribution: source, when, pitfalls },
      ...TRANSLATIONS[id],
    }),
  ),
);

/**
 * The last part of each key is the French category name itself, capital and accent included, not a
 * neutral id. A lookup built from a category must match it character for character:
 * `firmware.category.Decision` without the accent finds nothing. The `fr` value repeats the same
 * word but serves only for display, so its wording can change while the key stays; renaming the
 * category where it is used as a value needs the key here changed with it. A new category needs
 * its own entry, as nothing in this object ties its keys to a list of categories.
 */
export const CATEGORY_TEXTS = {
  'firmware.category.Décision': { fr: 'Décision', en: 'Decision', es: 'Decisión' },
  'firmware.category.Création': { fr: 'Création', en: 'Creation', es: 'Creación' },
  'firmware.category.Analyse': { fr: 'Analyse', en: 'Analysis', es: 'Análisis' },
  'firmware.category.Tactique': { fr: 'Tactique', en: 'Tactics', es: 'Táctica' },
  'firmware.category.Apprentissage': { fr: 'Apprentissage', en: 'Learning', es: 'Aprendizaje' },
  'firmware.category.Métrique': { fr: 'Métrique', en: 'Metric', es: 'Métrica' },
  'firmware.category.Pratique': { fr: 'Pratique', en: 'Practice', es: 'Práctica' },
  'firmware.category.Produit': { fr: 'Produit', en: 'Product', es: 'Producto' },
} as const satisfies Texts;
