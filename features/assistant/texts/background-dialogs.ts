// Choosing an animated background for the chat, and making one.

import type { Texts } from '#contract/texts/languages.ts';

export const BACKGROUND_DIALOG_TEXTS = {
  'kivoBg.title': { fr: 'Fond animé', en: 'Animated background', es: 'Fondo animado' },
  'kivoBg.sub': {
    fr: 'Le fond montre ce que fait Kivo : calme au repos, plus vif quand il réfléchit, un balayage quand il lit le web.',
    en: 'The background shows what Kivo is doing: calm at rest, livelier while it thinks, a sweeping band while it reads the web.',
    es: 'El fondo muestra lo que hace Kivo: tranquilo en reposo, más vivo cuando piensa, un barrido cuando lee la web.',
  },
  'kivoBg.reducedMotion': {
    fr: 'Ton système demande moins d’animations : le fond reste éteint.',
    en: 'Your system asks for less motion: the background stays off.',
    es: 'Tu sistema pide menos animaciones: el fondo permanece apagado.',
  },
  'kivoBg.presets': { fr: 'Préréglages', en: 'Presets', es: 'Predefinidos' },
  'kivoBg.mine': { fr: 'Mes fonds', en: 'My backgrounds', es: 'Mis fondos' },
  'kivoBg.none': { fr: 'Aucun', en: 'None', es: 'Ninguno' },
  'kivoBg.noneHint': {
    fr: 'Pas de fond (par défaut)',
    en: 'No background (default)',
    es: 'Sin fondo (por defecto)',
  },
  'kivoBg.active': { fr: 'Actif', en: 'In use', es: 'En uso' },
  'kivoBg.create': { fr: 'Créer le mien', en: 'Make my own', es: 'Crear el mío' },
  'kivoBg.actions': {
    fr: 'Actions pour {{name}}',
    en: 'Actions for {{name}}',
    es: 'Acciones para {{name}}',
  },
  'kivoBg.edit': { fr: 'Modifier', en: 'Edit', es: 'Modificar' },
  'kivoBg.export': { fr: 'Exporter', en: 'Export', es: 'Exportar' },
  'kivoBg.remove': { fr: 'Mettre à la corbeille', en: 'Move to trash', es: 'Mover a la papelera' },
  'kivoBg.import': {
    fr: 'Importer un fond…',
    en: 'Import a background…',
    es: 'Importar un fondo…',
  },

  'kivoBg.creator.title': { fr: 'Créer un fond', en: 'Make a background', es: 'Crear un fondo' },
  'kivoBg.creator.editTitle': {
    fr: 'Modifier le fond',
    en: 'Edit the background',
    es: 'Modificar el fondo',
  },
  'kivoBg.creator.preview': { fr: 'Aperçu', en: 'Preview', es: 'Vista previa' },
  'kivoBg.state.idle': { fr: 'Kivo au repos', en: 'Kivo at rest', es: 'Kivo en reposo' },
  'kivoBg.state.thinking': { fr: 'Kivo réfléchit', en: 'Kivo thinks', es: 'Kivo piensa' },
  'kivoBg.state.web': { fr: 'Kivo lit le web', en: 'Kivo reads the web', es: 'Kivo lee la web' },
  'kivoBg.creator.source': { fr: 'Source', en: 'Source', es: 'Origen' },
  'kivoBg.creator.file': { fr: 'Ton fichier', en: 'Your file', es: 'Tu archivo' },
  'kivoBg.creator.drop': {
    fr: 'Dépose une vidéo MP4, un GIF ou une image, ou clique pour choisir',
    en: 'Drop an MP4 video, a GIF or an image, or click to choose',
    es: 'Suelta un vídeo MP4, un GIF o una imagen, o haz clic para elegir',
  },
  'kivoBg.creator.dropHint': {
    fr: '25 Mo au plus. Le fichier reste sur cet ordinateur, hors de ton vault.',
    en: '25 MB at most. The file stays on this computer, outside your universe.',
    es: '25 MB como máximo. El archivo se queda en este ordenador, fuera de tu universo.',
  },
  'kivoBg.creator.name': { fr: 'Nom', en: 'Name', es: 'Nombre' },
  'kivoBg.creator.defaultName': { fr: 'Mon fond', en: 'My background', es: 'Mi fondo' },
  'kivoBg.creator.density': { fr: 'Densité', en: 'Density', es: 'Densidad' },
  'kivoBg.creator.contrast': { fr: 'Contraste', en: 'Contrast', es: 'Contraste' },
  'kivoBg.creator.speed': { fr: 'Vitesse', en: 'Speed', es: 'Velocidad' },
  'kivoBg.creator.charset': { fr: 'Caractères', en: 'Characters', es: 'Caracteres' },
  'kivoBg.creator.customChars': {
    fr: 'Tes caractères, du plus sombre au plus clair',
    en: 'Your characters, from darkest to brightest',
    es: 'Tus caracteres, del más oscuro al más claro',
  },
  'kivoBg.creator.style': { fr: 'Rendu', en: 'Rendering', es: 'Representación' },
  'kivoBg.creator.colour': { fr: 'Couleur', en: 'Colour', es: 'Color' },
  'kivoBg.creator.invert': { fr: 'Inverser', en: 'Invert', es: 'Invertir' },
  'kivoBg.creator.import': { fr: 'Importer', en: 'Import', es: 'Importar' },
  'kivoBg.creator.cancel': { fr: 'Annuler', en: 'Cancel', es: 'Cancelar' },
  'kivoBg.creator.save': { fr: 'Enregistrer', en: 'Save', es: 'Guardar' },
  'kivoBg.creator.noBridge': {
    fr: 'Enregistrer demande l’app Orvane : ici, aperçu seulement.',
    en: 'Saving takes the Orvane app: here you can only preview.',
    es: 'Para guardar hace falta la app Orvane: aquí solo hay vista previa.',
  },

  'kivoBg.status.loaded': {
    fr: 'Fichier chargé : règle l’aperçu puis enregistre.',
    en: 'File loaded: adjust the preview, then save.',
    es: 'Archivo cargado: ajusta la vista previa y guarda.',
  },
  'kivoBg.status.exported': {
    fr: 'Fond exporté.',
    en: 'Background exported.',
    es: 'Fondo exportado.',
  },
  'kivoBg.status.imported': {
    fr: 'Fond importé et appliqué.',
    en: 'Background imported and applied.',
    es: 'Fondo importado y aplicado.',
  },
  'kivoBg.status.removed': {
    fr: 'Fond mis à la corbeille.',
    en: 'Background moved to the trash.',
    es: 'Fondo movido a la papelera.',
  },

  'kivoBg.err.file_too_big': {
    fr: 'Fichier trop gros : 25 Mo au plus.',
    en: 'The file is too big: 25 MB at most.',
    es: 'El archivo es demasiado grande: 25 MB como máximo.',
  },
  'kivoBg.err.media_too_big': {
    fr: 'Fichier trop gros : 25 Mo au plus.',
    en: 'The file is too big: 25 MB at most.',
    es: 'El archivo es demasiado grande: 25 MB como máximo.',
  },
  'kivoBg.err.media_type': {
    fr: 'Format non reconnu : MP4, WebM, GIF, PNG, JPEG ou WebP.',
    en: 'Unknown format: take MP4, WebM, GIF, PNG, JPEG or WebP.',
    es: 'Formato no reconocido: MP4, WebM, GIF, PNG, JPEG o WebP.',
  },
  'kivoBg.err.media_empty': {
    fr: 'Le fichier est vide.',
    en: 'The file is empty.',
    es: 'El archivo está vacío.',
  },
  'kivoBg.err.media_missing': {
    fr: 'Le fichier du fond manque.',
    en: 'The file of this background is missing.',
    es: 'Falta el archivo del fondo.',
  },
  'kivoBg.err.damaged': {
    fr: 'Ce fichier .orvane-theme est abîmé ou incomplet.',
    en: 'This .orvane-theme file is damaged or incomplete.',
    es: 'Este archivo .orvane-theme está dañado o incompleto.',
  },
  'kivoBg.err.invalid': {
    fr: 'Ce fond n’est pas valide (réglage manquant ou hors limites).',
    en: 'This background is not valid (a setting is missing or out of bounds).',
    es: 'Este fondo no es válido (falta un ajuste o está fuera de los límites).',
  },
  'kivoBg.err.not_found': {
    fr: 'Ce fond n’existe plus.',
    en: 'This background no longer exists.',
    es: 'Este fondo ya no existe.',
  },
  'kivoBg.err.generic': {
    fr: 'Impossible de terminer : réessaie.',
    en: 'That did not work: try again.',
    es: 'No se ha podido terminar: inténtalo de nuevo.',
  },
} as const satisfies Texts;
