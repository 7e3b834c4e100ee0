// Kivo in the universe.

import type { Texts } from '#contract/texts/languages.ts';

export const GRAPH_PANEL_TEXTS = {
  'kivo.action.analyzeNode': {
    fr: 'Analyser le nœud',
    en: 'Analyze Node',
    es: 'Analizar la nota',
  },
  'kivo.action.analyze': { fr: 'Analyser', en: 'Analyze', es: 'Analizar' },
  'kivo.action.missingLinksFull': {
    fr: 'Trouver les liens manquants',
    en: 'Find Missing Links',
    es: 'Encontrar los enlaces que faltan',
  },
  'kivo.action.missingLinks': {
    fr: 'Liens manquants',
    en: 'Missing Links',
    es: 'Enlaces que faltan',
  },
  'kivo.action.suggestNodes': {
    fr: 'Suggérer des nœuds',
    en: 'Suggest Nodes',
    es: 'Sugerir notas',
  },
  'kivo.action.analyzeCluster': {
    fr: 'Analyser le cluster',
    en: 'Analyze Cluster',
    es: 'Analizar el clúster',
  },
  'kivo.action.analyzeVault': {
    fr: 'Analyser le vault',
    en: 'Analyze Vault',
    es: 'Analizar el universo',
  },
  'kivo.action.findOrphans': {
    fr: 'Trouver les orphelins',
    en: 'Find Orphans',
    es: 'Encontrar notas sueltas',
  },
  'kivo.action.discoverTrends': {
    fr: 'Découvrir les tendances',
    en: 'Discover Trends',
    es: 'Descubrir tendencias',
  },
  'kivo.action.checkStructure': {
    fr: 'Vérifier la structure',
    en: 'Check Structure',
    es: 'Revisar la estructura',
  },
  'kivo.kbd.ask': { fr: 'demander', en: 'ask', es: 'preguntar' },
  'kivo.submit': { fr: 'Envoyer', en: 'Send', es: 'Enviar' },
  'kivo.input.placeholder': {
    fr: 'Interroge Kivo sur ce nœud…',
    en: 'Ask Kivo about this node…',
    es: 'Pregunta a Kivo por esta nota…',
  },
  'kivo.input.placeholderVault': {
    fr: 'Interroge Kivo sur le vault…',
    en: 'Ask Kivo about the vault…',
    es: 'Pregunta a Kivo por el universo…',
  },
  'kivo.status.thinking': {
    fr: 'Kivo réfléchit',
    en: 'Kivo is thinking',
    es: 'Kivo está pensando',
  },
  'kivo.error.requestFailed': {
    fr: 'La requête a échoué',
    en: 'Request failed',
    es: 'La petición ha fallado',
  },
  'kivo.section.summary': { fr: 'Résumé', en: 'Summary', es: 'Resumen' },
  'kivo.section.insights': { fr: 'Observations', en: 'Insights', es: 'Observaciones' },
  'kivo.section.actions': { fr: 'Actions', en: 'Actions', es: 'Acciones' },
  'kivo.section.ghostNodes': { fr: 'Nœuds fantômes', en: 'Ghost Nodes', es: 'Nodos fantasma' },
  'kivo.section.suggestedLinks': {
    fr: 'Liens suggérés',
    en: 'Suggested Links',
    es: 'Enlaces sugeridos',
  },
  'kivo.keyHelp.title': {
    fr: 'Clé API manquante',
    en: 'Missing API key',
    es: 'Falta la clave API',
  },
  'kivo.keyHelp.body': {
    fr: "Ask ORVANE utilise la clé API et le tier de raisonnement définis dans les Réglages. Ajoute une clé pour activer l'analyse.",
    en: 'Ask ORVANE uses the API key and reasoning tier set in Settings. Add a key to enable analysis.',
    es: 'Ask ORVANE usa la clave API y el nivel de razonamiento definidos en los Ajustes. Añade una clave para activar el análisis.',
  },
  'kivo.keyHelp.openSettings': {
    fr: 'Ouvrir les Réglages',
    en: 'Open Settings',
    es: 'Abrir los Ajustes',
  },
  'kivo.keyHelp.retry': { fr: 'Réessayer', en: 'Retry', es: 'Reintentar' },
  'kivoPages.created': {
    fr: 'Page générée — affichée dans le Studio.',
    en: 'Page generated — shown in the Studio.',
    es: 'Página generada: se muestra en el Studio.',
  },
  'kivoPages.failed': {
    fr: 'Impossible de générer la page.',
    en: 'Could not generate the page.',
    es: 'No se pudo generar la página.',
  },
  'kivoPages.pickStyle': { fr: 'Choisis un style', en: 'Pick a style', es: 'Elige un estilo' },
  'kivoPages.variant.editorial': { fr: 'Éditorial', en: 'Editorial', es: 'Editorial' },
  'kivoPages.variant.minimal': { fr: 'Minimal', en: 'Minimal', es: 'Minimal' },
  'kivoPages.variant.dark': { fr: 'Sombre', en: 'Dark', es: 'Oscuro' },
  'kivoPages.styleNotKept': {
    fr: 'Ce style n’a pas pu être retenu : il te sera redemandé à la prochaine page.',
    en: 'This style could not be remembered: you will be asked again for the next page.',
    es: 'No se pudo recordar este estilo: se te volverá a preguntar en la próxima página.',
  },
  'kivoCode.title': { fr: 'Script Kivo', en: 'Kivo Script', es: 'Script de Kivo' },
  'kivoCode.created': {
    fr: 'Code généré — affiché dans le Studio.',
    en: 'Code generated — shown in the Studio.',
    es: 'Código generado: se muestra en el Studio.',
  },
  'kivoCode.failed': {
    fr: 'Impossible de générer le code.',
    en: 'Could not generate the code.',
    es: 'No se pudo generar el código.',
  },
} as const satisfies Texts;
