// Making, mending and editing drawings.

import type { Texts } from '#contract/texts/languages.ts';

/**
 * Holds the words shown while a drawing is proposed, mended, inserted or edited, each under a flat
 * dotted key with a French, an English and a Spanish wording. Nothing runs here: code elsewhere
 * looks a key up, takes one language and fills in the double-brace slots. The middle part of a key
 * groups the texts by use, such as create, issue, error and editor. The satisfies clause checks
 * the table against Texts, while as const keeps the exact keys and strings in its type, so
 * renaming a key changes that type.
 */
export const CREATE_TEXTS = {
  'visuals.create.title': { fr: 'Visualiser', en: 'Visualise', es: 'Visualizar' },
  'visuals.create.scope.selection': { fr: 'sélection', en: 'selection', es: 'selección' },
  'visuals.create.scope.note': { fr: 'note entière', en: 'whole note', es: 'nota entera' },
  'visuals.create.scope.regenerate': { fr: 'régénération', en: 'regeneration', es: 'regeneración' },
  'visuals.create.loading': {
    fr: 'Kivo prépare des schémas à partir du texte…',
    en: 'Kivo is preparing drawings from the text…',
    es: 'Kivo prepara esquemas a partir del texto…',
  },
  'visuals.create.pick': {
    fr: "Choisis un schéma — rien n'est écrit avant « Insérer ».",
    en: 'Pick a drawing — nothing is written before “Insert”.',
    es: 'Elige un esquema — no se escribe nada antes de «Insertar».',
  },
  'visuals.create.partial': {
    fr: "Certains schémas n'ont pas pu être produits ; les autres restent utilisables.",
    en: 'Some drawings could not be made; the others can be used.',
    es: 'Algunos esquemas no se pudieron producir; los demás se pueden usar.',
  },
  'visuals.create.refining': {
    fr: 'Kivo corrige le schéma…',
    en: 'Kivo is mending the drawing…',
    es: 'Kivo corrige el esquema…',
  },
  'visuals.create.refined': {
    fr: "Schéma corrigé — tu peux l'insérer.",
    en: 'Drawing mended — you can insert it.',
    es: 'Esquema corregido — puedes insertarlo.',
  },
  'visuals.create.truncated': {
    fr: 'Texte long : seuls les {{n}} premiers caractères sont visualisés.',
    en: 'Long text: only the first {{n}} characters are drawn.',
    es: 'Texto largo: solo se visualizan los primeros {{n}} caracteres.',
  },
  'visuals.create.candidates': {
    fr: 'Schémas proposés',
    en: 'Proposed drawings',
    es: 'Esquemas propuestos',
  },
  'visuals.create.candidate': {
    fr: 'Schéma {{n}} sur {{total}} : {{type}}',
    en: 'Drawing {{n}} of {{total}}: {{type}}',
    es: 'Esquema {{n}} de {{total}}: {{type}}',
  },
  'visuals.create.invalidCandidate': {
    fr: 'Schéma inutilisable',
    en: 'Unusable drawing',
    es: 'Esquema inutilizable',
  },
  'visuals.create.fixable': { fr: 'À corriger', en: 'To mend', es: 'Por corregir' },
  'visuals.create.openSettings': {
    fr: 'Ouvrir les réglages',
    en: 'Open the settings',
    es: 'Abrir los ajustes',
  },
  'visuals.create.retry': { fr: 'Réessayer', en: 'Try again', es: 'Reintentar' },
  'visuals.create.insertPage': {
    fr: 'Insérer comme page',
    en: 'Insert as a page',
    es: 'Insertar como página',
  },
  'visuals.create.insertBlock': {
    fr: 'Insérer en bloc',
    en: 'Insert as a block',
    es: 'Insertar en bloque',
  },
  'visuals.create.replace': {
    fr: 'Remplacer ce visuel',
    en: 'Replace this drawing',
    es: 'Reemplazar este esquema',
  },
  'visuals.create.inserted': {
    fr: 'Visuel inséré — {{mod}}Z pour retirer la référence.',
    en: 'Drawing inserted — {{mod}}Z removes the reference.',
    es: 'Esquema insertado — {{mod}}Z para quitar la referencia.',
  },
  'visuals.create.replaced': {
    fr: 'Visuel remplacé.',
    en: 'Drawing replaced.',
    es: 'Esquema reemplazado.',
  },
  'visuals.create.reanchored': {
    fr: 'Visuel marqué à jour.',
    en: 'Drawing marked as current.',
    es: 'Esquema marcado como actual.',
  },
  'visuals.create.deleted': {
    fr: 'Visuel supprimé (corbeille).',
    en: 'Drawing deleted (trash).',
    es: 'Esquema eliminado (papelera).',
  },
  'visuals.create.reselect': {
    fr: 'Passage introuvable',
    en: 'Passage not found',
    es: 'Pasaje no encontrado',
  },
  'visuals.create.reselectSub': {
    fr: "Le texte d'origine a changé : sélectionne le passage à visualiser, puis clique sur Visualiser.",
    en: 'The original text has changed: select the passage, then click Visualise.',
    es: 'El texto original ha cambiado: selecciona el pasaje y haz clic en Visualizar.',
  },
  'visuals.inline.insert': {
    fr: 'Insérer dans la phrase',
    en: 'Insert in the sentence',
    es: 'Insertar en la frase',
  },
  'visuals.inline.insertTooBig': {
    fr: 'Ce schéma ne tient pas dans une phrase : insère-le en bloc ou comme page.',
    en: 'This drawing does not fit into a sentence: insert it as a block or as a page.',
    es: 'Este esquema no cabe en una frase: insértalo en bloque o como página.',
  },
  'visuals.inline.cannotPlace': {
    fr: 'Ce visuel ne peut pas être placé ici : il lui faut un paragraphe de texte juste avant, hors tableau et bloc de code.',
    en: 'This drawing cannot go there: it needs a paragraph of text right before it, outside tables and code.',
    es: 'Este esquema no puede ir aquí: necesita un párrafo de texto justo antes, fuera de tablas y bloques de código.',
  },
  'visuals.issue.json-invalid': {
    fr: 'Le JSON est invalide.',
    en: 'The JSON is invalid.',
    es: 'El JSON no es válido.',
  },
  'visuals.issue.schema-invalid': {
    fr: 'La structure du visuel est incorrecte.',
    en: 'The structure of the drawing is wrong.',
    es: 'La estructura del esquema es incorrecta.',
  },
  'visuals.issue.graph-invalid': {
    fr: 'Les liens entre éléments sont incohérents (identifiant inconnu, cycle…).',
    en: 'The links between elements do not fit (unknown identifier, cycle…).',
    es: 'Los enlaces entre elementos son incoherentes (identificador desconocido, ciclo…).',
  },
  'visuals.issue.empty': {
    fr: "Il manque du contenu (libellé vide ou trop peu d'éléments).",
    en: 'Something is missing (an empty label, or too few elements).',
    es: 'Falta contenido (etiqueta vacía o muy pocos elementos).',
  },
  'visuals.issue.cap-exceeded': {
    fr: "Le visuel dépasse une limite (nombre d'éléments, profondeur ou longueur).",
    en: 'The drawing exceeds a limit (number of elements, depth or length).',
    es: 'El esquema supera un límite (número de elementos, profundidad o longitud).',
  },
  'visuals.issue.numbers-not-in-source': {
    fr: 'Un chiffre du graphique ne figure pas dans le texte source.',
    en: 'A number of the chart is not in the source text.',
    es: 'Una cifra del gráfico no figura en el texto de origen.',
  },
  'visuals.issue.numbers-ambiguous': {
    fr: 'Un chiffre du graphique est ambigu (format ou unités mélangées).',
    en: 'A number of the chart is ambiguous (its form, or mixed units).',
    es: 'Una cifra del gráfico es ambigua (formato o unidades mezcladas).',
  },
  'visuals.issue.lang-mismatch': {
    fr: 'Certains libellés ne sont pas dans la langue du texte source.',
    en: 'Some labels are not in the language of the source text.',
    es: 'Algunas etiquetas no están en el idioma del texto de origen.',
  },
  'visuals.issue.untraceable-labels': {
    fr: 'Trop de libellés ne se retrouvent pas dans le texte source.',
    en: 'Too many labels cannot be found in the source text.',
    es: 'Demasiadas etiquetas no se encuentran en el texto de origen.',
  },
  'visuals.error.callFailed': {
    fr: "Le modèle n'a pas répondu. Réessaie dans un instant.",
    en: 'The model did not answer. Try again in a moment.',
    es: 'El modelo no respondió. Inténtalo de nuevo en un momento.',
  },
  'visuals.error.noKey': {
    fr: "Aucune clé d'IA n'est configurée. Ajoutes-en une dans les Réglages.",
    en: 'No AI key is set up. Add one in the settings.',
    es: 'No hay ninguna clave de IA configurada. Añade una en los ajustes.',
  },
  'visuals.error.empty': {
    fr: "Le modèle n'a rien renvoyé. Réessaie.",
    en: 'The model sent nothing back. Try again.',
    es: 'El modelo no devolvió nada. Inténtalo de nuevo.',
  },
  'visuals.error.unavailable': {
    fr: "« Visualiser » n'est pas disponible ici.",
    en: '“Visualise” is not available here.',
    es: '«Visualizar» no está disponible aquí.',
  },
  'visuals.error.parseFailed': {
    fr: "Aucun schéma exploitable n'a pu être tiré de ce texte. Essaie un passage plus structuré.",
    en: 'No usable drawing could be made from this text. Try a more structured passage.',
    es: 'No se pudo sacar ningún esquema útil de este texto. Prueba con un pasaje más estructurado.',
  },
  'visuals.error.blocked': {
    fr: "Génération refusée : le texte visé est vide ou l'action n'est pas autorisée.",
    en: 'Nothing was generated: the text is empty, or this is not allowed.',
    es: 'Generación rechazada: el texto está vacío o la acción no está permitida.',
  },
  'visuals.error.refineFailed': {
    fr: "Ce schéma n'a pas pu être corrigé. Choisis-en un autre ou réessaie.",
    en: 'This drawing could not be mended. Pick another one or try again.',
    es: 'No se pudo corregir este esquema. Elige otro o inténtalo de nuevo.',
  },
  'visuals.error.refineCallFailed': {
    fr: "La correction a échoué (le modèle n'a pas répondu). Réessaie ou choisis un autre schéma.",
    en: 'It could not be mended (the model did not answer). Try again or pick another drawing.',
    es: 'La corrección falló (el modelo no respondió). Inténtalo de nuevo o elige otro esquema.',
  },
  'visuals.error.renderFailed': {
    fr: "Ce schéma n'a pas pu être dessiné.",
    en: 'This drawing could not be drawn.',
    es: 'No se pudo dibujar este esquema.',
  },
  'visuals.error.hostChanged': {
    fr: "Le texte a changé depuis l'ouverture : relance Visualiser sur la nouvelle sélection.",
    en: 'The text has changed since: start Visualise again on the new selection.',
    es: 'El texto ha cambiado desde la apertura: vuelve a usar Visualizar sobre la nueva selección.',
  },
  'visuals.error.writeRefused': {
    fr: 'Écriture refusée par le garde-fou du vault.',
    en: 'The vault’s safeguard refused the write.',
    es: 'La protección del vault rechazó la escritura.',
  },
  'visuals.error.nameTaken': {
    fr: "Aucun nom libre n'a été trouvé pour ce visuel. Réessaie.",
    en: 'No free name was found for this drawing. Try again.',
    es: 'No se encontró ningún nombre libre para este esquema. Inténtalo de nuevo.',
  },
  'visuals.error.writeFailed': {
    fr: "Le visuel n'a pas pu être enregistré.",
    en: 'The drawing could not be saved.',
    es: 'No se pudo guardar el esquema.',
  },
  'visuals.error.conflict': {
    fr: "Ce visuel a changé depuis l'ouverture de l'éditeur : rouvre-le.",
    en: 'This drawing has changed since the editor was opened: open it again.',
    es: 'Este esquema ha cambiado desde que se abrió el editor: vuelve a abrirlo.',
  },
  'visuals.error.notFound': {
    fr: 'Ce visuel est introuvable.',
    en: 'This drawing cannot be found.',
    es: 'No se encuentra este esquema.',
  },
  'visuals.error.invalidSpec': {
    fr: 'La spécification de ce visuel est invalide.',
    en: 'The specification of this drawing is invalid.',
    es: 'La especificación de este esquema no es válida.',
  },
  'visuals.error.sourceMissing': {
    fr: "La note source n'existe plus : ce visuel ne peut pas être régénéré.",
    en: 'The source note is gone: this drawing cannot be regenerated.',
    es: 'La nota de origen ya no existe: este esquema no se puede regenerar.',
  },
  'visuals.error.visualNote': {
    fr: 'Une note visuelle ne se visualise pas.',
    en: 'A drawing cannot be drawn again.',
    es: 'Una nota visual no se puede visualizar.',
  },
  'visuals.error.reanchorFailed': {
    fr: "Le passage d'origine est introuvable : régénère le visuel.",
    en: 'The original passage cannot be found: regenerate the drawing.',
    es: 'No se encuentra el pasaje original: regenera el esquema.',
  },
  'visuals.error.deleteFailed': {
    fr: "Le visuel n'a pas pu être supprimé.",
    en: 'The drawing could not be deleted.',
    es: 'No se pudo eliminar el esquema.',
  },
  'visuals.error.unknown': {
    fr: 'Une erreur est survenue.',
    en: 'Something went wrong.',
    es: 'Se produjo un error.',
  },
  'visuals.editor.title': {
    fr: 'Modifier le visuel',
    en: 'Edit the drawing',
    es: 'Editar el esquema',
  },
  'visuals.editor.hint': {
    fr: "Les libellés que tu modifies ou ajoutes sont marqués comme les tiens. L'identifiant ne change pas.",
    en: 'The labels you change or add are marked as yours. The identifier stays.',
    es: 'Las etiquetas que cambias o añades se marcan como tuyas. El identificador no cambia.',
  },
  'visuals.editor.json': {
    fr: 'Spécification du visuel (JSON)',
    en: 'Specification of the drawing (JSON)',
    es: 'Especificación del esquema (JSON)',
  },
  'visuals.editor.preview': {
    fr: 'Aperçu du visuel',
    en: 'Preview of the drawing',
    es: 'Vista previa del esquema',
  },
  'visuals.editor.previewEmpty': {
    fr: "L'aperçu apparaît dès que la spécification est valide.",
    en: 'The preview appears once the specification is valid.',
    es: 'La vista previa aparece cuando la especificación es válida.',
  },
  'visuals.editor.valid': {
    fr: 'Spécification valide.',
    en: 'Valid specification.',
    es: 'Especificación válida.',
  },
  'visuals.editor.issues': {
    fr: 'Problèmes de la spécification',
    en: 'Problems of the specification',
    es: 'Problemas de la especificación',
  },
  'visuals.editor.blocking': { fr: 'À corriger', en: 'To mend', es: 'Por corregir' },
  'visuals.editor.warning': { fr: 'Avertissement', en: 'Warning', es: 'Advertencia' },
  'visuals.editor.save': { fr: 'Enregistrer', en: 'Save', es: 'Guardar' },
  'visuals.editor.idChanged': {
    fr: "L'identifiant (id) du visuel ne peut pas changer.",
    en: 'The drawing’s identifier (id) cannot change.',
    es: 'El identificador (id) del esquema no puede cambiar.',
  },
  'visuals.editor.sourceUnreadable': {
    fr: 'La note source est introuvable : impossible de vérifier le texte du visuel.',
    en: 'The source note cannot be found: the text of the drawing cannot be checked.',
    es: 'No se encuentra la nota de origen: no se puede comprobar el texto del esquema.',
  },
  'visuals.editor.saved': {
    fr: 'Visuel enregistré.',
    en: 'Drawing saved.',
    es: 'Esquema guardado.',
  },
  'visuals.editor.unsaved': {
    fr: "Enregistre ou annule d'abord l'édition de la spec en cours.",
    en: 'First save or cancel the specification that you are editing.',
    es: 'Primero guarda o cancela la especificación que estás editando.',
  },
} as const satisfies Texts;
