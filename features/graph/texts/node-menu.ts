// The menu of a note in the graph.

import type { Texts } from '#contract/texts/languages.ts';

export const NODE_MENU_TEXTS = {
  'nodeMenu.pathCopied': { fr: 'Chemin copié', en: 'Path copied', es: 'Ruta copiada' },
  'nodeMenu.rename.title': {
    fr: 'Renommer la note',
    en: 'Rename note',
    es: 'Renombrar la nota',
  },
  'nodeMenu.open': {
    fr: 'Ouvrir dans le reader',
    en: 'Open in reader',
    es: 'Abrir en el lector',
  },
  'nodeMenu.openWindow': {
    fr: 'Ouvrir en fenêtre flottante',
    en: 'Open in floating window',
    es: 'Abrir en ventana flotante',
  },
  'nodeMenu.applyFirmware': {
    fr: 'Appliquer un firmware…',
    en: 'Apply a firmware…',
    es: 'Aplicar un firmware…',
  },
  'nodeMenu.applyPartner': {
    fr: 'Activer un partenaire IA…',
    en: 'Activate an AI partner…',
    es: 'Activar un socio de IA…',
  },
  'nodeMenu.rename': { fr: 'Renommer…', en: 'Rename…', es: 'Renombrar…' },
  'nodeMenu.delete': {
    fr: 'Supprimer (corbeille)',
    en: 'Delete (trash)',
    es: 'Eliminar (papelera)',
  },
} as const satisfies Texts;
