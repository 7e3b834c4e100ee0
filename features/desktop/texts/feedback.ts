// The form by which people write to the maker.

import type { Texts } from '#contract/texts/languages.ts';

export const FEEDBACK_TEXTS = {
  'feedback.intro': {
    fr: 'Un bug, une idée ? Deux lignes suffisent : elles vont droit au développeur.',
    en: 'A bug, an idea? Two lines is enough — it goes straight to the developer.',
    es: '¿Un error, una idea? Bastan dos líneas: llegan directamente al desarrollador.',
  },
  'feedback.type': { fr: 'Genre de retour', en: 'Kind of feedback', es: 'Tipo de comentario' },
  'feedback.type.bug': { fr: 'Bug', en: 'Bug', es: 'Error' },
  'feedback.type.idea': { fr: 'Idée', en: 'Idea', es: 'Idea' },
  'feedback.type.other': { fr: 'Autre', en: 'Other', es: 'Otro' },
  'feedback.message.placeholder': {
    fr: 'Décris le problème ou l’idée…',
    en: 'Describe the problem or the idea…',
    es: 'Describe el problema o la idea…',
  },
  'feedback.email.placeholder': {
    fr: 'E-mail (facultatif, pour te répondre)',
    en: 'Email (optional, so we can reply)',
    es: 'Correo (opcional, para responderte)',
  },
  'feedback.screenshot.label': {
    fr: 'Joindre une capture de l’écran',
    en: 'Attach a screenshot',
    es: 'Adjuntar una captura de pantalla',
  },
  'feedback.screenshot.warning': {
    fr: 'Elle peut contenir le texte de tes notes. Décoche si besoin.',
    en: "It may show the text of your notes. Untick the box if you'd rather not.",
    es: 'Puede contener el texto de tus notas. Desmárcala si hace falta.',
  },
  'feedback.screenshot.preview': {
    fr: 'Aperçu de la capture jointe',
    en: 'Preview of the attached screenshot',
    es: 'Vista previa de la captura adjunta',
  },
  'feedback.screenshot.retake': {
    fr: 'Reprendre la capture',
    en: 'Take it again',
    es: 'Repetir la captura',
  },
  'feedback.screenshot.capturing': {
    fr: 'Capture en cours…',
    en: 'Taking the screenshot…',
    es: 'Capturando…',
  },
  'feedback.screenshot.error': {
    fr: 'Capture impossible. Réessaie ou décoche la case pour envoyer sans image.',
    en: 'The screenshot failed. Try again, or untick the box to send without one.',
    es: 'No se pudo capturar. Inténtalo de nuevo o desmarca la casilla para enviar sin imagen.',
  },
  'feedback.screenshot.unavailable': {
    fr: 'La capture est indisponible. Tu peux envoyer ton retour sans image.',
    en: 'Screenshots are not available. You can send your feedback without one.',
    es: 'La captura no está disponible. Puedes enviar tu comentario sin imagen.',
  },
  'feedback.privacy': {
    fr: 'Ton retour et la capture choisie sont envoyés au support via Discord.',
    en: 'Your feedback and selected screenshot are sent to support through Discord.',
    es: 'Tu comentario y la captura elegida se envían al soporte a través de Discord.',
  },
  'feedback.send': { fr: 'Envoyer', en: 'Send', es: 'Enviar' },
  'feedback.sending': { fr: 'Envoi…', en: 'Sending…', es: 'Enviando…' },
  'feedback.error.empty': {
    fr: 'Écris d’abord un message',
    en: 'Write a message first',
    es: 'Escribe primero un mensaje',
  },
  'feedback.toast.success': {
    fr: 'Merci pour ton retour !',
    en: 'Thanks for your feedback!',
    es: '¡Gracias por tu comentario!',
  },
  'feedback.toast.error': {
    fr: 'Envoi impossible — réessaie plus tard',
    en: "Couldn't send — try again later",
    es: 'No se pudo enviar: inténtalo más tarde',
  },
  'cmdk.feedback.title': {
    fr: 'Envoyer un retour',
    en: 'Send feedback',
    es: 'Enviar un comentario',
  },
} as const satisfies Texts;
