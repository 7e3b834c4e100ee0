// Regenerating the map of a folder.

import type { Texts } from '#contract/texts/languages.ts';

export const MOC_TEXTS = {
  'moc.regen.noSelTitle': {
    fr: 'Régénérer la MOC',
    en: 'Regenerate the MOC',
    es: 'Regenerar el MOC',
  },
  'moc.regen.noSelSub': {
    fr: "Sélectionne d'abord une note du dossier à cartographier.",
    en: 'First select a note of the folder to map.',
    es: 'Primero selecciona una nota de la carpeta que quieres mapear.',
  },
  'moc.regen.progress': {
    fr: 'Régénération de la MOC…',
    en: 'Regenerating the MOC…',
    es: 'Regenerando el MOC…',
  },
  'moc.regen.doneTitle': { fr: 'MOC régénérée', en: 'MOC regenerated', es: 'MOC regenerado' },
  'moc.regen.doneSub.one': {
    fr: '{{n}} note · {{file}}',
    en: '{{n}} note · {{file}}',
    es: '{{n}} nota · {{file}}',
  },
  'moc.regen.doneSub.many': {
    fr: '{{n}} notes · {{file}}',
    en: '{{n}} notes · {{file}}',
    es: '{{n}} notas · {{file}}',
  },
  'moc.regen.failTitle': {
    fr: 'Régénération impossible',
    en: 'Couldn’t regenerate the MOC',
    es: 'No se pudo regenerar el MOC',
  },
  'moc.regen.failSub': {
    fr: 'Aucune note exploitable dans le dossier.',
    en: 'No usable note in the folder.',
    es: 'No hay ninguna nota utilizable en la carpeta.',
  },
} as const satisfies Texts;
