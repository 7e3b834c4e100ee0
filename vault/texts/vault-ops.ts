// What is said of a note that was made, renamed or deleted.

import type { Texts } from '#contract/texts/languages.ts';

export const VAULT_OPS_TEXTS = {
  'vaultOps.createUnavailable': {
    fr: 'Création indisponible (web mode).',
    en: 'Notes cannot be created here (web mode).',
    es: 'Aquí no se pueden crear notas (modo web).',
  },
  'vaultOps.renameUnavailable': {
    fr: 'Renommage indisponible (web mode).',
    en: 'Notes cannot be renamed here (web mode).',
    es: 'Aquí no se pueden renombrar notas (modo web).',
  },
  'vaultOps.deleteUnavailable': {
    fr: 'Suppression indisponible (web mode).',
    en: 'Notes cannot be deleted here (web mode).',
    es: 'Aquí no se pueden eliminar notas (modo web).',
  },
  'vaultOps.invalidName': { fr: 'Nom invalide.', en: 'Invalid name.', es: 'Nombre no válido.' },
  'vaultOps.created': {
    fr: 'Note créée : {{title}}',
    en: 'Note created: {{title}}',
    es: 'Nota creada: {{title}}',
  },
  'vaultOps.createFailed': {
    fr: 'Création échouée : {{error}}',
    en: 'The note could not be created: {{error}}',
    es: 'No se pudo crear la nota: {{error}}',
  },
  'vaultOps.renamed': { fr: 'Note renommée', en: 'Note renamed', es: 'Nota renombrada' },
  'vaultOps.relinked': {
    fr: 'Renommé · {{n}} lien(s) mis à jour',
    en: 'Renamed · {{n}} link(s) updated',
    es: 'Renombrada · {{n}} enlace(s) actualizado(s)',
  },
  'vaultOps.relinking': {
    fr: 'Mise à jour des liens : {{done}} notes sur {{total}}',
    en: 'Updating links: {{done}} of {{total}} notes',
    es: 'Actualizando enlaces: {{done}} de {{total}} notas',
  },
  'vaultOps.relinkedAll': {
    fr: 'Liens mis à jour : {{total}} note(s)',
    en: 'Links updated: {{total}} note(s)',
    es: 'Enlaces actualizados: {{total}} nota(s)',
  },
  'vaultOps.relinkFailed': {
    fr: 'Des liens mènent encore à l’ancien nom dans {{n}} note(s)',
    en: 'Links in {{n}} note(s) still lead to the old name',
    es: 'Los enlaces de {{n}} nota(s) aún llevan al nombre anterior',
  },
  'vaultOps.relinkUnavailable': {
    fr: 'Les liens n’ont pas pu être mis à jour',
    en: 'The links could not be updated',
    es: 'No se pudieron actualizar los enlaces',
  },
  'vaultOps.renameFailed': {
    fr: 'Renommage échoué : {{error}}',
    en: 'The note could not be renamed: {{error}}',
    es: 'No se pudo renombrar la nota: {{error}}',
  },
  'vaultOps.deleted': {
    fr: 'Supprimé : {{title}} (corbeille)',
    en: 'Deleted: {{title}} (in the trash)',
    es: 'Eliminada: {{title}} (en la papelera)',
  },
  'vaultOps.stillOnline': {
    fr: 'Ce qui est publié reste en ligne.',
    en: 'What is published stays online.',
    es: 'Lo publicado sigue en línea.',
  },
  'vaultOps.seeSites': {
    fr: 'Voir mes publications',
    en: 'See my publications',
    es: 'Ver mis publicaciones',
  },
  'vaultOps.deletedForGood': {
    fr: 'Supprimé définitivement : {{title}}',
    en: 'Deleted for good: {{title}}',
    es: 'Eliminada definitivamente: {{title}}',
  },
  'vaultOps.toTrashTitle': {
    fr: 'Mettre « {{name}} » à la corbeille ?',
    en: 'Move “{{name}}” to the bin?',
    es: '¿Mover «{{name}}» a la papelera?',
  },
  'vaultOps.toTrashBody': {
    fr: 'C’est trop volumineux pour qu’Orvane en garde une copie : seule la corbeille du système pourra le rendre.',
    en: 'It is too large for Orvane to keep a copy: only the system’s bin can bring it back.',
    es: 'Es demasiado grande para que Orvane guarde una copia: solo la papelera del sistema podrá devolverlo.',
  },
  'vaultOps.toTrash': {
    fr: 'Mettre à la corbeille',
    en: 'Move to the bin',
    es: 'Mover a la papelera',
  },
  'vaultOps.forGoodTitle': {
    fr: 'Supprimer définitivement « {{name}} » ?',
    en: 'Delete “{{name}}” for good?',
    es: '¿Eliminar «{{name}}» definitivamente?',
  },
  'vaultOps.forGoodBody': {
    fr: 'Il n’y a pas assez de place pour en garder une copie : cette suppression ne pourra pas être annulée, et rien n’ira dans la corbeille.',
    en: 'There is no room to keep a copy: this cannot be undone, and nothing goes to the trash.',
    es: 'No hay sitio para guardar una copia: no se podrá deshacer, y nada irá a la papelera.',
  },
  'vaultOps.forGood': {
    fr: 'Supprimer définitivement',
    en: 'Delete for good',
    es: 'Eliminar definitivamente',
  },
  'vaultOps.deleteFailed': {
    fr: 'Suppression échouée : {{error}}',
    en: 'The note could not be deleted: {{error}}',
    es: 'No se pudo eliminar la nota: {{error}}',
  },
  'inlinePrompt.aria': { fr: 'Saisir un texte', en: 'Enter a text', es: 'Escribe un texto' },
} as const satisfies Texts;
