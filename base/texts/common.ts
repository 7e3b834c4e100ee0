// Words that every surface shares.

import type { Texts } from '#contract/texts/languages.ts';

export const COMMON_TEXTS = {
  /** How far a language can be relied on; no screen shows it. */
  __status: {
    fr: 'source de vérité — fr.json fait foi',
    en: 'Traduction machine — à relire (English UI cleanup, 2026-10-29)',
    es: 'Traduction machine — à relire (English UI cleanup, 2026-10-29)',
  },
  'common.close': { fr: 'Fermer', en: 'Close', es: 'Cerrar' },
  'common.closeNamed': { fr: 'Fermer {{name}}', en: 'Close {{name}}', es: 'Cerrar {{name}}' },
  'common.closeEsc': { fr: 'Fermer (Esc)', en: 'Close (Esc)', es: 'Cerrar (Esc)' },
  'common.cancel': { fr: 'Annuler', en: 'Cancel', es: 'Cancelar' },
  'common.ok': { fr: 'OK', en: 'OK', es: 'Aceptar' },
  'common.retry': { fr: 'Réessayer', en: 'Try again', es: 'Reintentar' },
  'common.open': { fr: 'Ouvrir', en: 'Open', es: 'Abrir' },

  'lang.name.fr': { fr: 'français', en: 'French', es: 'francés' },
  'lang.name.en': { fr: 'anglais', en: 'English', es: 'inglés' },
  'lang.name.es': { fr: 'espagnol', en: 'Spanish', es: 'español' },

  'llmRetry.title': {
    fr: 'Réponse produite par {{model}}',
    en: 'Answer produced by {{model}}',
    es: 'Respuesta producida por {{model}}',
  },
  'llmRetry.sub': {
    fr: '{{from}} a épuisé son budget de réponse en raisonnant sans rien écrire — un modèle sans raisonnement a repris.',
    en: '{{from}} spent its whole output budget reasoning without writing anything — a non-reasoning model took over.',
    es: '{{from}} agotó su presupuesto de respuesta razonando sin escribir nada: un modelo sin razonamiento tomó el relevo.',
  },

  'time.now': { fr: "à l'instant", en: 'just now', es: 'ahora mismo' },
  'time.min': { fr: 'il y a {{n}} min', en: '{{n}} min ago', es: 'hace {{n}} min' },
  'time.hours': { fr: 'il y a {{n}}h', en: '{{n}}h ago', es: 'hace {{n}} h' },
  'time.days': { fr: 'il y a {{n}}j', en: '{{n}}d ago', es: 'hace {{n}} d' },
  'time.older': { fr: '> 30j', en: '> 30d', es: '> 30 d' },

  'ui.copy': { fr: 'Copier', en: 'Copy', es: 'Copiar' },
  'ui.copied': { fr: 'Copié ✓', en: 'Copied ✓', es: 'Copiado ✓' },
  'ui.copyFailed': { fr: 'Copie impossible', en: 'Couldn’t copy', es: 'No se pudo copiar' },
  'ui.copyQuote': { fr: 'Copier la citation', en: 'Copy quote', es: 'Copiar la cita' },
  'ui.copyReply': { fr: 'Copier la réponse', en: 'Copy reply', es: 'Copiar la respuesta' },
  'ui.undo': { fr: 'Annuler', en: 'Undo', es: 'Deshacer' },
  'ui.underWay': { fr: 'Encore un instant…', en: 'One moment…', es: 'Un momento…' },
  'ui.undone': { fr: 'Annulé', en: 'Undone', es: 'Deshecho' },
  'ui.undoFailed': {
    fr: 'Impossible d’annuler',
    en: 'Couldn’t undo',
    es: 'No se pudo deshacer',
  },
  'ui.trashed': {
    fr: '« {{name}} » mise à la corbeille',
    en: '“{{name}}” moved to the bin',
    es: '«{{name}}» movida a la papelera',
  },
  'ui.trashedMany': {
    fr: '{{n}} éléments mis à la corbeille',
    en: '{{n}} items moved to the bin',
    es: '{{n}} elementos movidos a la papelera',
  },
  'ui.moved': {
    fr: '« {{name}} » déplacé dans {{dir}}',
    en: '“{{name}}” moved to {{dir}}',
    es: '«{{name}}» movido a {{dir}}',
  },
  'ui.movedMany': {
    fr: '{{n}} éléments déplacés dans {{dir}}',
    en: '{{n}} items moved to {{dir}}',
    es: '{{n}} elementos movidos a {{dir}}',
  },
  'ui.scrollBottom': { fr: 'Aller en bas', en: 'Jump to bottom', es: 'Ir al final' },
  'ui.newMessage': { fr: 'Nouveau message', en: 'New message', es: 'Mensaje nuevo' },
  'ui.resize': {
    fr: 'Redimensionner · double-clic : taille d’origine',
    en: 'Resize · double-click: reset',
    es: 'Redimensionar · doble clic: tamaño original',
  },
  'ui.linkPreview.label': {
    fr: 'Aperçu de {{name}}',
    en: 'Preview of {{name}}',
    es: 'Vista previa de {{name}}',
  },
  'ui.linkPreview.missing': {
    fr: 'Note introuvable : {{name}}',
    en: 'Note not found: {{name}}',
    es: 'Nota no encontrada: {{name}}',
  },
} as const satisfies Texts;
