// What a turn itself says.

import type { Texts } from '#contract/texts/languages.ts';

export const TURN_TEXTS = {
  'kivoChat.noteContext.unavailable': {
    fr: 'Cette note n’est plus accessible dans ce coffre. Retirez son contexte pour continuer dans le coffre.',
    en: 'This note can no longer be reached in this vault. Remove it from the conversation to go on with the vault.',
    es: 'Ya no se puede acceder a esta nota en esta bóveda. Quita su contexto para seguir con la bóveda.',
  },
  'kivoChat.noAnswer': {
    fr: 'Le modèle n’a rien écrit qui se lise. Réessaie, ou choisis un autre modèle.',
    en: 'The model wrote nothing that can be read. Try again, or choose another model.',
    es: 'El modelo no escribió nada legible. Inténtalo de nuevo o elige otro modelo.',
  },
} as const satisfies Texts;
