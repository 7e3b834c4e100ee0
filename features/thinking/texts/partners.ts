// What people read of the thinking partners. Their French stands in the catalogue.

import type { Texts } from '#contract/texts/languages.ts';
import { PARTNERS, type PartnerId } from '../common/partners.ts';
import { type Words, wordTexts } from './catalogue-texts.ts';

const TRANSLATIONS: Readonly<Record<PartnerId, { en: Words; es: Words }>> = {
  'red-team': {
    en: {
      name: 'Red Team',
      short: 'Red Team',
      desc: 'Surgical hostile reviewer — tears your idea apart',
      when: [
        'Before showing an idea to someone whose opinion matters.',
        'When everyone agrees with you.',
        'Before committing money or several weeks.',
        'When you like a text too much to reread it well.',
        'When you sense a weakness you cannot name.',
      ],
      pitfalls: [
        'Taking an attack for a verdict: it does not say what to do.',
        'Defending the idea instead of mending it.',
        'Calling it on an idea that was just born.',
      ],
    },
    es: {
      name: 'Red Team',
      short: 'Red Team',
      desc: 'Revisor hostil y quirúrgico: demuele tu idea',
      when: [
        'Antes de mostrar una idea a alguien cuya opinión cuenta.',
        'Cuando todo el mundo está de acuerdo contigo.',
        'Antes de comprometer dinero o varias semanas.',
        'Cuando un texto te gusta demasiado para releerlo bien.',
        'Cuando notas una debilidad que no sabes nombrar.',
      ],
      pitfalls: [
        'Tomar un ataque por un veredicto: no dice qué hacer.',
        'Defender la idea en vez de corregirla.',
        'Llamarlo para una idea que acaba de nacer.',
      ],
    },
  },
  socratique: {
    en: {
      name: 'Socratic',
      short: 'Socratic',
      desc: 'Asks questions instead of answering — surfaces your own assumptions',
      when: [
        'When you go round in circles on a subject you know.',
        'When you are sure of yourself and cannot say why.',
        'Before writing, to find what you really think.',
        'When an important word has no definition.',
      ],
      pitfalls: [
        'Calling it when you need a fact or a quick decision.',
        'Answering beside the point to go faster.',
        'Piling up questions without answering any.',
      ],
    },
    es: {
      name: 'Socrático',
      short: 'Socrático',
      desc: 'Hace preguntas en vez de responder: revela tus propias hipótesis',
      when: [
        'Cuando das vueltas a un tema que conoces.',
        'Cuando estás seguro de ti sin poder decir por qué.',
        'Antes de escribir, para encontrar lo que piensas de verdad.',
        'Cuando una palabra importante no tiene definición.',
      ],
      pitfalls: [
        'Llamarlo cuando necesitas un dato o una decisión rápida.',
        'Responder a otra cosa para ir más deprisa.',
        'Acumular preguntas sin responder a ninguna.',
      ],
    },
  },
  naif: {
    en: {
      name: 'Naive',
      short: 'Naive',
      desc: 'Curious child who knows nothing — forces you to explain it simply',
      when: [
        'Before explaining something to someone outside the trade.',
        'When you reread your notes and everything seems clear.',
        'When a text is full of words that nobody defines.',
        'To check that you understood what you just learned.',
      ],
      pitfalls: [
        'Simplifying until it is wrong.',
        'Being annoyed by its questions: they are those of your readers.',
        'Calling it to judge the substance of an idea.',
      ],
    },
    es: {
      name: 'Ingenuo',
      short: 'Ingenuo',
      desc: 'Niño curioso que no sabe nada: obliga a explicar con sencillez',
      when: [
        'Antes de explicar algo a alguien ajeno al oficio.',
        'Cuando relees tus notas y todo te parece claro.',
        'Cuando un texto está lleno de palabras que nadie define.',
        'Para comprobar que has entendido lo que acabas de aprender.',
      ],
      pitfalls: [
        'Simplificar hasta que sea falso.',
        'Irritarse con sus preguntas: son las de tus lectores.',
        'Llamarlo para juzgar el fondo de una idea.',
      ],
    },
  },
  'steel-man': {
    en: {
      name: 'Steel Man',
      short: 'Steel Man',
      desc: 'Defends the opposing view better than its own supporters',
      when: [
        'When you cannot see how anyone could think otherwise.',
        'Before a debate, a negotiation or a critical article.',
        'When all the sources you read say the same thing.',
        'When a disagreement turns personal.',
      ],
      pitfalls: [
        'Taking a brilliant defence for proof.',
        'Calling it on a matter of fact, where one side is wrong.',
        'Ending up in the middle for comfort.',
      ],
    },
    es: {
      name: 'Steel Man',
      short: 'Steel Man',
      desc: 'Defiende la posición contraria mejor que sus partidarios',
      when: [
        'Cuando no entiendes que se pueda pensar de otro modo.',
        'Antes de un debate, una negociación o un artículo crítico.',
        'Cuando todas las fuentes que has leído dicen lo mismo.',
        'Cuando un desacuerdo se vuelve personal.',
      ],
      pitfalls: [
        'Tomar una defensa brillante por una prueba.',
        'Llamarlo para una cuestión de hechos, donde uno de los dos se equivoca.',
        'Acabar en el medio por comodidad.',
      ],
    },
  },
  'pre-mortem': {
    en: {
      name: 'Pre-mortem',
      short: 'Pre-mortem',
      desc: 'Imagine the project has failed a year from now. Why?',
      when: [
        'Just before starting a project of several months.',
        'When a schedule leaves no margin.',
        'When the team does not dare to voice its doubts.',
        'Before signing or announcing a date.',
      ],
      pitfalls: [
        'Listing ten causes and acting on none.',
        'Looking for someone to blame instead of a cause.',
        'Giving up a good project because it has risks.',
      ],
    },
    es: {
      name: 'Pre-mortem',
      short: 'Pre-mortem',
      desc: 'Imagina que el proyecto ha fracasado dentro de un año. ¿Por qué?',
      when: [
        'Justo antes de lanzar un proyecto de varios meses.',
        'Cuando un calendario no deja ningún margen.',
        'Cuando el equipo no se atreve a decir sus dudas.',
        'Antes de firmar o de anunciar una fecha.',
      ],
      pitfalls: [
        'Enumerar diez causas y no actuar sobre ninguna.',
        'Buscar un culpable en vez de una causa.',
        'Renunciar a un buen proyecto porque tiene riesgos.',
      ],
    },
  },
};

export const PARTNER_TEXTS: Texts = Object.fromEntries(
  PARTNERS.flatMap(({ id, name, description, when, pitfalls }) =>
    wordTexts(`firmware.partner.${id}`, {
      fr: { name, short: name, desc: description, when, pitfalls },
      ...TRANSLATIONS[id],
    }),
  ),
);
