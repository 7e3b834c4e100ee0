// The roles that come with Orvane.

import type { Texts } from '#contract/texts/languages.ts';

export const ROLE_TEXTS = {
  'role.marketing.name': { fr: 'Marketing', en: 'Marketing', es: 'Marketing' },
  'role.marketing.oneLiner': {
    fr: 'Fait arriver une idée jusqu’à quelqu’un.',
    en: 'Gets an idea across to someone.',
    es: 'Hace que una idea llegue a alguien.',
  },
  'role.produit.name': { fr: 'Produit', en: 'Product', es: 'Producto' },
  'role.produit.oneLiner': {
    fr: 'Décide quoi construire, et surtout quoi ne pas construire.',
    en: 'Decides what to build, and above all what not to build.',
    es: 'Decide qué construir y, sobre todo, qué no construir.',
  },
  'role.technique.name': { fr: 'Technique', en: 'Engineering', es: 'Técnica' },
  'role.technique.oneLiner': {
    fr: 'Regarde ce que ça coûte à construire, et comment ça casse.',
    en: 'Looks at what it costs to build, and how it breaks.',
    es: 'Mira cuánto cuesta construirlo y cómo se rompe.',
  },
  'role.coach.name': { fr: 'Coach', en: 'Coach', es: 'Coach' },
  'role.coach.oneLiner': {
    fr: 'Transforme ce que tu sais en prochaine action.',
    en: 'Turns what you know into your next action.',
    es: 'Convierte lo que sabes en la próxima acción.',
  },
  'role.avocat-du-diable.name': {
    fr: 'Avocat du diable',
    en: 'Devil’s advocate',
    es: 'Abogado del diablo',
  },
  'role.avocat-du-diable.oneLiner': {
    fr: 'Cherche la faille dans ce que tu crois déjà.',
    en: 'Looks for the flaw in what you already believe.',
    es: 'Busca el fallo en lo que ya crees.',
  },
  'role.prof.name': { fr: 'Prof', en: 'Teacher', es: 'Profe' },
  'role.prof.oneLiner': {
    fr: 'Explique pas à pas, puis vérifie que c’est compris.',
    en: 'Explains step by step, then checks that it is understood.',
    es: 'Explica paso a paso y luego comprueba que se entiende.',
  },
} as const satisfies Texts;
