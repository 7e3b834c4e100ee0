// The ways of organising a vault, for those who already use one: a name, a line, a sentence.

import type { Texts } from '#contract/texts/languages.ts';

export const ORGANIZATION_TEXTS = {
  'affinity.system.para.name': { fr: 'PARA', en: 'PARA', es: 'PARA' },
  'affinity.system.para.tagline': {
    fr: 'Projets, domaines, ressources, archives',
    en: 'Projects, areas, resources, archive',
    es: 'Proyectos, áreas, recursos, archivo',
  },
  'affinity.system.basb.name': { fr: 'BASB', en: 'BASB', es: 'BASB' },
  'affinity.system.basb.tagline': {
    fr: 'Capturer, organiser, distiller, exprimer',
    en: 'Capture, organise, distil, express',
    es: 'Capturar, organizar, destilar, expresar',
  },
  'affinity.system.zettelkasten.name': {
    fr: 'Zettelkasten',
    en: 'Zettelkasten',
    es: 'Zettelkasten',
  },
  'affinity.system.zettelkasten.tagline': {
    fr: 'Une idée par note, reliée aux autres',
    en: 'One idea per note, linked to the others',
    es: 'Una idea por nota, enlazada con las demás',
  },
  'affinity.system.johnny-decimal.name': {
    fr: 'Johnny Decimal',
    en: 'Johnny Decimal',
    es: 'Johnny Decimal',
  },
  'affinity.system.johnny-decimal.tagline': {
    fr: 'Un numéro pour chaque chose',
    en: 'A number for everything',
    es: 'Un número para cada cosa',
  },
  'affinity.system.gtd.name': { fr: 'GTD', en: 'GTD', es: 'GTD' },
  'affinity.system.gtd.tagline': {
    fr: 'La prochaine action, toujours claire',
    en: 'The next action, always clear',
    es: 'La próxima acción, siempre clara',
  },
  'affinity.system.evergreen.name': { fr: 'Evergreen', en: 'Evergreen', es: 'Evergreen' },
  'affinity.system.evergreen.tagline': {
    fr: 'Des notes qui mûrissent avec le temps',
    en: 'Notes that ripen over time',
    es: 'Notas que maduran con el tiempo',
  },
  'affinity.system.cornell.name': { fr: 'Cornell', en: 'Cornell', es: 'Cornell' },
  'affinity.system.cornell.tagline': {
    fr: 'Notes, questions, synthèse',
    en: 'Notes, questions, summary',
    es: 'Notas, preguntas, síntesis',
  },
  'affinity.system.adhoc.name': {
    fr: 'Libre (ad-hoc)',
    en: 'Free (ad-hoc)',
    es: 'Libre (ad-hoc)',
  },
  'affinity.system.adhoc.tagline': {
    fr: 'Quelques dossiers, sans méthode',
    en: 'A few folders, no method',
    es: 'Unas pocas carpetas, sin método',
  },
} as const satisfies Texts;
