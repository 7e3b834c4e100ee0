// What Kivo offers to remember of a conversation.

import type { Texts } from '#contract/texts/languages.ts';

export const MEMORY_TEXTS = {
  'kivoChat.memory.title': { fr: 'Mémoriser ?', en: 'Remember this?', es: '¿Recordar esto?' },
  'kivoChat.memory.kind.decision': { fr: 'Décision', en: 'Decision', es: 'Decisión' },
  'kivoChat.memory.kind.correction': { fr: 'Correction', en: 'Correction', es: 'Corrección' },
  'kivoChat.memory.kind.preference': { fr: 'Préférence', en: 'Preference', es: 'Preferencia' },
  'kivoChat.memory.kind.outcome': { fr: 'Résultat', en: 'Result', es: 'Resultado' },
  'kivoChat.memory.accept': { fr: 'Mémoriser', en: 'Remember', es: 'Recordar' },
  'kivoChat.memory.refuse': { fr: 'Non', en: 'No', es: 'No' },
  'kivoChat.memory.saved': { fr: 'Mémorisé.', en: 'Remembered.', es: 'Recordado.' },
  'kivoChat.memory.notSaved': {
    fr: 'Pas mémorisé : l’écriture a échoué. Réessaie quand le disque a de la place.',
    en: 'Not remembered: it could not be written. Try again once the disk has room.',
    es: 'No se ha recordado: no se ha podido escribir. Reinténtalo cuando haya espacio en el disco.',
  },
  'kivoChat.memory.supersedes': {
    fr: 'Remplace : {{previous}}',
    en: 'Replaces: {{previous}}',
    es: 'Sustituye a: {{previous}}',
  },
  'kivoChat.memory.outcomeOf': {
    fr: 'Résultat de : {{decision}}',
    en: 'Result of: {{decision}}',
    es: 'Resultado de: {{decision}}',
  },
  'kivoChat.memory.dismissed': {
    fr: 'Oublié — ne sera plus proposé.',
    en: 'Forgotten — it will not be offered again.',
    es: 'Olvidado: no se volverá a proponer.',
  },
} as const satisfies Texts;
