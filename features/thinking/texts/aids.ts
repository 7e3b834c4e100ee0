// What people read of the decision aids. Their French stands in the catalogue.

import type { Texts } from '#contract/texts/languages.ts';
import { DECISION_AIDS, type DecisionAidId } from '../common/aids.ts';
import { type Words, wordTexts } from './catalogue-texts.ts';

/**
 * English and Spanish for each aid; the French comes from `DECISION_AIDS` and is joined to these
 * in `AID_TEXTS`. The `Record` over `DecisionAidId` makes the compiler refuse a missing or unknown
 * aid, but `Words` accepts any field name and any list length, so a misspelt field or a forgotten
 * `when` item shows up only when `wordTexts` throws. Items pair with the French by position: the
 * first `when` of `inversion-engine` becomes `decision.aid.inversion-engine.when0` in all
 * languages. Nothing checks that order, so swapping two items in one language quietly gives them
 * the wrong counterpart.
 */
const TRANSLATIONS: Readonly<Record<DecisionAidId, { en: Words; es: Words }>> = {
  'inversion-engine': {
    en: {
      name: 'Inversion Engine',
      description: 'Idea → 10 failure paths ranked by probability',
      inputHint:
        'Describe the idea, plan or decision in 2 to 5 sentences, with figures, timeframe and resources.',
      outputHint: '10 failure paths by probability, each with its root cause and early signal.',
      when: [
        'Before launching an idea that seems safe.',
        'When a plan has no section on risks.',
        'When you want to know what to watch.',
        'When someone cautious has to be convinced.',
      ],
    },
    es: {
      name: 'Motor de inversión',
      description: 'Idea → 10 caminos de fracaso ordenados por probabilidad',
      inputHint:
        'Describe la idea, el plan o la decisión en 2 a 5 frases, con cifras, plazo y recursos.',
      outputHint:
        '10 caminos de fracaso por probabilidad, con su causa profunda y su señal temprana.',
      when: [
        'Antes de lanzar una idea que te parece segura.',
        'Cuando un plan no tiene apartado de riesgos.',
        'Cuando quieres saber qué vigilar.',
        'Cuando hay que convencer a alguien prudente.',
      ],
    },
  },
  'second-order-lens': {
    en: {
      name: 'Second Order Lens',
      description: 'Decision → tree of first- and second-order consequences',
      inputHint: 'Write the decision, then one sentence for each group of people it affects.',
      outputHint: 'The direct effect, everyone’s reactions, the loops and a net verdict.',
      when: [
        'When your decision changes the rules for others.',
        'Before touching a price, a salary or a reward.',
        'When a competitor is bound to respond.',
        'When the first consequence is too good.',
      ],
    },
    es: {
      name: 'Lente de segundo orden',
      description: 'Decisión → árbol de consecuencias de primer y segundo orden',
      inputHint: 'Escribe la decisión y luego una frase por cada grupo de personas afectado.',
      outputHint: 'El efecto directo, las reacciones de cada uno, los bucles y un veredicto neto.',
      when: [
        'Cuando tu decisión cambia las reglas para otros.',
        'Antes de tocar un precio, un salario o una recompensa.',
        'Cuando un competidor va a responder seguro.',
        'Cuando la primera consecuencia es demasiado buena.',
      ],
    },
  },
  'circle-check': {
    en: {
      name: 'Circle of Competence Check',
      description: 'Domain → are you IN, ON THE EDGE, or OUT?',
      inputHint: 'Name the domain and what you have already done in it, with results.',
      outputHint: '5 skills to rate yourself on, a verdict and what to do next.',
      when: [
        'When you are offered a role you have never held.',
        'Before investing in a sector you follow from afar.',
        'When you hesitate between learning and teaming up.',
        'When everything looks easy from outside.',
      ],
    },
    es: {
      name: 'Prueba del círculo de competencia',
      description: 'Campo → ¿estás DENTRO, EN EL BORDE o FUERA?',
      inputHint: 'Nombra el campo y lo que ya has hecho en él, con resultados.',
      outputHint: '5 competencias para puntuarte, un veredicto y qué hacer después.',
      when: [
        'Cuando te proponen un papel que nunca has tenido.',
        'Antes de invertir en un sector que sigues de lejos.',
        'Cuando dudas entre aprender y asociarte.',
        'Cuando todo parece fácil visto desde fuera.',
      ],
    },
  },
  'type12-decider': {
    en: {
      name: 'Type 1/2 Decider',
      description: 'Decision → reversible or not → matching procedure',
      inputHint:
        'Give the timeline, the money committed, who is affected and what you would do today.',
      outputHint: 'The type of decision and the procedure that goes with it.',
      when: [
        'When a small decision has dragged on for days.',
        'When a big decision is taken in a corridor.',
        'When one more meeting is proposed.',
        'When nobody knows who should decide.',
      ],
    },
    es: {
      name: 'Decisor tipo 1/2',
      description: 'Decisión → reversible o no → procedimiento adecuado',
      inputHint:
        'Da el calendario, el dinero comprometido, las personas afectadas y lo que harías hoy.',
      outputHint: 'El tipo de decisión y el procedimiento que le corresponde.',
      when: [
        'Cuando una decisión pequeña se arrastra desde hace días.',
        'Cuando una gran decisión se toma en un pasillo.',
        'Cuando se propone una reunión más.',
        'Cuando nadie sabe quién debe decidir.',
      ],
    },
  },
  'kpi-auditor': {
    en: {
      name: 'KPI Auditor',
      description: 'KPI → 5 ways to game it + 3 counter-metrics',
      inputHint: 'Name the KPI, say why it was chosen and whom it rewards.',
      outputHint: '5 ways to game it, 3 counter-metrics and an alert threshold.',
      when: [
        'When a figure becomes a target.',
        'Before tying a bonus to a measure.',
        'When an indicator rises and nothing gets better.',
        'When you write the goals of the quarter.',
      ],
    },
    es: {
      name: 'Auditor de KPI',
      description: 'KPI → 5 formas de falsearlo + 3 antagonistas',
      inputHint: 'Nombra el KPI, di por qué se eligió y a quién recompensa.',
      outputHint: '5 formas de falsearlo, 3 KPI antagonistas y un umbral de alerta.',
      when: [
        'Cuando una cifra se convierte en objetivo.',
        'Antes de ligar una prima a una medida.',
        'Cuando un indicador sube y nada mejora.',
        'Cuando escribes los objetivos del trimestre.',
      ],
    },
  },
  'jtbd-reframer': {
    en: {
      name: 'JTBD Reframer',
      description: 'Feature → the real underlying job (life language, not product)',
      inputHint:
        'Describe the feature or the offer: who pays, why now, and what these people did before.',
      outputHint: 'The real job, the four forces and the question that validates it.',
      when: [
        'When a feature is asked for and nobody knows why.',
        'When the offer is described by its features.',
        'Before writing a sales page.',
        'When customers leave without complaining.',
      ],
    },
    es: {
      name: 'Reformulador JTBD',
      description: 'Función → el trabajo real que hay detrás (lengua de la vida, no del producto)',
      inputHint:
        'Describe la función o la oferta: quién paga, por qué ahora y qué hacía esa gente antes.',
      outputHint: 'El trabajo real, las cuatro fuerzas y la pregunta que lo valida.',
      when: [
        'Cuando se pide una función sin que se sepa por qué.',
        'Cuando la oferta se describe por sus características.',
        'Antes de escribir una página de venta.',
        'Cuando los clientes se van sin quejarse.',
      ],
    },
  },
};

/**
 * Built once, when the module loads. For each aid, `wordTexts` flattens the three languages,
 * turning a list into numbered keys, and gives back one pair per field: four plain fields and four
 * `when` items make eight keys, from `decision.aid.kpi-auditor.name` to
 * `decision.aid.kpi-auditor.when3`. A language with seven entries against eight throws there, and
 * so does a field that has no match, which makes the import itself fail rather than show a gap. An
 * empty string passes, since only `undefined` is refused. A new catalogue field must be added to
 * the destructuring, to `fr` and to both translations together.
 */
export const AID_TEXTS: Texts = Object.fromEntries(
  DECISION_AIDS.flatMap(({ id, name, description, inputHint, outputHint, when }) =>
    wordTexts(`decision.aid.${id}`, {
      fr: { name, description, inputHint, outputHint, when },
      ...TRANSLATIONS[id],
    }),
  ),
);

/**
 * Fixed labels with all three languages written in place, because they belong to no single aid and
 * have no French in the catalogue to draw on. They therefore skip `wordTexts` and its checks at
 * load: the compiler alone verifies them, through `satisfies Texts`. Their keys also stay outside
 * the `decision.aid.` prefix, so none can collide with a key generated in `AID_TEXTS`. Unlike that
 * object, which is annotated as plain `Texts`, this one keeps its literal keys in its type.
 */
export const AID_UI_TEXTS = {
  'decision.cmdk.cat.tools': {
    fr: 'Décision · Outils',
    en: 'Decision · Tools',
    es: 'Decisión · Herramientas',
  },
  'firmware.cmdk.cat.models': {
    fr: 'Firmware · Modèles',
    en: 'Firmware · Models',
    es: 'Firmware · Modelos',
  },
  'firmware.cmdk.cat.custom': {
    fr: 'Firmware · Personnels',
    en: 'Firmware · Your own',
    es: 'Firmware · Propios',
  },
  'partner.cmdk.cat': { fr: 'Partenaire · IA', en: 'Partner · AI', es: 'Compañero · IA' },
} as const satisfies Texts;
