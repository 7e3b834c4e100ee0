// The folder tree.

import type { Texts } from '#contract/texts/languages.ts';

export const TREE_TEXTS = {
  'tree.root.aria': {
    fr: 'Arborescence de l’univers',
    en: 'Universe tree',
    es: 'Árbol del universo',
  },
  'tree.vault.label': { fr: 'Univers', en: 'Universe', es: 'Universo' },
  'tree.vault.switch.title': {
    fr: 'Changer d’univers ({{shift}}{{mod}}V)',
    en: 'Switch universe ({{shift}}{{mod}}V)',
    es: 'Cambiar de universo ({{shift}}{{mod}}V)',
  },
  'tree.vault.switch.aria': {
    fr: 'Changer d’univers',
    en: 'Switch universe',
    es: 'Cambiar de universo',
  },
  'tree.search.placeholder': { fr: 'Filtrer…', en: 'Filter...', es: 'Filtrar…' },

  'tree.action.newNote.title': {
    fr: 'Nouvelle note ({{mod}}N)',
    en: 'New note ({{mod}}N)',
    es: 'Nueva nota ({{mod}}N)',
  },
  'tree.action.newNote.label': { fr: 'Note', en: 'Note', es: 'Nota' },
  'tree.action.newFolder.title': {
    fr: 'Nouveau dossier ({{mod}}{{shift}}N)',
    en: 'New folder ({{mod}}{{shift}}N)',
    es: 'Nueva carpeta ({{mod}}{{shift}}N)',
  },
  'tree.action.newFolder.label': { fr: 'Dossier', en: 'Folder', es: 'Carpeta' },

  'tree.create.untitledNote': { fr: 'Sans titre', en: 'Untitled', es: 'Sin título' },
  'tree.create.untitledFolder': { fr: 'Nouveau dossier', en: 'New folder', es: 'Nueva carpeta' },
  'tree.create.rootDir': {
    fr: '(racine de l’univers)',
    en: '(universe root)',
    es: '(raíz del universo)',
  },
  'tree.create.notePlaceholder': {
    fr: 'Nom de la note…',
    en: 'Note name…',
    es: 'Nombre de la nota…',
  },
  'tree.create.folderPlaceholder': {
    fr: 'Nom du dossier…',
    en: 'Folder name…',
    es: 'Nombre de la carpeta…',
  },
  'tree.rename.aria': { fr: 'Nouveau nom', en: 'New name', es: 'Nombre nuevo' },

  'tree.section.recents': { fr: 'Récents', en: 'Recent', es: 'Recientes' },
  'tree.section.folders': { fr: 'Dossiers', en: 'Folders', es: 'Carpetas' },
  'tree.recents.empty': {
    fr: 'Aucune note récente',
    en: 'No recent notes',
    es: 'Ninguna nota reciente',
  },
  'tree.recents.history': {
    fr: 'Historique →',
    en: 'Write history →',
    es: 'Historial →',
  },
  'tree.tree.empty': {
    fr: 'Tes dossiers et tes notes apparaîtront ici.',
    en: 'Your folders and notes will show up here.',
    es: 'Tus carpetas y notas aparecerán aquí.',
  },
  'tree.tree.noResults': { fr: 'Aucun résultat', en: 'No results', es: 'Sin resultados' },
  'tree.colorDot.group': {
    fr: 'Groupe : {{name}}',
    en: 'Group: {{name}}',
    es: 'Grupo: {{name}}',
  },
  'tree.focus.defaultLabel': { fr: 'Filtré', en: 'Filtered', es: 'Filtrado' },
  'tree.focus.clear': { fr: 'Retirer le filtre', en: 'Clear filter', es: 'Quitar el filtro' },

  'tree.foot.expandAll.title': { fr: 'Tout déplier', en: 'Expand all', es: 'Desplegar todo' },
  'tree.foot.collapseAll.title': { fr: 'Tout replier', en: 'Collapse all', es: 'Plegar todo' },
  'tree.foot.groups.title': {
    fr: 'Gérer les groupes de couleur ({{mod}}G)',
    en: 'Manage color groups ({{mod}}G)',
    es: 'Gestionar los grupos de color ({{mod}}G)',
  },
  'tree.foot.groups.label': { fr: 'Groupes', en: 'Groups', es: 'Grupos' },

  'tree.ctx.open': { fr: 'Ouvrir', en: 'Open', es: 'Abrir' },
  'tree.ctx.openSelection': { fr: 'Ouvrir', en: 'Open', es: 'Abrir' },
  'tree.ctx.openSide': { fr: 'Ouvrir à côté', en: 'Open to the side', es: 'Abrir al lado' },
  'tree.ctx.rename': { fr: 'Renommer', en: 'Rename', es: 'Renombrar' },
  'tree.ctx.duplicate': { fr: 'Dupliquer', en: 'Duplicate', es: 'Duplicar' },
  'tree.ctx.move': { fr: 'Déplacer…', en: 'Move...', es: 'Mover…' },
  'tree.ctx.copyPath': { fr: 'Copier le chemin', en: 'Copy path', es: 'Copiar la ruta' },
  'tree.ctx.reveal': {
    fr: 'Afficher dans le Finder',
    en: 'Reveal in Finder',
    es: 'Mostrar en el Finder',
  },
  'tree.ctx.revealElsewhere': {
    fr: 'Afficher dans le gestionnaire de fichiers',
    en: 'Show in file manager',
    es: 'Mostrar en el gestor de archivos',
  },
  'tree.ctx.createNote': { fr: 'Nouvelle note', en: 'New note', es: 'Nueva nota' },
  'tree.ctx.createFolder': { fr: 'Nouveau dossier', en: 'New folder', es: 'Nueva carpeta' },
  'tree.ctx.deleteNote': { fr: 'Supprimer la note', en: 'Delete note', es: 'Eliminar la nota' },
  'tree.ctx.deleteFolder': {
    fr: 'Supprimer le dossier',
    en: 'Delete folder',
    es: 'Eliminar la carpeta',
  },
  'tree.ctx.deleteSelection': {
    fr: 'Supprimer la sélection',
    en: 'Delete selection',
    es: 'Eliminar la selección',
  },
  'tree.ctx.hideNote': { fr: 'Masquer la note', en: 'Hide note', es: 'Ocultar la nota' },
  'tree.ctx.hideFolder': { fr: 'Masquer le dossier', en: 'Hide folder', es: 'Ocultar la carpeta' },
  'tree.ctx.hideSelection': {
    fr: 'Masquer la sélection',
    en: 'Hide selection',
    es: 'Ocultar la selección',
  },
  'tree.ctx.unhide': { fr: 'Démasquer…', en: 'Unhide…', es: 'Volver a mostrar…' },
  'tree.ctx.unhideAll': { fr: 'Tout démasquer', en: 'Unhide all', es: 'Volver a mostrar todo' },
  'tree.ctx.modified': {
    fr: 'Modifié : {{date}}',
    en: 'Modified: {{date}}',
    es: 'Modificado: {{date}}',
  },
  'tree.ctx.selectionCount': {
    fr: '{{n}} éléments sélectionnés',
    en: '{{n}} items selected',
    es: '{{n}} elementos seleccionados',
  },

  'tree.move.pickTitle': { fr: 'Déplacer vers…', en: 'Move to…', es: 'Mover a…' },
  'tree.move.pickButton': { fr: 'Déplacer ici', en: 'Move here', es: 'Mover aquí' },

  'tree.privacyLost': {
    fr: 'Ces notes peuvent maintenant être publiées',
    en: 'These notes can now be published',
    es: 'Ahora estas notas se pueden publicar',
  },
  'tree.privacyLostSub': {
    fr: 'Elles restaient privées, comme tout ce qui s’appelle « {{name}} »',
    en: 'They were private, like everything named “{{name}}”',
    es: 'Eran privadas, como todo lo que se llama «{{name}}»',
  },
  'tree.error.rename': {
    fr: 'Impossible de renommer « {{name}} »',
    en: 'Couldn’t rename “{{name}}”',
    es: 'No se pudo renombrar «{{name}}»',
  },
  'tree.error.renameExists': {
    fr: '« {{name}} » existe déjà ici',
    en: '“{{name}}” already exists here',
    es: '«{{name}}» ya existe aquí',
  },
  'tree.error.renameExistsSub': {
    fr: 'Choisis un autre nom. Rien n’a été écrasé.',
    en: 'Choose another name. Nothing was overwritten.',
    es: 'Elige otro nombre. No se ha sobrescrito nada.',
  },
  'tree.error.move': {
    fr: 'Impossible de déplacer « {{name}} »',
    en: 'Couldn’t move “{{name}}”',
    es: 'No se pudo mover «{{name}}»',
  },
  'tree.error.duplicate': {
    fr: 'Impossible de dupliquer « {{name}} »',
    en: 'Couldn’t duplicate “{{name}}”',
    es: 'No se pudo duplicar «{{name}}»',
  },
  'tree.error.create': {
    fr: 'Impossible de créer « {{name}} »',
    en: 'Couldn’t create “{{name}}”',
    es: 'No se pudo crear «{{name}}»',
  },
  'tree.error.delete': {
    fr: 'Impossible de supprimer « {{name}} »',
    en: 'Couldn’t delete “{{name}}”',
    es: 'No se pudo eliminar «{{name}}»',
  },
  'tree.error.reveal': {
    fr: 'Impossible d’afficher « {{name}} » dans le gestionnaire de fichiers',
    en: 'Couldn’t show “{{name}}” in the file manager',
    es: 'No se pudo mostrar «{{name}}» en el gestor de archivos',
  },
  'tree.error.copyPath': {
    fr: 'Impossible de copier le chemin de « {{name}} »',
    en: 'Couldn’t copy the path of “{{name}}”',
    es: 'No se pudo copiar la ruta de «{{name}}»',
  },
  'tree.error.exists': {
    fr: 'Un élément porte déjà ce nom à cet endroit. Rien n’a été écrasé.',
    en: 'Something here already has this name. Nothing was overwritten.',
    es: 'Ya hay un elemento con este nombre aquí. No se ha sobrescrito nada.',
  },
  'tree.error.nameEmpty': {
    fr: 'Le nom ne peut pas être vide.',
    en: 'The name can’t be empty.',
    es: 'El nombre no puede estar vacío.',
  },
  'tree.error.nameSeparator': {
    fr: 'Le nom ne peut pas contenir « / » ni « \\ ».',
    en: 'The name can’t contain “/” or “\\”.',
    es: 'El nombre no puede contener «/» ni «\\».',
  },
  'tree.error.nameDot': {
    fr: 'Le nom ne peut pas commencer par un point : l’élément deviendrait invisible.',
    en: 'The name can’t begin with a dot: it would become invisible.',
    es: 'El nombre no puede empezar por un punto: el elemento sería invisible.',
  },
  'tree.error.nameTooLong': {
    fr: 'Ce nom est trop long pour le système de fichiers.',
    en: 'This name is too long for the file system.',
    es: 'Este nombre es demasiado largo para el sistema de archivos.',
  },
  'tree.error.intoItself': {
    fr: 'Un dossier ne peut pas être déplacé dans lui-même.',
    en: 'A folder can’t be moved into itself.',
    es: 'Una carpeta no se puede mover dentro de sí misma.',
  },
  'tree.error.moveMany': {
    fr: 'Déplacement incomplet : {{n}} élément(s) non déplacé(s)',
    en: 'Not everything was moved: {{n}} left where they were',
    es: 'No se movió todo: {{n}} sin mover',
  },
  'tree.error.deleteMany': {
    fr: 'Suppression incomplète : {{n}} élément(s) non supprimé(s)',
    en: 'Not everything was deleted: {{n}} left',
    es: 'No se eliminó todo: {{n}} sin eliminar',
  },
  'tree.error.undoMany': {
    fr: '{{n}} élément(s) sur {{total}} sont revenus. La corbeille du système a les autres.',
    en: '{{n}} of {{total}} came back. The system’s bin has the others.',
    es: 'Han vuelto {{n}} de {{total}}. La papelera del sistema tiene los demás.',
  },
  'tree.error.outsideVault': {
    fr: 'Ce dossier est hors de l’univers actif',
    en: 'This folder is outside the open universe',
    es: 'Esta carpeta está fuera del universo abierto',
  },
  'tree.error.outsideVaultSub': {
    fr: 'Choisis un dossier à l’intérieur de l’univers. Rien n’a été déplacé.',
    en: 'Choose a folder inside the universe. Nothing was moved.',
    es: 'Elige una carpeta dentro del universo. No se ha movido nada.',
  },
} as const satisfies Texts;
