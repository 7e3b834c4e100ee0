// The index of meanings, and what is remembered of the day.

import type { Texts } from '#contract/texts/languages.ts';

export const SETTINGS_SEARCH_TEXTS = {
  'settings.privacy.hotMemory': {
    fr: 'Mémoire de séance de Kivo',
    en: 'Kivo session memory',
    es: 'Memoria de sesión de Kivo',
  },
  'settings.privacy.hotMemoryDesc': {
    fr: 'Les échanges, notes et tensions du jour restent dans le contexte. Ils sont gardés sur cette machine et s’effacent après 12 h.',
    en: 'The exchanges, notes and tensions of the day stay in context. They are kept on this machine, and go after 12 h.',
    es: 'Los intercambios, notas y tensiones del día siguen en el contexto. Se guardan en esta máquina y se borran a las 12 h.',
  },
  'semantic.title': {
    fr: 'Liens de sens (expérimental)',
    en: 'Semantic connections (experimental)',
    es: 'Conexiones semánticas (experimental)',
  },
  'semantic.enableDesc': {
    fr: 'Trouve les notes par leur sens, même quand aucun mot n’est le même. Calculé sur ta machine, rien n’est envoyé.',
    en: 'Finds notes by their meaning, even when no word is the same. Computed on your machine, nothing is sent.',
    es: 'Encuentra notas por su sentido, aunque ninguna palabra coincida. Se calcula en tu máquina, no se envía nada.',
  },
  'semantic.status.modelMissing': {
    fr: 'Le modèle de recherche local manque sur cette machine : les notes se trouvent par leurs mots. Tout le reste fonctionne.',
    en: 'The local search model is missing on this machine: notes are found by their words. Everything else works.',
    es: 'Falta el modelo de búsqueda local en esta máquina: las notas se encuentran por sus palabras. Todo lo demás funciona.',
  },
  'semantic.status.unavailable': {
    fr: 'Index indisponible sur cette machine — Orvane fonctionne sans lui.',
    en: 'Index unavailable on this machine — Orvane keeps working without it.',
    es: 'Índice no disponible en esta máquina: Orvane sigue funcionando sin él.',
  },
  'semantic.status.building': {
    fr: 'Indexation… {{done}}/{{total}} notes',
    en: 'Indexing… {{done}}/{{total}} notes',
    es: 'Indexando… {{done}}/{{total}} notas',
  },
  'semantic.status.ready.one': {
    fr: '{{n}} note indexée · modèle {{model}}',
    en: '{{n}} note indexed · model {{model}}',
    es: '{{n}} nota indexada · modelo {{model}}',
  },
  'semantic.status.ready.many': {
    fr: '{{n}} notes indexées · modèle {{model}}',
    en: '{{n}} notes indexed · model {{model}}',
    es: '{{n}} notas indexadas · modelo {{model}}',
  },
  'semantic.status.empty': {
    fr: 'Index pas encore construit.',
    en: 'Index not built yet.',
    es: 'Índice aún no construido.',
  },
  'semantic.rebuild': {
    fr: 'Reconstruire l’index',
    en: 'Rebuild the index',
    es: 'Reconstruir el índice',
  },
  'semantic.rebuild.running': { fr: 'Indexation…', en: 'Indexing…', es: 'Indexando…' },
  'semantic.rebuild.confirmBig': {
    fr: 'Indexer {{count}} notes prendra environ {{minutes}} min. Ta machine peut ralentir pendant l’opération. Commencer maintenant ?',
    en: 'Indexing {{count}} notes will take about {{minutes}} min. Your machine may slow down during the operation. Start now?',
    es: 'Indexar {{count}} notas tardará unos {{minutes}} min. Tu máquina puede ir más lenta mientras tanto. ¿Empezar ahora?',
  },
  'semantic.rebuild.cancelled': {
    fr: 'Indexation non lancée.',
    en: 'Indexing not started.',
    es: 'Indexación no iniciada.',
  },
  'semantic.rebuild.done.one': {
    fr: 'Index reconstruit ({{n}} note).',
    en: 'Index rebuilt ({{n}} note).',
    es: 'Índice reconstruido ({{n}} nota).',
  },
  'semantic.rebuild.done.many': {
    fr: 'Index reconstruit ({{n}} notes).',
    en: 'Index rebuilt ({{n}} notes).',
    es: 'Índice reconstruido ({{n}} notas).',
  },
  'semantic.rebuild.failed': {
    fr: 'L’indexation a échoué — regarde l’état.',
    en: 'Indexing failed — check the status.',
    es: 'La indexación falló: mira el estado.',
  },
} as const satisfies Texts;
