// What native folder dialogs say. A click in them counts as consent, so no page words them.

import type { Texts } from '#contract/texts/languages.ts';

export const PICKER_TEXTS = {
  'picker.standalone.title': {
    fr: 'Choisis le dossier vault standalone',
    en: 'Choose the standalone vault folder',
    es: 'Elige la carpeta del vault independiente',
  },
  'picker.standalone.button': {
    fr: 'Utiliser ce dossier',
    en: 'Use this folder',
    es: 'Usar esta carpeta',
  },
  'picker.standalone.message': {
    fr: 'ORVANE pourra lire, modifier et supprimer les fichiers du dossier choisi.',
    en: 'ORVANE will be able to read, change and delete the files in the chosen folder.',
    es: 'ORVANE podrá leer, modificar y borrar los archivos de la carpeta elegida.',
  },
  'picker.parent.title': {
    fr: 'Choisis l’emplacement du nouvel univers',
    en: 'Choose the location of the new universe',
    es: 'Elige la ubicación del nuevo universo',
  },
  'picker.parent.button': {
    fr: 'Choisir cet emplacement',
    en: 'Choose this location',
    es: 'Elegir esta ubicación',
  },
  'picker.parent.message': {
    fr: 'ORVANE y créera le dossier de ton nouvel univers.',
    en: 'ORVANE will create your new universe’s folder here.',
    es: 'ORVANE creará aquí la carpeta de tu nuevo universo.',
  },
  'picker.secondary.title': {
    fr: 'Sélectionne le dossier racine du vault',
    en: 'Select the vault root folder',
    es: 'Selecciona la carpeta raíz del vault',
  },
  'picker.secondary.button': { fr: 'Connecter', en: 'Connect', es: 'Conectar' },
  'picker.secondary.message': {
    fr: 'ORVANE ajoutera ce vault à ta liste. Y basculer te sera demandé.',
    en: 'ORVANE will add this vault to your list. Switching to it will ask you first.',
    es: 'ORVANE añadirá este vault a tu lista. Cambiar a él te lo preguntará.',
  },
  'picker.import.title': {
    fr: 'Dossier à importer',
    en: 'Folder to import',
    es: 'Carpeta a importar',
  },
  'picker.import.button': { fr: 'Importer', en: 'Import', es: 'Importar' },
  'picker.import.message': {
    fr: 'ORVANE copiera les notes Markdown de ce dossier dans ton univers, sans y toucher.',
    en: 'ORVANE will copy this folder’s Markdown notes into your universe, leaving it untouched.',
    es: 'ORVANE copiará las notas Markdown de esta carpeta en tu universo, sin tocarla.',
  },
} as const satisfies Texts;
