// The 3D universe: names, the buttons over it, its modes.

import type { Texts } from './lookup.ts';

/**
 * Counts come in pairs because the noun changes with the number: 1 takes `.one` for `1 moon`, 3
 * takes `.many` for `3 moons`. Whoever shows a count has to choose the key, as the text itself
 * cannot. `armillary.count.toLink` needs no pair, since its words stay the same for any number in
 * all three languages. A new kind of count needs both forms.
 */
export const UNIVERSE_TEXTS = {
  'loader.indexing': {
    fr: 'Indexation {{done}} / {{total}}…',
    en: 'Indexing {{done}} / {{total}}…',
    es: 'Indexando {{done}} / {{total}}…',
  },

  'armillary.count.notes.one': { fr: '{{n}} note', en: '{{n}} note', es: '{{n}} nota' },
  'armillary.count.notes.many': { fr: '{{n}} notes', en: '{{n}} notes', es: '{{n}} notas' },
  'armillary.count.islets.one': { fr: '{{n}} îlot', en: '{{n}} islet', es: '{{n}} islote' },
  'armillary.count.islets.many': { fr: '{{n}} îlots', en: '{{n}} islets', es: '{{n}} islotes' },
  'armillary.count.moons.one': { fr: '{{n}} lune', en: '{{n}} moon', es: '{{n}} luna' },
  'armillary.count.moons.many': { fr: '{{n}} lunes', en: '{{n}} moons', es: '{{n}} lunas' },
  'armillary.count.links.one': { fr: '{{n}} lien', en: '{{n}} link', es: '{{n}} enlace' },
  'armillary.count.links.many': { fr: '{{n}} liens', en: '{{n}} links', es: '{{n}} enlaces' },
  'armillary.count.toLink': { fr: '{{n}} à relier', en: '{{n}} to link', es: '{{n}} por enlazar' },
  'armillary.planet.focusHint': {
    fr: 'Double-clic : aller à la planète',
    en: 'Double-click: go to the planet',
    es: 'Doble clic: ir al planeta',
  },
} as const satisfies Texts;
