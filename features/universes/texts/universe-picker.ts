// The choice of another universe when the last one is lost.

import type { Texts } from '#contract/texts/languages.ts';

export const UNIVERSE_PICKER_TEXTS = {
  'universePicker.windowTitle': {
    fr: 'Orvane · Choisir un univers',
    en: 'Orvane · Choose a universe',
    es: 'Orvane · Elegir un universo',
  },
  'universePicker.eyebrow': {
    fr: 'Univers introuvable',
    en: 'Universe not found',
    es: 'Universo no encontrado',
  },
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
  'universePicker.backTitle': {
    fr: 'L’univers « {{name}} » est de retour',
    en: 'The universe “{{name}}” is back',
    es: 'El universo «{{name}}» ha vuelto',
  },
  'universePicker.backHint': {
    fr: 'Son dossier est de nouveau là. Ce que tu écrivais est gardé.',
    en: 'Its folder is there again. What you were writing is kept.',
    es: 'Su carpeta está ahí de nuevo. Lo que escribías se conserva.',
  },
  'universePicker.backOpen': { fr: 'Rouvrir', en: 'Open it again', es: 'Volver a abrir' },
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
  'universePicker.revealParent': {
    fr: 'Afficher le dossier parent dans le Finder',
    en: 'Show the parent folder in the Finder',
    es: 'Mostrar la carpeta superior en el Finder',
  },
  'universePicker.revealParentElsewhere': {
    fr: 'Afficher le dossier parent dans le gestionnaire de fichiers',
    en: 'Show the parent folder in the file manager',
    es: 'Mostrar la carpeta superior en el gestor de archivos',
  },
  'universePicker.inParent': { fr: 'Dans {{dir}}', en: 'In {{dir}}', es: 'En {{dir}}' },
  'universePicker.recents': { fr: 'Récents', en: 'Recent', es: 'Recientes' },
  'universePicker.gone': { fr: 'Introuvable', en: 'Not found', es: 'No encontrado' },
  'universePicker.forget': {
    fr: 'Retirer de la liste',
    en: 'Remove from the list',
    es: 'Quitar de la lista',
  },
  'universePicker.quickTitle': {
    fr: 'Création rapide',
    en: 'Quick creation',
    es: 'Creación rápida',
  },
  'universePicker.quickHint': {
    fr: 'Un nom, et l’univers est créé dans ~/Documents/ORVANE',
    en: 'A name, and the universe is made in ~/Documents/ORVANE',
    es: 'Un nombre, y el universo se crea en ~/Documents/ORVANE',
  },
  'universePicker.quickDesc': {
    fr: 'Même coque que ton univers perdu (dossiers, façon de ranger). Tu pourras tout ajuster ensuite.',
    en: 'The same shell as your lost universe (folders, way of filing). You can adjust everything later.',
    es: 'La misma base que tu universo perdido (carpetas, forma de ordenar). Podrás ajustarlo todo después.',
  },
  'universePicker.createCta': {
    fr: 'Créer et ouvrir',
    en: 'Create and open',
    es: 'Crear y abrir',
  },
  'universePicker.scratchTitle': {
    fr: 'Repartir de zéro',
    en: 'Start from scratch',
    es: 'Empezar de cero',
  },
  'universePicker.scratchHint': {
    fr: 'Le parcours de création guidé',
    en: 'The guided creation',
    es: 'La creación guiada',
  },
  'universePicker.openTitle': {
    fr: 'Ouvrir un dossier existant',
    en: 'Open an existing folder',
    es: 'Abrir una carpeta existente',
  },
  'universePicker.openHint': {
    fr: 'Un dossier de notes déjà sur ton disque',
    en: 'A folder of notes already on your disk',
    es: 'Una carpeta de notas que ya está en tu disco',
  },
  'universePicker.chooseGone': {
    fr: 'Ce dossier n’existe plus — choisis-en un autre.',
    en: 'This folder no longer exists — choose another one.',
    es: 'Esta carpeta ya no existe: elige otra.',
  },
  'universePicker.chooseFailed': {
    fr: 'Impossible d’ouvrir cet univers — réessaie.',
    en: 'This universe could not be opened — try again.',
    es: 'No se pudo abrir este universo: inténtalo de nuevo.',
  },
  'universePicker.quit': {
    fr: 'Quitter Orvane sans choisir',
    en: 'Quit Orvane without choosing',
    es: 'Salir de Orvane sin elegir',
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
