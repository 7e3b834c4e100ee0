// The form of a source.

import type { Texts } from '#contract/texts/languages.ts';

export const SOURCE_FORM_TEXTS = {
  'library.form.headAdd': {
    fr: 'Ajouter une source',
    en: 'Add a source',
    es: 'Añadir una fuente',
  },
  'library.form.headEdit': { fr: 'Éditer la source', en: 'Edit source', es: 'Editar la fuente' },
  'library.form.title': { fr: 'Titre *', en: 'Title *', es: 'Título *' },
  'library.form.author': { fr: 'Auteur', en: 'Author', es: 'Autor' },
  'library.form.type': { fr: 'Type', en: 'Type', es: 'Tipo' },
  'library.form.tags': { fr: 'Tags', en: 'Tags', es: 'Etiquetas' },
  'library.form.tagsPlaceholder': {
    fr: 'séparés par des virgules',
    en: 'comma-separated',
    es: 'separadas por comas',
  },
  'library.form.description': { fr: 'Description', en: 'Description', es: 'Descripción' },
  'library.form.cover': { fr: 'Couverture', en: 'Cover', es: 'Portada' },
  'library.form.coverDrop': {
    fr: 'Glisser/coller une image, ou cliquer',
    en: 'Drag/paste an image, or click',
    es: 'Arrastra o pega una imagen, o haz clic',
  },
  'library.form.coverHint': {
    fr: 'Vide → couverture générée (titre + auteur).',
    en: 'Empty → generated cover (title + author).',
    es: 'Vacío → portada generada (título + autor).',
  },
  'library.form.cancel': { fr: 'Annuler', en: 'Cancel', es: 'Cancelar' },
  'library.form.save': { fr: 'Enregistrer', en: 'Save', es: 'Guardar' },
  'library.form.saving': { fr: 'Enregistrement…', en: 'Saving…', es: 'Guardando…' },
  'library.form.titleRequired': {
    fr: 'Le titre est requis.',
    en: 'Title is required.',
    es: 'El título es obligatorio.',
  },
  'library.form.saveError': {
    fr: "Échec de l'enregistrement.",
    en: 'Save failed.',
    es: 'No se ha podido guardar.',
  },
  'library.form.gone': {
    fr: 'Cette source a été déplacée ou supprimée. Rouvre la bibliothèque pour la retrouver.',
    en: 'This source was moved or deleted. Open the library again to find it.',
    es: 'Esta fuente se ha movido o eliminado. Vuelve a abrir la biblioteca para encontrarla.',
  },
  'library.toast.sourceUpdated': {
    fr: 'Source mise à jour',
    en: 'Source updated',
    es: 'Fuente actualizada',
  },
  'library.toast.sourceAdded': { fr: 'Source ajoutée', en: 'Source added', es: 'Fuente añadida' },
  'library.toast.coverUpdated': {
    fr: 'Couverture mise à jour',
    en: 'Cover updated',
    es: 'Portada actualizada',
  },
  'library.toast.coverFailed': {
    fr: 'Échec du changement de couverture',
    en: 'Failed to change cover',
    es: 'No se ha podido cambiar la portada',
  },
} as const satisfies Texts;
