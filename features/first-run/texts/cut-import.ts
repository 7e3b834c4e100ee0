// An import that ended half-way, with the application or on a full disk.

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
  'cutImport.full': {
    fr: 'Le disque est plein : il manque des notes de « {{source}} ». Garde ce dossier et libère de la place. Orvane reprend au prochain démarrage, ou tout de suite si tu veux.',
    en: 'The disk is full, and notes are missing from “{{source}}”. Keep that folder and make some room. Orvane goes on at the next start, or now if you like.',
    es: 'El disco está lleno y faltan notas de «{{source}}». Conserva esa carpeta y libera espacio. Orvane sigue en el próximo inicio, o ahora si quieres.',
  },
  'cutImport.goOn': {
    fr: 'Reprendre l’import',
    en: 'Continue the import',
    es: 'Seguir con la importación',
  },
  'cutImport.leave': {
    fr: 'Faire sans elles',
    en: 'Do without them',
    es: 'Seguir sin ellas',
  },
} as const satisfies Texts;
