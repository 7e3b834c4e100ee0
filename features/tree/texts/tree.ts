// The folder tree.

import type { Texts } from '#contract/texts/languages.ts';

/** Said in French whatever the language of the interface. */
const inFrench = (text: string) => ({ fr: text, en: text, es: text });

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

  'tree.error.rename': inFrench('Impossible de renommer « {{name}} »'),
  'tree.error.renameExists': inFrench('« {{name}} » existe déjà ici'),
  'tree.error.renameExistsSub': inFrench('Choisis un autre nom. Rien n’a été écrasé.'),
  'tree.error.move': inFrench('Impossible de déplacer « {{name}} »'),
  'tree.error.duplicate': inFrench('Impossible de dupliquer « {{name}} »'),
  'tree.error.create': inFrench('Impossible de créer « {{name}} »'),
  'tree.error.delete': inFrench('Impossible de supprimer « {{name}} »'),
  'tree.error.reveal': inFrench(
    'Impossible d’afficher « {{name}} » dans le gestionnaire de fichiers',
  ),
  'tree.error.copyPath': inFrench('Impossible de copier le chemin de « {{name}} »'),
  'tree.error.exists': inFrench('Un élément porte déjà ce nom à cet endroit. Rien n’a été écrasé.'),
  'tree.error.nameEmpty': inFrench('Le nom ne peut pas être vide.'),
  'tree.error.nameSeparator': inFrench('Le nom ne peut pas contenir « / » ni « \\ ».'),
  'tree.error.nameDot': inFrench(
    'Le nom ne peut pas commencer par un point : l’élément deviendrait invisible.',
  ),
  'tree.error.nameTooLong': inFrench('Ce nom est trop long pour le système de fichiers.'),
  'tree.error.intoItself': inFrench('Un dossier ne peut pas être déplacé dans lui-même.'),
  'tree.error.moveMany': inFrench('Déplacement incomplet : {{n}} élément(s) non déplacé(s)'),
  'tree.error.deleteMany': inFrench('Suppression incomplète : {{n}} élément(s) non supprimé(s)'),
  'tree.error.outsideVault': inFrench('Ce dossier est hors de l’univers actif'),
  'tree.error.outsideVaultSub': inFrench(
    'Choisis un dossier à l’intérieur de l’univers. Rien n’a été déplacé.',
  ),
} as const satisfies Texts;
