// The home page: its greeting, and what moved in the notes.

import type { Texts } from '#contract/texts/languages.ts';

export const HUB_TEXTS = {
  'hub.greet.default': { fr: 'Bienvenue', en: 'Welcome', es: 'Hola' },
  'hub.greet.lateNight': { fr: 'Encore debout', en: 'Still awake', es: 'Aún en pie' },
  'hub.greet.morning': { fr: 'Bonjour', en: 'Good morning', es: 'Buenos días' },
  'hub.greet.afternoon': { fr: 'Bon après-midi', en: 'Good afternoon', es: 'Buenas tardes' },
  'hub.greet.evening': { fr: 'Bonsoir', en: 'Good evening', es: 'Buenas noches' },
  'hub.headline.first': { fr: 'Bienvenue', en: 'Welcome', es: 'Te damos la bienvenida' },
  'hub.headline.prefix': { fr: 'Te revoilà', en: 'Welcome back', es: 'Aquí estás de nuevo' },
  'hub.moved.none': {
    fr: 'Rien n’a bougé depuis hier',
    en: 'Nothing moved since yesterday',
    es: 'Nada ha cambiado desde ayer',
  },
  'hub.moved.one': {
    fr: 'Une note a bougé depuis hier',
    en: 'One note moved since yesterday',
    es: 'Una nota ha cambiado desde ayer',
  },
  'hub.moved.many': {
    fr: '{{n}} notes ont bougé depuis hier',
    en: '{{n}} notes moved since yesterday',
    es: '{{n}} notas han cambiado desde ayer',
  },
  'hub.waiting.one': {
    fr: 'une tension t’attend',
    en: 'one tension is waiting',
    es: 'una tensión te espera',
  },
  'hub.waiting.many': {
    fr: '{{n}} tensions t’attendent',
    en: '{{n}} tensions are waiting',
    es: '{{n}} tensiones te esperan',
  },
  'hub.targetSelect.tip': { fr: 'Coffre analysé', en: 'Analyzed vault', es: 'Bóveda analizada' },
  'hub.targetSelect.primaryOption': {
    fr: '{{name}} (principal)',
    en: '{{name}} (primary)',
    es: '{{name}} (principal)',
  },
} as const satisfies Texts;
