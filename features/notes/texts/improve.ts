// The panel that rewrites a passage with a model.

import type { Texts } from '#contract/texts/languages.ts';

export const IMPROVE_TEXTS = {
  'improve.title': { fr: 'Améliorer avec l’IA', en: 'Improve with AI', es: 'Mejorar con IA' },
  'improve.scope.selection': { fr: 'sélection', en: 'selection', es: 'selección' },
  'improve.scope.note': { fr: 'corps de la note', en: 'note body', es: 'cuerpo de la nota' },

  'improve.intent.clarify': { fr: 'Clarifier', en: 'Clarify', es: 'Aclarar' },
  'improve.intent.shorten': { fr: 'Raccourcir', en: 'Shorten', es: 'Acortar' },
  'improve.intent.expand': { fr: 'Développer', en: 'Expand', es: 'Ampliar' },
  'improve.intent.fix': { fr: 'Corriger', en: 'Fix', es: 'Corregir' },
  'improve.intent.tonePro': { fr: 'Ton pro', en: 'Pro tone', es: 'Tono profesional' },
  'improve.intent.translate': {
    fr: 'Traduire en {{lang}}',
    en: 'Translate to {{lang}}',
    es: 'Traducir al {{lang}}',
  },

  'improve.custom.label': {
    fr: 'Consigne de réécriture',
    en: 'Rewriting instruction',
    es: 'Instrucción de reescritura',
  },
  'improve.custom.placeholder': {
    fr: 'Rends ce passage plus concret en conservant les citations',
    en: 'Make this passage more concrete and keep the quotes',
    es: 'Haz este pasaje más concreto y conserva las citas',
  },
  'improve.custom.hint': {
    fr: 'Entrée pour une nouvelle ligne, {{mod}}Entrée pour proposer',
    en: 'Enter for a new line, {{mod}}Enter to propose',
    es: 'Intro para una línea nueva, {{mod}}Intro para proponer',
  },
  'improve.custom.generate': { fr: 'Proposer', en: 'Propose', es: 'Proponer' },

  'improve.stop': { fr: 'Arrêter', en: 'Stop', es: 'Detener' },
  'improve.retry': { fr: 'Réessayer', en: 'Try again', es: 'Reintentar' },
  'improve.reject': { fr: 'Abandonner', en: 'Discard', es: 'Descartar' },
  'improve.accept': { fr: 'Accepter', en: 'Accept', es: 'Aceptar' },
  'improve.applied': {
    fr: 'Réécriture appliquée — {{mod}}Z pour annuler.',
    en: 'Rewrite applied — {{mod}}Z to undo.',
    es: 'Reescritura aplicada — {{mod}}Z para deshacer.',
  },

  'improve.status.pick': {
    fr: 'Choisis une commande ou écris une consigne. Rien n’est écrit avant Accepter.',
    en: 'Choose a command or write an instruction. Nothing is written before Accept.',
    es: 'Elige un comando o escribe una instrucción. No se escribe nada antes de Aceptar.',
  },
  'improve.status.emptyTarget': {
    fr: 'Rien à améliorer ici : le texte visé est vide.',
    en: 'Nothing to improve here: the target text is empty.',
    es: 'Nada que mejorar aquí: el texto está vacío.',
  },
  'improve.status.tooLong': {
    fr: '{{n}} caractères, au-delà de la limite de {{max}}. Sélectionne un passage plus court.',
    en: '{{n}} characters, past the {{max}} limit. Select a shorter passage.',
    es: '{{n}} caracteres, por encima del límite de {{max}}. Selecciona un pasaje más corto.',
  },
  'improve.status.streaming': {
    fr: 'Le modèle réécrit…',
    en: 'The model is rewriting…',
    es: 'El modelo está reescribiendo…',
  },
  'improve.status.outputTooLong': {
    fr: 'Réponse trop longue. Rien ne sera appliqué ; réessayez sur un passage plus court.',
    en: 'The answer is too long. Nothing will be applied; try a shorter passage.',
    es: 'Respuesta demasiado larga. No se aplicará nada; prueba con un pasaje más corto.',
  },
  'improve.status.empty': {
    fr: 'Le modèle n’a rien renvoyé. Réessaie.',
    en: 'The model returned nothing. Try again.',
    es: 'El modelo no devolvió nada. Inténtalo de nuevo.',
  },
  'improve.status.voiceFlagged': {
    fr: 'Certaines tournures restent à relire. Le texte n’a pas été modifié automatiquement.',
    en: 'Some phrases are worth another look. The text was not changed on its own.',
    es: 'Algunas expresiones merecen una revisión. El texto no se modificó automáticamente.',
  },
  'improve.status.ready': {
    fr: '{{removed}} mots retirés, {{added}} ajoutés',
    en: '{{removed}} words removed, {{added}} added',
    es: '{{removed}} palabras eliminadas, {{added}} añadidas',
  },
  'improve.status.stoppedReady': {
    fr: 'Modèle arrêté : {{removed}} mots retirés, {{added}} ajoutés dans la partie reçue.',
    en: 'Model stopped: {{removed}} words removed, {{added}} added in the part received.',
    es: 'Modelo detenido: {{removed}} palabras eliminadas, {{added}} añadidas en la parte recibida.',
  },
  'improve.status.stopped': {
    fr: 'Modèle arrêté, aucun texte reçu.',
    en: 'Model stopped, no text received.',
    es: 'Modelo detenido, sin texto recibido.',
  },
  'improve.status.identical': {
    fr: 'La proposition est identique à la source — rien à appliquer.',
    en: 'The proposal is identical to the source — nothing to apply.',
    es: 'La propuesta es idéntica al original: nada que aplicar.',
  },
  'improve.status.moved': {
    fr: 'Le document a changé depuis l’ouverture : la proposition ne sait plus où se poser. Relance-la sur la nouvelle sélection.',
    en: 'The document changed since this opened: the proposal no longer knows where to land. Run it again on the new selection.',
    es: 'El documento cambió desde que se abrió: la propuesta ya no sabe dónde colocarse. Ejecútala de nuevo sobre la nueva selección.',
  },
} as const satisfies Texts;
