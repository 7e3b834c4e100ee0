// Documents whose pages are pictures: their text is read first.

import type { Texts } from '#contract/texts/languages.ts';

export const SCAN_TEXTS = {
  'ocr.panel.lang': {
    fr: 'Langue du document',
    en: 'Document language',
    es: 'Idioma del documento',
  },
  'ocr.lang.fra': { fr: 'Français', en: 'French', es: 'Francés' },
  'ocr.lang.eng': { fr: 'Anglais', en: 'English', es: 'Inglés' },
  'ocr.lang.spa': { fr: 'Espagnol', en: 'Spanish', es: 'Español' },
  'ocr.panel.cancel': { fr: 'Annuler', en: 'Cancel', es: 'Cancelar' },
  'ocr.panel.resume': { fr: 'Reprendre', en: 'Resume', es: 'Reanudar' },
  'ocr.panel.retry': { fr: 'Réessayer', en: 'Try again', es: 'Reintentar' },
  'ocr.panel.review': {
    fr: 'Vérifier le texte page par page',
    en: 'Check the text page by page',
    es: 'Revisar el texto página a página',
  },
  'ocr.panel.reviewHide': {
    fr: 'Masquer la vérification',
    en: 'Hide the check',
    es: 'Ocultar la revisión',
  },
  'ocr.panel.visionBtn': {
    fr: 'Relire avec le modèle vision',
    en: 'Read again with the vision model',
    es: 'Releer con el modelo de visión',
  },
  'ocr.panel.visionWarn': {
    fr: 'Chaque page sera envoyée en image au fournisseur de ton modèle vision (clé personnelle) : son contenu quitte cette machine.',
    en: 'Each page will be sent as a picture to the provider of your vision model (your own key): its content leaves this machine.',
    es: 'Cada página se enviará como imagen al proveedor de tu modelo de visión (clave personal): su contenido sale de este equipo.',
  },
  'ocr.panel.visionConfirm': {
    fr: 'Envoyer les pages',
    en: 'Send the pages',
    es: 'Enviar las páginas',
  },
  'ocr.panel.unavailable': {
    fr: 'La lecture du texte des scans n’est pas disponible dans cette version de l’app.',
    en: 'Reading the text of scans is not available in this version of the app.',
    es: 'La lectura del texto de los escaneos no está disponible en esta versión de la app.',
  },
  'ocr.panel.detectedImage': {
    fr: 'Image : lecture du texte sur cette machine.',
    en: 'Picture: reading its text on this machine.',
    es: 'Imagen: lectura del texto en este equipo.',
  },
  'ocr.panel.detectedScan': {
    fr: 'Ce PDF est un scan — page(s) sans texte : {{total}}. Lecture du texte sur cette machine.',
    en: 'This PDF is a scan — page(s) without text: {{total}}. Reading the text on this machine.',
    es: 'Este PDF es un escaneo — página(s) sin texto: {{total}}. Lectura del texto en este equipo.',
  },
  'ocr.panel.detectedMixed': {
    fr: 'Pages sans texte (des images) : {{n}} sur {{total}}. Lecture de leur texte sur cette machine.',
    en: 'Pages without text (pictures): {{n}} of {{total}}. Reading their text on this machine.',
    es: 'Páginas sin texto (imágenes): {{n}} de {{total}}. Lectura de su texto en este equipo.',
  },
  'ocr.panel.localNote': {
    fr: 'Rien ne quitte cette machine.',
    en: 'Nothing leaves this machine.',
    es: 'Nada sale de este equipo.',
  },
  'ocr.panel.visionNote': {
    fr: 'Les pages sont envoyées au modèle vision.',
    en: 'The pages are sent to the vision model.',
    es: 'Las páginas se envían al modelo de visión.',
  },
  'ocr.panel.preparing': {
    fr: 'Préparation de la langue ({{lang}})…',
    en: 'Preparing the language ({{lang}})…',
    es: 'Preparando el idioma ({{lang}})…',
  },
  'ocr.panel.progress': {
    fr: 'Page {{current}} / {{total}}',
    en: 'Page {{current}} / {{total}}',
    es: 'Página {{current}} / {{total}}',
  },
  'ocr.panel.progressDoc': {
    fr: 'Page {{current}} / {{total}} · p. {{page}} du document',
    en: 'Page {{current}} / {{total}} · p. {{page}} of the document',
    es: 'Página {{current}} / {{total}} · p. {{page}} del documento',
  },
  'ocr.panel.cancelled': {
    fr: 'Lecture annulée : {{done}} page(s) lue(s) sur {{total}}. Le texte déjà lu est gardé.',
    en: 'Reading cancelled: {{done}} of {{total}} page(s) read. The text read so far is kept.',
    es: 'Lectura cancelada: {{done}} de {{total}} página(s) leída(s). El texto ya leído se conserva.',
  },
  'ocr.panel.done': {
    fr: 'Texte lu : {{n}} page(s) sur cette machine.',
    en: 'Text read: {{n}} page(s) on this machine.',
    es: 'Texto leído: {{n}} página(s) en este equipo.',
  },
  'ocr.panel.doneVision': {
    fr: 'Texte lu par le modèle vision : {{n}} page(s).',
    en: 'Text read by the vision model: {{n}} page(s).',
    es: 'Texto leído por el modelo de visión: {{n}} página(s).',
  },
  'ocr.panel.failedPages': {
    fr: '{{n}} page(s) illisible(s) : {{pages}}.',
    en: '{{n}} unreadable page(s): {{pages}}.',
    es: '{{n}} página(s) ilegible(s): {{pages}}.',
  },
  'ocr.panel.missingPages': {
    fr: 'Pages qui manquent, faute de texte : {{pages}}.',
    en: 'Pages that are missing, for they have no text: {{pages}}.',
    es: 'Páginas que faltan por no tener texto: {{pages}}.',
  },
  'ocr.panel.othersReady': {
    fr: 'Les autres peuvent devenir des notes dès maintenant.',
    en: 'The others can become notes right now.',
    es: 'Las demás ya pueden convertirse en notas.',
  },
  'ocr.panel.noText': {
    fr: 'Aucun texte n’a pu être lu dans ce document.',
    en: 'No text could be read in this document.',
    es: 'No se pudo leer ningún texto en este documento.',
  },
} as const satisfies Texts;
