// Notes that stay private because a model made them of private ones.

import type { Texts } from '#contract/texts/languages.ts';

export const KEPT_PRIVATE_TEXTS = {
  'keptPrivate.stays': {
    fr: 'Reste privée, car faite à partir de « {{title}} »',
    en: 'Stays private, as it was made from “{{title}}”',
    es: 'Sigue siendo privada, pues se hizo a partir de «{{title}}»',
  },
  'keptPrivate.manyStay': {
    fr: '{{n}} notes restent privées, car faites à partir de « {{title}} »',
    en: '{{n}} notes stay private, as they were made from “{{title}}”',
    es: '{{n}} notas siguen siendo privadas, pues se hicieron a partir de «{{title}}»',
  },
  'keptPrivate.mayBePublished': {
    fr: 'Pourra être publiée, bien que faite à partir de « {{title}} »',
    en: 'May be published, although it was made from “{{title}}”',
    es: 'Se podrá publicar, aunque se hizo a partir de «{{title}}»',
  },
  'keptPrivate.manyMayBePublished': {
    fr: '{{n}} notes pourront être publiées, bien que faites à partir de « {{title}} »',
    en: '{{n}} notes may be published, although they were made from “{{title}}”',
    es: '{{n}} notas se podrán publicar, aunque se hicieron a partir de «{{title}}»',
  },
  'keptPrivate.mayRepeat': {
    fr: 'Peut répéter « {{title}} », qui est privée',
    en: 'May repeat “{{title}}”, which is private',
    es: 'Puede repetir «{{title}}», que es privada',
  },
  'keptPrivate.allow': {
    fr: 'Autoriser la publication',
    en: 'Allow publishing',
    es: 'Permitir la publicación',
  },
  'keptPrivate.keep': { fr: 'Garder privée', en: 'Keep private', es: 'Mantener privada' },
  'keptPrivate.allowed': {
    fr: 'Publication autorisée',
    en: 'Publishing allowed',
    es: 'Publicación permitida',
  },
  'keptPrivate.allowFailed': {
    fr: 'La note reste privée : elle n’a pas pu être modifiée.',
    en: 'The note stays private: it could not be changed.',
    es: 'La nota sigue siendo privada: no se pudo modificar.',
  },
} as const satisfies Texts;
