// The thinking partners: what they are called, and what each one does.

import type { Texts } from '#contract/texts/languages.ts';

/**
 * Two keys for each partner, built on the same id: `.short` holds the name and `.desc` one line on
 * how it behaves. The ids stay as they are in every language, so `socratique` and `naif` remain in
 * the key even where the name reads "Socratic" or "Naive"; translating an id would make a new key
 * and orphan the old one. `satisfies Texts` checks the shape of each entry without widening it,
 * and `as const` keeps the exact keys and strings in the type, so code that derives its keys from
 * this object sees each one by name.
 */
export const PARTNER_TEXTS = {
  'firmware.partner.red-team.short': { fr: 'Red Team', en: 'Red Team', es: 'Red Team' },
  'firmware.partner.red-team.desc': {
    fr: 'Reviewer hostile chirurgical — démolit ton idée',
    en: 'Surgical hostile reviewer — tears your idea apart',
    es: 'Revisor hostil y quirúrgico: destroza tu idea',
  },
  'firmware.partner.socratique.short': { fr: 'Socratique', en: 'Socratic', es: 'Socrático' },
  'firmware.partner.socratique.desc': {
    fr: 'Pose des questions au lieu de répondre — révèle tes propres hypothèses',
    en: 'Asks questions instead of answering — surfaces your own assumptions',
    es: 'Hace preguntas en vez de responder: saca a la luz tus propias suposiciones',
  },
  'firmware.partner.naif.short': { fr: 'Naïf', en: 'Naive', es: 'Ingenuo' },
  'firmware.partner.naif.desc': {
    fr: 'Enfant curieux qui ne sait rien — force à expliquer simplement',
    en: 'Curious child who knows nothing — forces you to explain it simply',
    es: 'Niño curioso que no sabe nada: te obliga a explicarlo con sencillez',
  },
  'firmware.partner.steel-man.short': { fr: 'Steel Man', en: 'Steel Man', es: 'Steel Man' },
  'firmware.partner.steel-man.desc': {
    fr: 'Défend la position adverse mieux que ses partisans',
    en: 'Defends the opposing view better than its own supporters',
    es: 'Defiende la postura contraria mejor que sus partidarios',
  },
  'firmware.partner.pre-mortem.short': { fr: 'Pré-mortem', en: 'Pre-mortem', es: 'Pre-mortem' },
  'firmware.partner.pre-mortem.desc': {
    fr: 'Imagine que le projet a échoué dans 1 an. Pourquoi ?',
    en: 'Imagine the project has failed a year from now. Why?',
    es: 'Imagina que el proyecto ha fracasado dentro de un año. ¿Por qué?',
  },
} as const satisfies Texts;
