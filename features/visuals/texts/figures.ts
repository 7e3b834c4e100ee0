// Drawings as notes show them, and their frozen copies.

import type { Texts } from '#contract/texts/languages.ts';

/**
 * Gives the words around a drawing that already sits in a note: its actions, its warnings and
 * badges, the names of its kinds, its loading and failure states, and the outcome of freezing a
 * copy. As with the creation texts, each key leads to French, English and Spanish strings, and the
 * table is only data that callers read by key. No text here has a slot, so the strings can be
 * shown as they stand. Short labels often have a longer companion whose key ends in Hint.
 */
export const FIGURE_TEXTS = {
  'visuals.figure.actions': {
    fr: 'Actions du visuel',
    en: 'What to do with the drawing',
    es: 'Acciones del esquema',
  },
  'visuals.figure.collapse': { fr: 'Replier', en: 'Fold', es: 'Plegar' },
  'visuals.figure.expand': { fr: 'Déplier', en: 'Unfold', es: 'Desplegar' },
  'visuals.figure.open': { fr: 'Ouvrir la page', en: 'Open the page', es: 'Abrir la página' },
  'visuals.figure.asInline': { fr: 'Dans la phrase', en: 'In the sentence', es: 'En la frase' },
  'visuals.figure.asPage': {
    fr: 'Afficher comme page',
    en: 'Show as a page',
    es: 'Mostrar como página',
  },
  'visuals.figure.asBlock': {
    fr: 'Afficher en bloc',
    en: 'Show as a block',
    es: 'Mostrar en bloque',
  },
  'visuals.figure.edit': { fr: 'Modifier', en: 'Edit', es: 'Editar' },
  'visuals.figure.holes': { fr: 'Schéma à trous', en: 'With gaps', es: 'Con huecos' },
  'visuals.figure.holesOff': {
    fr: 'Schéma complet',
    en: 'Complete drawing',
    es: 'Esquema completo',
  },
  'visuals.figure.recall': {
    fr: 'Refais de mémoire',
    en: 'Redraw from memory',
    es: 'Rehazlo de memoria',
  },
  'visuals.figure.flashcards': {
    fr: 'Créer les flashcards',
    en: 'Create flashcards',
    es: 'Crear las tarjetas',
  },
  'visuals.figure.flashcardsHint': {
    fr: 'Une carte par libellé, dans tes flashcards ; la progression est stockée sur cet appareil',
    en: 'One card for each label, among your flashcards; your progress stays on this device',
    es: 'Una tarjeta por etiqueta, entre tus tarjetas; el progreso se guarda en este dispositivo',
  },
  'visuals.figure.snapshot': { fr: 'Figer une copie', en: 'Freeze a copy', es: 'Fijar una copia' },
  'visuals.figure.snapshotHint': {
    fr: 'Écrit une image figée de ce schéma, utilisée quand tu publies la note',
    en: 'Writes a frozen picture of this drawing, used when you publish the note',
    es: 'Escribe una imagen fija de este esquema, que se usa al publicar la nota',
  },
  'visuals.figure.regenerate': { fr: 'Régénérer', en: 'Regenerate', es: 'Regenerar' },
  'visuals.figure.reanchor': {
    fr: 'Marquer à jour',
    en: 'Mark as current',
    es: 'Marcar como actual',
  },
  'visuals.figure.delete': {
    fr: 'Supprimer ce visuel',
    en: 'Delete this drawing',
    es: 'Eliminar este esquema',
  },
  'visuals.stale.badge': { fr: 'Source modifiée', en: 'Source changed', es: 'Fuente modificada' },
  'visuals.stale.hint': {
    fr: "Le passage d'origine a changé depuis la création de ce visuel.",
    en: 'The original passage has changed since this drawing was made.',
    es: 'El pasaje original ha cambiado desde que se creó este esquema.',
  },
  'visuals.stale.regenerateHint': {
    fr: 'Générer un nouveau visuel à partir du texte actuel.',
    en: 'Make a new drawing from the text as it is now.',
    es: 'Generar un nuevo esquema a partir del texto actual.',
  },
  'visuals.stale.reanchorHint': {
    fr: 'Garder ce visuel tel quel et le rattacher au texte actuel.',
    en: 'Keep this drawing as it is, for the text as it is now.',
    es: 'Conservar este esquema tal cual y vincularlo al texto actual.',
  },
  'visuals.badge.sourceMissing': {
    fr: 'Source supprimée',
    en: 'Source deleted',
    es: 'Fuente eliminada',
  },
  'visuals.badge.sourceMissingHint': {
    fr: "La note d'origine de ce visuel n'existe plus.",
    en: 'The note that this drawing was made from is gone.',
    es: 'La nota original de este esquema ya no existe.',
  },
  'visuals.badge.kivo': {
    fr: 'Pointillé : ajouté par Kivo',
    en: 'Dashed: added by Kivo',
    es: 'Discontinuo: añadido por Kivo',
  },
  'visuals.badge.kivoHint': {
    fr: 'Ces éléments ne figurent pas dans le texte source.',
    en: 'These words are not in the source text.',
    es: 'Estos elementos no figuran en el texto de origen.',
  },
  'visuals.type.mindmap': { fr: 'Carte mentale', en: 'Mind map', es: 'Mapa mental' },
  'visuals.type.hierarchy': { fr: 'Hiérarchie', en: 'Hierarchy', es: 'Jerarquía' },
  'visuals.type.pipeline': { fr: 'Pipeline', en: 'Pipeline', es: 'Proceso' },
  'visuals.type.timeline': { fr: 'Chronologie', en: 'Timeline', es: 'Cronología' },
  'visuals.type.comparison': { fr: 'Comparaison', en: 'Comparison', es: 'Comparación' },
  'visuals.type.chart': { fr: 'Graphique', en: 'Chart', es: 'Gráfico' },
  'visuals.state.loading': {
    fr: 'Chargement du visuel…',
    en: 'Loading the drawing…',
    es: 'Cargando el esquema…',
  },
  'visuals.state.readFailed': {
    fr: 'Lecture du visuel impossible.',
    en: 'The drawing cannot be read.',
    es: 'No se puede leer el esquema.',
  },
  'visuals.state.renderFailed': {
    fr: 'Le dessin de ce visuel a échoué.',
    en: 'This drawing could not be drawn.',
    es: 'No se pudo dibujar este esquema.',
  },
  'visuals.state.invalidSpec': {
    fr: 'La spécification de ce visuel est invalide.',
    en: 'The specification of this drawing is invalid.',
    es: 'La especificación de este esquema no es válida.',
  },
  'visuals.state.unsupportedVersion': {
    fr: "Ce visuel vient d'une version plus récente d'Orvane : mets l'application à jour pour l'afficher.",
    en: 'This drawing comes from a newer version of Orvane: update the application to see it.',
    es: 'Este esquema viene de una versión más reciente de Orvane: actualiza la aplicación para verlo.',
  },
  'visuals.state.refMissing': {
    fr: "Visuel introuvable : sa note n'existe plus.",
    en: 'Drawing not found: its note is gone.',
    es: 'Esquema no encontrado: su nota ya no existe.',
  },
  'visuals.inline.promote': {
    fr: 'Trop grand pour la ligne · Afficher en bloc',
    en: 'Too large for the line · Show as a block',
    es: 'Demasiado grande para la línea · Mostrar en bloque',
  },
  'visuals.inline.promoteHint': {
    fr: "Ce visuel ne tient pas dans une phrase : l'afficher en bloc, sous le paragraphe.",
    en: 'This drawing does not fit into a sentence: show it as a block below the paragraph.',
    es: 'Este esquema no cabe en una frase: mostrarlo en bloque, bajo el párrafo.',
  },
  'visuals.snapshot.saved': {
    fr: 'Copie figée — utilisée quand tu publies la note',
    en: 'Copy frozen — used when you publish the note',
    es: 'Copia fijada — se usa al publicar la nota',
  },
  'visuals.snapshot.error.writeRefused': {
    fr: 'Écriture refusée par le garde-fou du vault : aucune copie écrite.',
    en: 'The vault’s safeguard refused the write: no copy was written.',
    es: 'La protección del vault rechazó la escritura: no se escribió ninguna copia.',
  },
  'visuals.snapshot.error.unavailable': {
    fr: "« Figer une copie » n'est pas disponible ici.",
    en: '“Freeze a copy” is not available here.',
    es: '«Fijar una copia» no está disponible aquí.',
  },
  'visuals.snapshot.error.notFound': {
    fr: 'Ce visuel est introuvable : aucune copie écrite.',
    en: 'This drawing cannot be found: no copy was written.',
    es: 'No se encuentra este esquema: no se escribió ninguna copia.',
  },
  'visuals.snapshot.error.readFailed': {
    fr: "Ce visuel n'a pas pu être lu : aucune copie écrite.",
    en: 'This drawing could not be read: no copy was written.',
    es: 'No se pudo leer este esquema: no se escribió ninguna copia.',
  },
  'visuals.snapshot.error.unsupportedVersion': {
    fr: "Ce visuel vient d'une version plus récente d'Orvane : mets l'application à jour pour le figer.",
    en: 'This drawing comes from a newer version of Orvane: update the application to freeze it.',
    es: 'Este esquema viene de una versión más reciente de Orvane: actualiza la aplicación para fijarlo.',
  },
  'visuals.snapshot.error.invalidSpec': {
    fr: 'La spécification de ce visuel est invalide : corrige-la avant de figer une copie.',
    en: 'The specification of this drawing is invalid: correct it before you freeze a copy.',
    es: 'La especificación de este esquema no es válida: corrígela antes de fijar una copia.',
  },
  'visuals.snapshot.error.renderFailed': {
    fr: "Ce schéma n'a pas pu être dessiné : aucune copie écrite.",
    en: 'This drawing could not be drawn: no copy was written.',
    es: 'No se pudo dibujar este esquema: no se escribió ninguna copia.',
  },
  'visuals.snapshot.error.tooLarge': {
    fr: 'Ce schéma est trop volumineux pour être figé.',
    en: 'This drawing is too large to be frozen.',
    es: 'Este esquema es demasiado grande para fijarlo.',
  },
  'visuals.snapshot.error.sanitizeRefused': {
    fr: "Le dessin n'a pas passé le contrôle de sécurité : aucune copie écrite.",
    en: 'The drawing did not pass the safety check: no copy was written.',
    es: 'El dibujo no pasó el control de seguridad: no se escribió ninguna copia.',
  },
  'visuals.snapshot.error.writeFailed': {
    fr: "La copie n'a pas pu être écrite.",
    en: 'The copy could not be written.',
    es: 'No se pudo escribir la copia.',
  },
  'visuals.snapshot.error.unknown': {
    fr: 'Une erreur est survenue : aucune copie écrite.',
    en: 'Something went wrong: no copy was written.',
    es: 'Se produjo un error: no se escribió ninguna copia.',
  },
} as const satisfies Texts;
