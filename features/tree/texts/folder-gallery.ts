// A folder as a wall of tiles.

import type { Texts } from '#contract/texts/languages.ts';

export const FOLDER_GALLERY_TEXTS = {
  'fgal.aria': {
    fr: 'Galerie du dossier {{name}}',
    en: 'Gallery of folder {{name}}',
    es: 'Galería de la carpeta {{name}}',
  },
  'fgal.crumb.aria': { fr: 'Fil d’Ariane', en: 'Breadcrumb', es: 'Ruta de navegación' },
  'fgal.root': { fr: 'Univers', en: 'Vault', es: 'Universo' },
  'fgal.tree': {
    fr: 'Ouvrir dans l’arborescence',
    en: 'Open in the tree',
    es: 'Abrir en el árbol',
  },
  'fgal.close': { fr: 'Fermer', en: 'Close', es: 'Cerrar' },
  'fgal.loading': {
    fr: 'Lecture du dossier…',
    en: 'Reading the folder…',
    es: 'Leyendo la carpeta…',
  },
  'fgal.missing': {
    fr: 'Dossier introuvable.',
    en: 'Folder not found.',
    es: 'Carpeta no encontrada.',
  },
  'fgal.empty': {
    fr: 'Ce dossier est vide.',
    en: 'This folder is empty.',
    es: 'Esta carpeta está vacía.',
  },
  'fgal.retry': { fr: 'Réessayer', en: 'Try again', es: 'Reintentar' },
  'fgal.dir.open': {
    fr: 'Ouvrir le dossier {{name}}',
    en: 'Open folder {{name}}',
    es: 'Abrir la carpeta {{name}}',
  },
  'fgal.note.open': {
    fr: 'Ouvrir la note {{name}}',
    en: 'Open note {{name}}',
    es: 'Abrir la nota {{name}}',
  },
  'dashgrid.w.folder.dir.one': { fr: 'sous-dossier', en: 'subfolder', es: 'subcarpeta' },
  'dashgrid.w.folder.dir.other': { fr: 'sous-dossiers', en: 'subfolders', es: 'subcarpetas' },
  'dashgrid.w.folder.note.one': { fr: '{{n}} note', en: '{{n}} note', es: '{{n}} nota' },
  'dashgrid.w.folder.note.other': { fr: '{{n}} notes', en: '{{n}} notes', es: '{{n}} notas' },
} as const satisfies Texts;
