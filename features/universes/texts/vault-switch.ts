// Switching universes: what came of it.

import type { Texts } from '#contract/texts/languages.ts';

export const VAULT_SWITCH_TEXTS = {
  'vaultSwitch.primary': { fr: 'principal', en: 'primary', es: 'principal' },
  'vaultSwitch.universesRoot': {
    fr: 'C’est le dossier qui contient tes univers — ouvre l’un d’eux, ou crée un nouvel univers à l’intérieur.',
    en: 'This is the folder that holds your universes — open one of them, or create a new universe inside it.',
    es: 'Esta es la carpeta que contiene tus universos: abre uno de ellos o crea un universo nuevo dentro.',
  },
  'vaultSwitch.sensitiveRoot': {
    fr: 'Ce dossier contient des fichiers sensibles de ton ordinateur (réglages, clés, dossiers cachés) : ORVANE ne peut pas en faire un univers. Choisis un dossier de documents.',
    en: "This folder holds sensitive files of your computer (settings, keys, hidden folders): ORVANE can't make it a universe. Pick a documents folder.",
    es: 'Esta carpeta contiene archivos sensibles de tu ordenador (ajustes, claves, carpetas ocultas): ORVANE no puede convertirla en un universo. Elige una carpeta de documentos.',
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
  'vaultSwitcher.create.nameLabel': {
    fr: 'Nom de l’univers',
    en: 'Universe name',
    es: 'Nombre del universo',
  },
  'vaultSwitcher.create.namePlaceholder': {
    fr: 'Mon nouvel univers',
    en: 'My new universe',
    es: 'Mi nuevo universo',
  },
  'vaultSwitcher.create.pathLabel': {
    fr: 'Sera créé ici',
    en: 'Will be created here',
    es: 'Se creará aquí',
  },
  'vaultSwitcher.create.creating': { fr: 'Création…', en: 'Creating…', es: 'Creando…' },
  'vaultSwitcher.create.back': { fr: 'Retour', en: 'Back', es: 'Volver' },
  'vaultSwitcher.root.listLabel': {
    fr: 'Ouvre plutôt l’un d’eux',
    en: 'Open one of them instead',
    es: 'Abre mejor uno de ellos',
  },
  'vaultSwitcher.root.empty': {
    fr: 'Il ne contient encore aucun univers — crées-en un.',
    en: 'It doesn’t hold any universe yet — create one.',
    es: 'Todavía no contiene ningún universo: crea uno.',
  },
  'vaultSwitcher.neverOpened': { fr: 'jamais ouvert', en: 'never opened', es: 'nunca abierto' },
  'vaultSwitcher.today': { fr: "aujourd'hui", en: 'today', es: 'hoy' },
  'vaultSwitcher.yesterday': { fr: 'hier', en: 'yesterday', es: 'ayer' },
  'vaultSwitcher.daysAgo': { fr: 'il y a {{n}} j', en: '{{n}}d ago', es: 'hace {{n}} d' },
} as const satisfies Texts;
