// What the page of a published site says itself.

import type { Texts } from '#contract/texts/languages.ts';

export const WEB_READER_TEXTS = {
  'webReader.loadFailed': {
    fr: 'Ce site Orvane n’a pas pu être chargé.',
    en: 'This Orvane site could not be loaded.',
    es: 'No se ha podido cargar este sitio Orvane.',
  },
  'webReader.tree': { fr: 'Arborescence', en: 'File tree', es: 'Árbol de notas' },
  'webReader.readOnly': { fr: 'Lecture seule', en: 'Read-only', es: 'Solo lectura' },
  'webReader.search.placeholder': {
    fr: 'Rechercher dans les notes…',
    en: 'Search notes…',
    es: 'Buscar en las notas…',
  },
  'webReader.search.aria': {
    fr: 'Rechercher dans les notes publiées',
    en: 'Search the published notes',
    es: 'Buscar en las notas publicadas',
  },
  'webReader.search.empty': { fr: 'Aucun résultat', en: 'No results', es: 'Sin resultados' },
  'webReader.search.partial': {
    fr: 'Résultats partiels : contenu des notes en cours de chargement ({{loaded}}/{{total}})',
    en: 'Partial results: note texts are still loading ({{loaded}}/{{total}})',
    es: 'Resultados parciales: el texto de las notas aún se está cargando ({{loaded}}/{{total}})',
  },
  'webReader.search.unreadable.one': {
    fr: '{{n}} note n’a pas pu être lue : son contenu n’est pas cherché.',
    en: '{{n}} note could not be read: its text is not searched.',
    es: 'No se ha podido leer {{n}} nota: no se busca en su texto.',
  },
  'webReader.search.unreadable.many': {
    fr: '{{n}} notes n’ont pas pu être lues : leur contenu n’est pas cherché.',
    en: '{{n}} notes could not be read: their text is not searched.',
    es: 'No se han podido leer {{n}} notas: no se busca en su texto.',
  },
  'webReader.search.retry': { fr: 'Réessayer', en: 'Try again', es: 'Reintentar' },
  'webReader.view.graph': { fr: 'Graphe 3D', en: '3D graph', es: 'Grafo 3D' },
  'webReader.view.read': { fr: 'Lecture', en: 'Reading', es: 'Lectura' },
  'webReader.graph.loading': {
    fr: 'Préparation du graphe 3D…',
    en: 'Preparing the 3D graph…',
    es: 'Preparando el grafo 3D…',
  },
  'webReader.graph.unavailable': {
    fr: 'Graphe 3D indisponible',
    en: '3D graph unavailable',
    es: 'Grafo 3D no disponible',
  },
  'webReader.graph.unavailableHint': {
    fr: 'Graphe 3D indisponible : ce navigateur ne fournit pas WebGL. La lecture, l’arborescence et la recherche restent disponibles.',
    en: '3D graph unavailable: this browser has no WebGL. Reading, the file tree and search still work.',
    es: 'Grafo 3D no disponible: este navegador no tiene WebGL. La lectura, el árbol y la búsqueda siguen funcionando.',
  },
  'webReader.quizAnswers': { fr: 'Réponses', en: 'Answers', es: 'Respuestas' },
  'webReader.copy': {
    fr: 'Copier le lien de la note',
    en: 'Copy the note link',
    es: 'Copiar el enlace de la nota',
  },
  'webReader.copied': { fr: 'Lien copié', en: 'Link copied', es: 'Enlace copiado' },
  'webReader.theme': { fr: 'Changer de thème', en: 'Switch theme', es: 'Cambiar de tema' },
  'bottombar.nodes': { fr: 'notes', en: 'notes', es: 'notas' },
  'bottombar.edges': { fr: 'liens', en: 'links', es: 'enlaces' },
} as const satisfies Texts;
