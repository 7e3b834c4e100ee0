// The objectives of the day.

import type { Texts } from '#contract/texts/languages.ts';

export const DAILY_OBJ_TEXTS = {
  'dailyObj.errorTitle': {
    fr: 'Objectifs du jour indisponibles',
    en: 'Today’s objectives are unavailable',
    es: 'Los objetivos de hoy no están disponibles',
  },
  'dailyObj.unavailable': {
    fr: 'Kivo n’a pas pu les préparer. Vérifie ta connexion ou le modèle dans Réglages.',
    en: 'Kivo couldn’t prepare them. Check your connection, or the model in Settings.',
    es: 'Kivo no pudo prepararlos. Revisa tu conexión o el modelo en Ajustes.',
  },
  'dailyObj.doneMeta': {
    fr: 'Objectif · {{path}}',
    en: 'Objective · {{path}}',
    es: 'Objetivo · {{path}}',
  },
} as const satisfies Texts;
