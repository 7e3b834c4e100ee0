// The objectives of the day, and what is first said of the user.

import type { Texts } from '#contract/texts/languages.ts';

export const DAY_TEXTS = {
  'settings.tab.ritual': { fr: 'Rituel', en: 'Ritual', es: 'Ritual' },
  'identity.coldstart.domains': {
    fr: 'Domaines de travail : {{v}}',
    en: 'Fields of work: {{v}}',
    es: 'Campos de trabajo: {{v}}',
  },
  'identity.coldstart.goal.learn': {
    fr: 'Veut apprendre.',
    en: 'Wants to learn.',
    es: 'Quiere aprender.',
  },
  'identity.coldstart.goal.research': {
    fr: 'Fait de la recherche.',
    en: 'Does research.',
    es: 'Investiga.',
  },
  'identity.coldstart.goal.write': {
    fr: 'Utilise son coffre d’abord pour écrire et publier',
    en: 'Uses their vault to write and publish above all',
    es: 'Usa su universo sobre todo para escribir y publicar',
  },
  'identity.coldstart.goal.teach': { fr: 'Enseigne.', en: 'Teaches.', es: 'Enseña.' },
  'identity.coldstart.goal.read': {
    fr: 'Lit pour mieux comprendre.',
    en: 'Reads to understand better.',
    es: 'Lee para comprender mejor.',
  },
  'identity.coldstart.goal.build': {
    fr: 'Construit des projets.',
    en: 'Builds projects.',
    es: 'Construye proyectos.',
  },
  'identity.coldstart.goal.exam': {
    fr: 'Prépare un examen.',
    en: 'Prepares for an exam.',
    es: 'Prepara un examen.',
  },
  'identity.coldstart.goal.watch': {
    fr: 'Suit un sujet de près.',
    en: 'Follows a subject closely.',
    es: 'Sigue un tema de cerca.',
  },
  'identity.coldstart.projects.0-1': {
    fr: 'Mène un projet à la fois.',
    en: 'Runs one project at a time.',
    es: 'Lleva un proyecto a la vez.',
  },
  'identity.coldstart.projects.2-5': {
    fr: 'Mène 2 à 5 chantiers de front',
    en: 'Runs 2 to 5 projects side by side',
    es: 'Lleva de 2 a 5 proyectos a la vez',
  },
  'identity.coldstart.projects.6-15': {
    fr: 'Mène beaucoup de projets à la fois.',
    en: 'Runs many projects at a time.',
    es: 'Lleva muchos proyectos a la vez.',
  },
  'dailyObj.errorTitle': {
    fr: 'Pas d’objectifs aujourd’hui',
    en: 'No objectives today',
    es: 'Hoy no hay objetivos',
  },
  'dailyObj.unavailable': {
    fr: 'Le modèle n’a pas répondu. Tes notes n’ont pas changé.',
    en: 'The model did not answer. Your notes have not changed.',
    es: 'El modelo no respondió. Tus notas no han cambiado.',
  },
  'dailyObj.doneMeta': {
    fr: 'Fait dans {{path}}',
    en: 'Done in {{path}}',
    es: 'Hecho en {{path}}',
  },
} as const satisfies Texts;
