// What the page says while it starts, and when it cannot.

import type { Texts } from '#contract/texts/languages.ts';

export const BOOT_TEXTS = {
  'boot.error.title': {
    fr: 'ORVANE n’a pas pu démarrer',
    en: 'ORVANE could not start',
    es: 'ORVANE no pudo arrancar',
  },
  'boot.error.details': {
    fr: 'Étape : {{phase}}. Le détail ci-dessous est aussi dans la console (DevTools).',
    en: 'Stage: {{phase}}. The details below are also in the console (DevTools).',
    es: 'Etapa: {{phase}}. Los detalles también están en la consola (DevTools).',
  },
  'hostedConsent.indicator': {
    fr: 'Orvane IA active',
    en: 'Orvane AI is on',
    es: 'Orvane IA activa',
  },
  'hostedConsent.indicatorTip': {
    fr: 'Sans clé personnelle, tes demandes passent par Orvane IA. Clique pour gérer.',
    en: 'Without a key of your own, your requests go through Orvane AI. Click to manage.',
    es: 'Sin una clave propia, tus peticiones pasan por Orvane IA. Haz clic para gestionarlo.',
  },
  'semantic.firstBuild.toast': {
    fr: 'Index sémantique : {{count}} notes à indexer',
    en: 'Semantic index: {{count}} notes to index',
    es: 'Índice semántico: {{count}} notas por indexar',
  },
  'semantic.firstBuild.toastSub': {
    fr: 'Lance la construction depuis Réglages → Confidentialité (~{{minutes}} min).',
    en: 'Start the build from Settings → Privacy (~{{minutes}} min).',
    es: 'Inicia la construcción desde Ajustes → Privacidad (~{{minutes}} min).',
  },
} as const satisfies Texts;
