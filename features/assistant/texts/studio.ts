// The Studio: the pages and the code that Kivo made.

import type { Texts } from '#contract/texts/languages.ts';

export const STUDIO_TEXTS = {
  'kivoPages.frame': { fr: 'Page générée', en: 'Generated page', es: 'Página generada' },
  'kivoPages.artifacts': { fr: 'Mes pages', en: 'My pages', es: 'Mis páginas' },
  'kivoPages.rename': { fr: 'Renommer', en: 'Rename', es: 'Renombrar' },
  'kivoPages.renameTitle': { fr: 'Nom du fichier', en: 'File name', es: 'Nombre del archivo' },
  'kivoPages.slugPlaceholder': { fr: 'slug', en: 'slug', es: 'slug' },
  'kivoPages.export': { fr: 'Exporter…', en: 'Export…', es: 'Exportar…' },
  'kivoPages.copy': { fr: 'Copier', en: 'Copy', es: 'Copiar' },
  'kivoPages.saveCode': {
    fr: 'Sauver dans le vault',
    en: 'Save to my notes',
    es: 'Guardar en mis notas',
  },
  'kivoPages.saveFailed': { fr: 'Non enregistré', en: 'Not saved', es: 'Sin guardar' },
  'kivoPages.retry': { fr: 'Réessayer', en: 'Try again', es: 'Reintentar' },
  'kivoPages.savedAt': {
    fr: 'Enregistré · {{time}}',
    en: 'Saved · {{time}}',
    es: 'Guardado · {{time}}',
  },
  'kivoPages.explanation': { fr: 'Ce que ça fait :', en: 'What it does:', es: 'Qué hace:' },
  'kivoPages.sources': { fr: 'Sources :', en: 'Sources:', es: 'Fuentes:' },
  'kivoPages.open.failed': {
    fr: 'Impossible d’ouvrir « {{name}} ».',
    en: 'Could not open “{{name}}”.',
    es: 'No se pudo abrir «{{name}}».',
  },
  'kivoPages.revealed': { fr: 'Fichier révélé', en: 'File shown', es: 'Archivo mostrado' },
  'kivoPages.copied': { fr: 'Copié', en: 'Copied', es: 'Copiado' },
  'kivoPages.saved': { fr: 'Sauvegardé', en: 'Saved', es: 'Guardado' },
  'kivoPages.renameInvalid': {
    fr: 'Ce nom ne convient pas — minuscules, chiffres et tirets.',
    en: 'This name does not fit — lower case, digits and dashes.',
    es: 'Este nombre no sirve: minúsculas, cifras y guiones.',
  },
  'kivoPages.renameTaken': {
    fr: 'Une page porte déjà ce nom.',
    en: 'A page already has this name.',
    es: 'Ya hay una página con este nombre.',
  },
  'kivoPages.renameFailed': {
    fr: 'Impossible de renommer.',
    en: 'Could not rename it.',
    es: 'No se pudo renombrar.',
  },
  'kivoPages.deleteTitle': {
    fr: 'Supprimer cette page ?',
    en: 'Delete this page?',
    es: '¿Eliminar esta página?',
  },
  'kivoPages.deleteBody': {
    fr: "« {{name}} » sera retirée de tes pages. Aucune note du vault n'est touchée.",
    en: '“{{name}}” will be removed from your pages. None of your notes is touched.',
    es: '«{{name}}» se quitará de tus páginas. No se toca ninguna de tus notas.',
  },
  'kivoPages.delete': { fr: 'Supprimer', en: 'Delete', es: 'Eliminar' },
  'kivoPages.deleteFailed': {
    fr: 'Impossible de supprimer.',
    en: 'Could not delete it.',
    es: 'No se pudo eliminar.',
  },
  'kivoPages.list.stale': {
    fr: "La liste de tes pages n'a pas pu être actualisée — dernière liste connue.",
    en: 'The list of your pages could not be refreshed — this is the last one known.',
    es: 'No se pudo actualizar la lista de tus páginas: esta es la última conocida.',
  },
  'kivoPages.list.unavailable': {
    fr: 'Tes pages sont indisponibles pour le moment.',
    en: 'Your pages are not available right now.',
    es: 'Tus páginas no están disponibles por ahora.',
  },
  'kivoPages.noArtifacts': {
    fr: 'Aucune page sauvegardée',
    en: 'No saved page',
    es: 'Ninguna página guardada',
  },
  'kivoPages.empty.explain': {
    fr: 'Kivo transforme une demande ancrée dans ton coffre en page réutilisable, rangée ici.',
    en: 'Kivo turns a request about your universe into a page to use again, kept here.',
    es: 'Kivo convierte una petición sobre tu universo en una página reutilizable, guardada aquí.',
  },
  'kivoPages.empty.create': {
    fr: 'Créer avec Kivo',
    en: 'Create with Kivo',
    es: 'Crear con Kivo',
  },
  'kivoPages.kind.page': { fr: 'page', en: 'page', es: 'página' },
  'kivoPages.kind.code': { fr: 'script', en: 'script', es: 'script' },
  'kivoPages.actions': { fr: 'Actions', en: 'Actions', es: 'Acciones' },
} as const satisfies Texts;
