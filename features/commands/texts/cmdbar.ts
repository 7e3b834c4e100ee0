// The command bar itself; its rows have their texts in cmdk.ts.

import type { Texts } from '#contract/texts/languages.ts';

export const CMDBAR_TEXTS = {
  'cmdbar.placeholder': {
    fr: 'Chercher une note ou une commande…',
    en: 'Find a note or a command…',
    es: 'Buscar una nota o un comando…',
  },
  'cmdbar.aria.dialog': { fr: 'Barre de commandes', en: 'Command bar', es: 'Barra de comandos' },
  'cmdbar.aria.search': {
    fr: 'Rechercher une action ou une note',
    en: 'Search for an action or a note',
    es: 'Buscar una acción o una nota',
  },
  'cmdbar.section.recents': { fr: 'Récents', en: 'Recent', es: 'Recientes' },
  'cmdbar.empty': {
    fr: 'Aucun résultat — essaie autre chose',
    en: 'No result — try something else',
    es: 'Sin resultados: prueba otra cosa',
  },
  'cmdbar.byMeaning': {
    fr: 'Proche par le sens',
    en: 'Close in meaning',
    es: 'De sentido cercano',
  },
  'cmdbar.foot.nav': { fr: 'naviguer', en: 'navigate', es: 'navegar' },
  'cmdbar.foot.open': { fr: 'ouvrir', en: 'open', es: 'abrir' },
  'cmdbar.foot.close': { fr: 'fermer', en: 'close', es: 'cerrar' },
  'cmdbar.action.run': { fr: 'Exécuter', en: 'Run', es: 'Ejecutar' },
  'cmdbar.intent.pending': {
    fr: 'Classement de l’intention…',
    en: 'Working out what you mean…',
    es: 'Averiguando qué quieres…',
  },
  'cmdbar.intent.needsModel': {
    fr: 'Une synthèse demande un modèle d’IA',
    en: 'A synthesis needs an AI model',
    es: 'Una síntesis necesita un modelo de IA',
  },
  'cmdbar.intent.failed': {
    fr: 'Intention non classée — résultats ci-dessous',
    en: 'Couldn’t tell what you mean — results below',
    es: 'No se pudo saber qué quieres: resultados abajo',
  },
} as const satisfies Texts;
