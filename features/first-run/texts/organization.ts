// The ways of organising a vault, for those who already use one: a name, a line, a sentence.

import type { Texts } from '#contract/texts/languages.ts';

export const ORGANIZATION_TEXTS = {
  'affinity.system.para.name': { fr: 'PARA', en: 'PARA', es: 'PARA' },
  'affinity.system.para.tagline': {
    fr: 'Projets, domaines, ressources, archives',
    en: 'Projects, areas, resources, archive',
    es: 'Proyectos, áreas, recursos, archivo',
  },
  'affinity.system.para.description': {
    fr: 'Chaque note va là où elle servira ensuite : un projet en cours, un domaine à entretenir, une ressource ou l’archive.',
    en: 'Each note goes where it will be of use next: a running project, an area to look after, a resource or the archive.',
    es: 'Cada nota va adonde servirá después: un proyecto en curso, un área que cuidar, un recurso o el archivo.',
  },
  'affinity.system.basb.name': { fr: 'BASB', en: 'BASB', es: 'BASB' },
  'affinity.system.basb.tagline': {
    fr: 'Capturer, organiser, distiller, exprimer',
    en: 'Capture, organise, distil, express',
    es: 'Capturar, organizar, destilar, expresar',
  },
  'affinity.system.basb.description': {
    fr: 'Tu captures ce qui résonne, tu le ranges par projet, puis tu le résumes de plus en plus court jusqu’à pouvoir t’en servir.',
    en: 'You capture what resonates, file it by project, then summarise it ever shorter until you can put it to use.',
    es: 'Capturas lo que resuena, lo ordenas por proyecto y lo resumes cada vez más hasta poder usarlo.',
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
  'affinity.system.zettelkasten.description': {
    fr: 'Des notes courtes, écrites avec tes mots, que les liens assemblent peu à peu en raisonnements.',
    en: 'Short notes in your own words, which links slowly join into lines of thought.',
    es: 'Notas cortas, con tus palabras, que los enlaces van uniendo en razonamientos.',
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
  'affinity.system.johnny-decimal.description': {
    fr: 'Dix grandes zones au plus, dix catégories dans chacune : tout se retrouve par son numéro.',
    en: 'Ten areas at most, ten categories in each: everything is found by its number.',
    es: 'Diez áreas como máximo, diez categorías en cada una: todo se encuentra por su número.',
  },
  'affinity.system.gtd.name': { fr: 'GTD', en: 'GTD', es: 'GTD' },
  'affinity.system.gtd.tagline': {
    fr: 'La prochaine action, toujours claire',
    en: 'The next action, always clear',
    es: 'La próxima acción, siempre clara',
  },
  'affinity.system.gtd.description': {
    fr: 'Tout ce qui t’occupe l’esprit passe par la boîte de réception, puis devient une action, une attente, un projet ou une référence.',
    en: 'Whatever is on your mind goes through the inbox, then becomes an action, something to wait for, a project or a reference.',
    es: 'Todo lo que te ronda la cabeza pasa por la bandeja y se convierte en una acción, una espera, un proyecto o una referencia.',
  },
  'affinity.system.evergreen.name': { fr: 'Evergreen', en: 'Evergreen', es: 'Evergreen' },
  'affinity.system.evergreen.tagline': {
    fr: 'Des notes qui mûrissent avec le temps',
    en: 'Notes that ripen over time',
    es: 'Notas que maduran con el tiempo',
  },
  'affinity.system.evergreen.description': {
    fr: 'Chaque note porte une idée que tu reprends et précises au fil des ans, au lieu d’en écrire une nouvelle.',
    en: 'Each note holds one idea that you come back to and sharpen over the years, instead of writing a new one.',
    es: 'Cada nota guarda una idea que retomas y afinas con los años, en lugar de escribir otra nueva.',
  },
  'affinity.system.cornell.name': { fr: 'Cornell', en: 'Cornell', es: 'Cornell' },
  'affinity.system.cornell.tagline': {
    fr: 'Notes, questions, synthèse',
    en: 'Notes, questions, summary',
    es: 'Notas, preguntas, síntesis',
  },
  'affinity.system.cornell.description': {
    fr: 'Tu prends des notes en cours, tu en tires des questions, puis tu résumes le tout pour réviser.',
    en: 'You take notes in class, draw questions from them, then sum it all up to revise.',
    es: 'Tomas notas en clase, sacas preguntas de ellas y lo resumes todo para repasar.',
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
  'affinity.system.adhoc.description': {
    fr: 'Le strict nécessaire pour commencer : la structure viendra de tes notes.',
    en: 'Just enough to begin with: the structure will come from your notes.',
    es: 'Lo justo para empezar: la estructura saldrá de tus notas.',
  },
} as const satisfies Texts;
