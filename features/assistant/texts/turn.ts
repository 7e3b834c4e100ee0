// What a turn itself says.

import type { Texts } from '#contract/texts/languages.ts';

export const TURN_TEXTS = {
  'kivoChat.noteContext.unavailable': {
    fr: 'Cette note n’est plus accessible dans ce coffre. Retire son contexte pour continuer dans le coffre.',
    en: 'This note can no longer be reached in this universe. Remove it from the conversation to go on with the universe.',
    es: 'Ya no se puede acceder a esta nota en este universo. Quita su contexto para seguir con el universo.',
  },
  'kivoChat.noAnswer': {
    fr: 'Le modèle n’a rien écrit qui se lise. Réessaie, ou choisis un autre modèle.',
    en: 'The model wrote nothing that can be read. Try again, or choose another model.',
    es: 'El modelo no escribió nada legible. Inténtalo de nuevo o elige otro modelo.',
  },
  'kivoChat.nothingWritten': {
    fr: 'Rien n’a été écrit dans tes notes, et aucun changement n’attend ton accord. Redemande-le, ou choisis un autre modèle.',
    en: 'Nothing was written in your notes, and no change is waiting for your yes. Ask again, or choose another model.',
    es: 'No se ha escrito nada en tus notas y ningún cambio espera tu aprobación. Vuelve a pedirlo o elige otro modelo.',
  },
  'kivoChat.nothingFromWeb': {
    fr: 'Rien n’a pu être lu sur le web : cette réponse n’en vient pas.',
    en: 'Nothing could be read on the web: this answer does not come from there.',
    es: 'No se pudo leer nada en la web: esta respuesta no viene de ahí.',
  },
  'kivoChat.artifact.invalidPage': {
    fr: 'Le modèle n’a pas rendu une page sûre et complète : rien n’a été montré ni enregistré. Réessaie, ou choisis un autre modèle.',
    en: 'The model gave no safe, complete page: nothing was shown or saved. Try again, or choose another model.',
    es: 'El modelo no devolvió una página segura y completa: no se mostró ni se guardó nada. Inténtalo de nuevo o elige otro modelo.',
  },
  'kivoChat.artifact.noCode': {
    fr: 'Le modèle n’a écrit aucun code. Réessaie, ou choisis un autre modèle.',
    en: 'The model wrote no code. Try again, or choose another model.',
    es: 'El modelo no escribió ningún código. Inténtalo de nuevo o elige otro modelo.',
  },
  'kivoChat.command.page': {
    fr: 'crée une page : {{request}}',
    en: 'create a page: {{request}}',
    es: 'crea una página: {{request}}',
  },
  'kivoChat.command.code': {
    fr: 'écris un script : {{request}}',
    en: 'write a script: {{request}}',
    es: 'escribe un script: {{request}}',
  },
  'kivoChat.artifact.noRequest': {
    fr: 'Dis ce que tu veux : par exemple « /page le sommeil et la mémoire », ou « /code compte mes notes ».',
    en: 'Say what you want: for example “/page sleep and memory”, or “/code count my notes”.',
    es: 'Di qué quieres: por ejemplo «/page el sueño y la memoria» o «/code cuenta mis notas».',
  },
} as const satisfies Texts;
