// An import that ended with the application half-way.

import type { Texts } from '#contract/texts/languages.ts';

export const CUT_IMPORT_TEXTS = {
  'cutImport.title': {
    fr: 'L’import de tes notes a été interrompu',
    en: 'The import of your notes was cut off',
    es: 'Se interrumpió la importación de tus notas',
  },
  'cutImport.running': {
    fr: 'Orvane apporte celles qui manquent. Vérifiées : {{done}} sur {{total}}.',
    en: 'Orvane brings those that are missing. Checked: {{done}} of {{total}}.',
    es: 'Orvane trae las que faltan. Comprobadas: {{done}} de {{total}}.',
  },
  'cutImport.done': {
    fr: 'Toutes tes notes sont là',
    en: 'All your notes are here',
    es: 'Todas tus notas están aquí',
  },
  'cutImport.done.sub.one': {
    fr: 'L’import interrompu est terminé : {{n}} note de « {{source}} ».',
    en: 'The import that was cut off is complete: {{n}} note from “{{source}}”.',
    es: 'La importación interrumpida está completa: {{n}} nota de «{{source}}».',
  },
  'cutImport.done.sub.many': {
    fr: 'L’import interrompu est terminé : {{n}} notes de « {{source}} ».',
    en: 'The import that was cut off is complete: {{n}} notes from “{{source}}”.',
    es: 'La importación interrumpida está completa: {{n}} notas de «{{source}}».',
  },
  'cutImport.lost': {
    fr: 'Il manque des notes de « {{source}} », que cet ordinateur ne peut pas lire. Garde ce dossier ; s’il revient à sa place, Orvane termine l’import au démarrage.',
    en: 'Notes are missing from “{{source}}”, which this computer cannot read. Keep that folder: once it is back in its place, Orvane completes the import when it starts.',
    es: 'Faltan notas de «{{source}}», que este ordenador no puede leer. Conserva esa carpeta: cuando vuelva a su lugar, Orvane completará la importación al iniciarse.',
  },
  'cutImport.leave': {
    fr: 'Faire sans elles',
    en: 'Do without them',
    es: 'Seguir sin ellas',
  },
} as const satisfies Texts;
