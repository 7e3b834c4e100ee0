// The small first window: a first start, or the choice of another universe when one is lost.

import type { Texts } from '#contract/texts/languages.ts';

export const UNIVERSE_PICKER_TEXTS = {
  'firstRun.title': {
    fr: 'Bienvenue dans Orvane',
    en: 'Welcome to Orvane',
    es: 'Te damos la bienvenida a Orvane',
  },
  'firstRun.vault': {
    fr: 'Tes notes restent des fichiers Markdown, dans ce dossier de ton ordinateur.',
    en: 'Your notes stay Markdown files, in this folder of your computer.',
    es: 'Tus notas siguen siendo archivos Markdown, en esta carpeta de tu ordenador.',
  },
  'firstRun.start': { fr: 'Ouvrir mes notes', en: 'Open my notes', es: 'Abrir mis notas' },

  'universePicker.title': {
    fr: 'L’univers « {{name}} » est introuvable',
    en: 'The universe “{{name}}” cannot be found',
    es: 'No se encuentra el universo «{{name}}»',
  },
  'universePicker.titleRoot': {
    fr: 'Choisis l’univers à ouvrir',
    en: 'Choose the universe to open',
    es: 'Elige el universo que quieres abrir',
  },
  'universePicker.why.absent': {
    fr: 'Il a été supprimé, déplacé ou renommé. Orvane ne le recrée pas : choisis l’univers à ouvrir.',
    en: 'It was deleted, moved or renamed. Orvane does not create it again: choose the universe to open.',
    es: 'Se ha borrado, movido o renombrado. Orvane no lo vuelve a crear: elige el universo que quieres abrir.',
  },
  'universePicker.why.file': {
    fr: 'Ce chemin désigne maintenant un fichier, pas un dossier. Rien n’a été modifié : choisis l’univers à ouvrir.',
    en: 'This path now leads to a file, not a folder. Nothing was changed: choose the universe to open.',
    es: 'Esta ruta lleva ahora a un archivo, no a una carpeta. No se ha cambiado nada: elige el universo que quieres abrir.',
  },
  'universePicker.why.unreadable': {
    fr: 'Ce dossier est illisible (permissions, disque débranché). Rien n’a été créé : choisis l’univers à ouvrir.',
    en: 'This folder cannot be read (permissions, unplugged disk). Nothing was created: choose the universe to open.',
    es: 'Esta carpeta no se puede leer (permisos, disco desconectado). No se ha creado nada: elige el universo que quieres abrir.',
  },
  'universePicker.why.universes-root': {
    fr: 'Ce chemin est le dossier qui CONTIENT tes univers, pas un univers. Ouvre l’un d’eux ou crées-en un.',
    en: 'This path is the folder that HOLDS your universes, not a universe. Open one of them or create one.',
    es: 'Esta ruta es la carpeta que CONTIENE tus universos, no un universo. Abre uno o crea uno.',
  },
  'universePicker.why.sensitive-vault-root': {
    fr: 'Ce chemin désigne un dossier sensible de ton ordinateur (réglages, clés, dossiers cachés) : Orvane ne l’ouvre pas comme univers. Choisis l’univers à ouvrir.',
    en: 'This path leads to a sensitive folder of your computer (settings, keys, hidden folders): Orvane does not open it as a universe. Choose the universe to open.',
    es: 'Esta ruta lleva a una carpeta sensible de tu ordenador (ajustes, claves, carpetas ocultas): Orvane no la abre como universo. Elige el universo que quieres abrir.',
  },
  'universePicker.openTitle': {
    fr: 'Ouvrir un dossier existant',
    en: 'Open an existing folder',
    es: 'Abrir una carpeta existente',
  },
  'universePicker.empty': {
    fr: 'Aucun autre univers dans {{dir}}. Crée-en un pour continuer.',
    en: 'There is no other universe in {{dir}}. Create one to go on.',
    es: 'No hay otro universo en {{dir}}. Crea uno para continuar.',
  },
  'universePicker.createFailed': {
    fr: 'La création a échoué — rien n’a été ouvert.',
    en: 'The universe could not be created — nothing was opened.',
    es: 'No se pudo crear el universo: no se ha abierto nada.',
  },
} as const satisfies Texts;
