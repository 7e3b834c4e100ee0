// The animated backgrounds of the chat: what they are called, and how they are drawn.

import type { Texts } from '#contract/texts/languages.ts';

export const BACKGROUND_TEXTS = {
  'kivoBg.preset.orb': { fr: 'Orbe Kivo', en: 'Kivo orb', es: 'Orbe Kivo' },
  'kivoBg.preset.constellation': {
    fr: 'Constellation',
    en: 'Constellation',
    es: 'Constelación',
  },
  'kivoBg.preset.armillary': { fr: 'Armillaire', en: 'Armillary sphere', es: 'Esfera armilar' },
  'kivoBg.preset.palace': { fr: 'Palais d’or', en: 'Golden palace', es: 'Palacio de oro' },
  'kivoBg.preset.library': { fr: 'Bibliothèque', en: 'Library', es: 'Biblioteca' },
  'kivoBg.preset.ink': { fr: 'Encre et papier', en: 'Ink and paper', es: 'Tinta y papel' },
  'kivoBg.preset.garden': { fr: 'Jardin d’idées', en: 'Garden of ideas', es: 'Jardín de ideas' },
  'kivoBg.preset.tensions': { fr: 'Tensions', en: 'Tensions', es: 'Tensiones' },
  'kivoBg.preset.tokyo': {
    fr: 'Solitude créatrice',
    en: 'Creative solitude',
    es: 'Soledad creadora',
  },
  'kivoBg.preset.lake': { fr: 'Lac aux poissons', en: 'Fish lake', es: 'Lago de los peces' },
  'kivoBg.preset.meadow': {
    fr: 'Prairie et nuages',
    en: 'Meadow and clouds',
    es: 'Pradera y nubes',
  },

  'kivoBg.charset.ascii': { fr: 'ASCII', en: 'ASCII', es: 'ASCII' },
  'kivoBg.charset.blocks': { fr: 'Blocs', en: 'Blocks', es: 'Bloques' },
  'kivoBg.charset.dots': { fr: 'Points', en: 'Dots', es: 'Puntos' },
  'kivoBg.charset.binary': { fr: 'Binaire', en: 'Binary', es: 'Binario' },
  'kivoBg.charset.lines': { fr: 'Traits', en: 'Lines', es: 'Líneas' },
  'kivoBg.charset.custom': { fr: 'Perso', en: 'Custom', es: 'Propio' },

  'kivoBg.style.tiles': { fr: 'Tuiles', en: 'Tiles', es: 'Baldosas' },
  'kivoBg.style.ascii': { fr: 'Formes ASCII', en: 'ASCII shapes', es: 'Formas ASCII' },
  'kivoBg.style.glyphs': { fr: 'Caractères', en: 'Characters', es: 'Caracteres' },

  'kivoBg.colour.mono': { fr: 'Mono', en: 'Mono', es: 'Mono' },
  'kivoBg.colour.accent': { fr: 'Accent', en: 'Accent', es: 'Acento' },
  'kivoBg.colour.source': {
    fr: 'Couleurs d’origine',
    en: 'Original colours',
    es: 'Colores originales',
  },
} as const satisfies Texts;
