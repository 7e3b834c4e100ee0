// Switching universes: what came of it.

import type { Texts } from '#contract/texts/languages.ts';

export const VAULT_SWITCH_TEXTS = {
  'vaultSwitch.primary': { fr: 'principal', en: 'primary', es: 'principal' },
  'vaultSwitch.universesRoot': {
    fr: 'C’est le dossier qui contient tes univers — ouvre l’un d’eux, ou crée un nouvel univers à l’intérieur.',
    en: 'This is the folder that holds your universes — open one of them, or create a new universe inside it.',
    es: 'Esta es la carpeta que contiene tus universos: abre uno de ellos o crea un universo nuevo dentro.',
  },
  'vaultSwitch.restart': {
    fr: 'Orvane ouvrira cet univers à son prochain démarrage.',
    en: 'Orvane will open this universe the next time it starts.',
    es: 'Orvane abrirá este universo la próxima vez que arranque.',
  },
  'vaultSwitcher.created': {
    fr: 'Univers « {{name}} » créé — tu es dedans.',
    en: 'Universe “{{name}}” created — you’re in it.',
    es: 'Universo «{{name}}» creado: ya estás dentro.',
  },
  'vaultSwitcher.create.errExists': {
    fr: 'Un dossier « {{name}} » existe déjà ici — choisis un autre nom.',
    en: 'A folder named “{{name}}” already exists here — pick another name.',
    es: 'Aquí ya existe una carpeta «{{name}}»: elige otro nombre.',
  },
  'vaultSwitcher.create.errInvalid': {
    fr: 'Donne un nom à ton univers.',
    en: 'Give your universe a name.',
    es: 'Dale un nombre a tu universo.',
  },
} as const satisfies Texts;
