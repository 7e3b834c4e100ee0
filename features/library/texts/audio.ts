// The player of recordings.

import type { Texts } from '#contract/texts/languages.ts';

export const AUDIO_TEXTS = {
  'audio.expand': { fr: 'Déplier', en: 'Expand', es: 'Desplegar' },
  'audio.playPause': {
    fr: 'Lecture / Pause',
    en: 'Play / Pause',
    es: 'Reproducir / Pausar',
  },
  'audio.speed': { fr: 'Vitesse', en: 'Speed', es: 'Velocidad' },
  'audio.position': { fr: 'Position', en: 'Position', es: 'Posición' },
  'audio.transcript.empty': {
    fr: 'Aucun transcript disponible.',
    en: 'No transcript available.',
    es: 'No hay transcripción disponible.',
  },
  'audio.error.notFound': {
    fr: 'Fichier introuvable',
    en: 'File not found',
    es: 'Archivo no encontrado',
  },
  'audio.error.playback': {
    fr: 'Erreur de lecture',
    en: 'Playback error',
    es: 'Error de reproducción',
  },
  'audio.error.error': { fr: 'Erreur', en: 'Error', es: 'Error' },
} as const satisfies Texts;
