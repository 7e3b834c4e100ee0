// What the editor draws in a note, takes into it and helps to write: media, tables, formulas, scans.

import type { Texts } from '#contract/texts/languages.ts';

export const EDITOR_BLOCK_TEXTS = {
  'editor.media.unavailable': {
    fr: 'Import de média indisponible',
    en: 'Media import unavailable',
    es: 'Importación de medios no disponible',
  },
  'editor.media.openNote': {
    fr: 'Ouvre une note dans l’app pour importer des fichiers.',
    en: 'Open a note in the app to import files.',
    es: 'Abre una nota en la app para importar archivos.',
  },
  'editor.media.unsupported': {
    fr: 'Format non pris en charge',
    en: 'Unsupported format',
    es: 'Formato no compatible',
  },
  'editor.media.formats': {
    fr: 'Images (png, jpg, gif, webp, svg…) et vidéos (mp4, webm, mov…).',
    en: 'Images (png, jpg, gif, webp, svg…) and videos (mp4, webm, mov…).',
    es: 'Imágenes (png, jpg, gif, webp, svg…) y vídeos (mp4, webm, mov…).',
  },
  'editor.media.failed': {
    fr: 'Import du média échoué',
    en: 'Couldn’t import the media',
    es: 'No se pudo importar el medio',
  },
  'editor.media.resize': { fr: 'Redimensionner', en: 'Resize', es: 'Cambiar el tamaño' },
  'media.drop.addedImage': { fr: 'Image ajoutée', en: 'Image added', es: 'Imagen añadida' },
  'media.drop.addedVideo': { fr: 'Vidéo ajoutée', en: 'Video added', es: 'Vídeo añadido' },
  'media.drop.addedN': {
    fr: '{{n}} médias ajoutés',
    en: '{{n}} media files added',
    es: '{{n}} medios añadidos',
  },

  'editor.table.addColumn': {
    fr: 'Ajouter une colonne — glisser pour en ajouter/retirer',
    en: 'Add a column — drag to add or remove several',
    es: 'Añadir una columna — arrastra para añadir o quitar varias',
  },
  'editor.table.row': {
    fr: 'Ajouter une ligne — glisser pour en ajouter/retirer',
    en: 'Add a row — drag to add or remove several',
    es: 'Añadir una fila — arrastra para añadir o quitar varias',
  },
  'editor.table.markdown': {
    fr: 'Éditer en markdown',
    en: 'Edit as Markdown',
    es: 'Editar en Markdown',
  },
  'editor.table.column': { fr: 'Colonne {{n}}', en: 'Column {{n}}', es: 'Columna {{n}}' },

  'editor.sci.edit': {
    fr: 'Double-clic pour modifier la source',
    en: 'Double-click to edit the source',
    es: 'Doble clic para editar la fuente',
  },
  'editor.sciAssist.preview': {
    fr: 'Aperçu de la formule',
    en: 'Formula preview',
    es: 'Vista previa de la fórmula',
  },
  'editor.sciAssist.power': { fr: 'Exposant', en: 'Superscript', es: 'Exponente' },
  'editor.sciAssist.index': { fr: 'Indice', en: 'Subscript', es: 'Subíndice' },
  'quiz.card.editHint': {
    fr: 'Double-clic pour modifier le quiz',
    en: 'Double-click to edit the quiz',
    es: 'Doble clic para editar el cuestionario',
  },

  'editor.transcribe.button': { fr: 'Transcrire', en: 'Transcribe', es: 'Transcribir' },
  'editor.transcribe.buttonTitle': {
    fr: 'Transcrire en texte et formules avec ton modèle vision',
    en: 'Transcribe into text and formulas with your vision model',
    es: 'Transcribir a texto y fórmulas con tu modelo de visión',
  },
  'editor.transcribe.unavailable': {
    fr: 'Transcription indisponible',
    en: 'Transcription unavailable',
    es: 'Transcripción no disponible',
  },
  'editor.transcribe.unavailableSub': {
    fr: 'Ouvre une note dans l’app pour transcrire une image.',
    en: 'Open a note in the app to transcribe an image.',
    es: 'Abre una nota en la app para transcribir una imagen.',
  },
  'editor.transcribe.busy': {
    fr: 'Cette image est déjà en cours de transcription',
    en: 'This image is already being transcribed',
    es: 'Esta imagen ya se está transcribiendo',
  },
  'editor.transcribe.optIn': {
    fr: 'La transcription par un modèle vision est désactivée',
    en: 'Vision-model transcription is off',
    es: 'La transcripción con un modelo de visión está desactivada',
  },
  'editor.transcribe.optInSub': {
    fr: 'Active « {{label}} » dans Réglages → Confidentialité. D’ici là, aucune image n’est envoyée.',
    en: 'Turn on “{{label}}” in Settings → Privacy. Until then, no image is sent.',
    es: 'Activa «{{label}}» en Ajustes → Privacidad. Hasta entonces, no se envía ninguna imagen.',
  },
  'editor.transcribe.openSettings': {
    fr: 'Ouvrir les réglages',
    en: 'Open settings',
    es: 'Abrir los ajustes',
  },
  'editor.transcribe.running': {
    fr: 'Transcription en cours…',
    en: 'Transcribing…',
    es: 'Transcribiendo…',
  },
  'editor.transcribe.runningSub': {
    fr: 'L’image est envoyée à ton modèle vision.',
    en: 'The image is sent to your vision model.',
    es: 'La imagen se envía a tu modelo de visión.',
  },
  'editor.transcribe.done': {
    fr: 'Transcription ajoutée sous l’image',
    en: 'Transcription added below the image',
    es: 'Transcripción añadida bajo la imagen',
  },
  'editor.transcribe.doneSub': {
    fr: 'Lue par {{model}}. Relis-la : un modèle peut se tromper.',
    en: 'Read by {{model}}. Check it: a model can be wrong.',
    es: 'Leída por {{model}}. Revísala: un modelo puede equivocarse.',
  },
  'editor.transcribe.failed': {
    fr: 'Transcription échouée',
    en: 'Transcription failed',
    es: 'La transcripción falló',
  },
  'editor.transcribe.err.missing': {
    fr: 'Image introuvable dans l’univers.',
    en: 'Image not found in the vault.',
    es: 'Imagen no encontrada en el universo.',
  },
  'editor.transcribe.err.too-large': {
    fr: 'Image trop volumineuse.',
    en: 'Image too large.',
    es: 'Imagen demasiado grande.',
  },
  'editor.transcribe.err.heic': {
    fr: 'Le format HEIC n’est pas pris en charge : exporte la photo en JPEG ou en PNG.',
    en: 'HEIC is not supported: export the photo as JPEG or PNG.',
    es: 'HEIC no es compatible: exporta la foto como JPEG o PNG.',
  },
  'editor.transcribe.err.format': {
    fr: 'Format d’image non pris en charge.',
    en: 'Unsupported image format.',
    es: 'Formato de imagen no compatible.',
  },
  'editor.transcribe.err.empty': {
    fr: 'Le modèle n’a rien lu dans cette image.',
    en: 'The model read nothing in this image.',
    es: 'El modelo no leyó nada en esta imagen.',
  },
  'editor.transcribe.err.closed': {
    fr: 'La note a été fermée avant la fin de la lecture.',
    en: 'The note was closed before the reading ended.',
    es: 'La nota se cerró antes de que terminara la lectura.',
  },
  'editor.transcribe.err.llm': {
    fr: 'Le modèle vision n’a pas pu lire l’image.',
    en: 'The vision model could not read the image.',
    es: 'El modelo de visión no pudo leer la imagen.',
  },
} as const satisfies Texts;
