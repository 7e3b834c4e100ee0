// The home page: a greeting, and what moved in the notes.

import type { Texts } from '#contract/texts/languages.ts';

export const HUB_TEXTS = {
  'hub.greet.lateNight': { fr: 'Encore debout', en: 'Still awake', es: 'Aún en pie' },
  'hub.greet.morning': { fr: 'Bonjour', en: 'Good morning', es: 'Buenos días' },
  'hub.greet.afternoon': { fr: 'Bon après-midi', en: 'Good afternoon', es: 'Buenas tardes' },
  'hub.greet.evening': { fr: 'Bonsoir', en: 'Good evening', es: 'Buenas noches' },
  'hub.headline.first': { fr: 'Bienvenue.', en: 'Welcome.', es: 'Te damos la bienvenida.' },
  'hub.headline.prefix': { fr: 'Te revoilà.', en: 'Welcome back.', es: 'Aquí estás de nuevo.' },
  'hub.moved.none': {
    fr: 'Rien n’a bougé depuis hier.',
    en: 'Nothing moved since yesterday.',
    es: 'Nada ha cambiado desde ayer.',
  },
  'hub.moved.one': {
    fr: 'Une note a bougé depuis hier.',
    en: 'One note moved since yesterday.',
    es: 'Una nota ha cambiado desde ayer.',
  },
  'hub.moved.many': {
    fr: '{{n}} notes ont bougé depuis hier.',
    en: '{{n}} notes moved since yesterday.',
    es: '{{n}} notas han cambiado desde ayer.',
  },
  'hub.newNote': { fr: 'Nouvelle note', en: 'New note', es: 'Nueva nota' },
  'hub.openMap': { fr: 'Ouvrir la carte', en: 'Open the map', es: 'Abrir el mapa' },
  'hub.recent': { fr: 'Dernières notes', en: 'Latest notes', es: 'Últimas notas' },
  'hub.recent.empty': {
    fr: 'Tes notes apparaîtront ici dès la première.',
    en: 'Your notes will appear here from the first one on.',
    es: 'Tus notas aparecerán aquí desde la primera.',
  },
  'hub.now': { fr: 'à l’instant', en: 'just now', es: 'ahora mismo' },
  'hub.activity': {
    fr: 'Activité des trente derniers jours',
    en: 'Activity of the last thirty days',
    es: 'Actividad de los últimos treinta días',
  },
  'hub.notes.one': { fr: 'note', en: 'note', es: 'nota' },
  'hub.notes.many': { fr: 'notes', en: 'notes', es: 'notas' },
} as const satisfies Texts;
