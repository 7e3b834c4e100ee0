// What one does to a note while it is open: formatting, properties, repair, rewriting, drawings.

import type { Texts } from '#contract/texts/languages.ts';

export const NOTE_TOOL_TEXTS = {
  'editor.rename.tip': {
    fr: 'Renommer (double-clic ou Entrée)',
    en: 'Rename (double-click or Enter)',
    es: 'Renombrar (doble clic o Intro)',
  },
  'editor.rename.label': { fr: 'Renommer la note', en: 'Rename the note', es: 'Renombrar la nota' },

  'editor.toolbar.label': {
    fr: 'Formatage Markdown',
    en: 'Markdown formatting',
    es: 'Formato Markdown',
  },
  'editor.toolbar.media': {
    fr: 'Image ou vidéo…',
    en: 'Image or video…',
    es: 'Imagen o vídeo…',
  },
  'editor.toolbar.bold': {
    fr: 'Gras ({{shortcut}})',
    en: 'Bold ({{shortcut}})',
    es: 'Negrita ({{shortcut}})',
  },
  'editor.toolbar.italic': {
    fr: 'Italique ({{shortcut}})',
    en: 'Italic ({{shortcut}})',
    es: 'Cursiva ({{shortcut}})',
  },
  'editor.toolbar.h1': { fr: 'Titre 1', en: 'Heading 1', es: 'Título 1' },
  'editor.toolbar.h2': { fr: 'Titre 2', en: 'Heading 2', es: 'Título 2' },
  'editor.toolbar.h3': { fr: 'Titre 3', en: 'Heading 3', es: 'Título 3' },
  'editor.toolbar.bullet': { fr: 'Liste à puces', en: 'Bullet list', es: 'Lista con viñetas' },
  'editor.toolbar.checkbox': { fr: 'Case à cocher', en: 'Checkbox', es: 'Casilla' },
  'editor.toolbar.link': {
    fr: 'Lien ({{shortcut}})',
    en: 'Link ({{shortcut}})',
    es: 'Enlace ({{shortcut}})',
  },
  'editor.toolbar.wikilink': { fr: 'Wikilien', en: 'Wikilink', es: 'Wikienlace' },
  'editor.toolbar.code': { fr: 'Code', en: 'Code', es: 'Código' },
  'editor.toolbar.more': {
    fr: 'Plus de mise en forme',
    en: 'More formatting',
    es: 'Más formato',
  },
  'editor.wordCount.one': { fr: '{{n}} mot', en: '{{n}} word', es: '{{n}} palabra' },
  'editor.wordCount.many': { fr: '{{n}} mots', en: '{{n}} words', es: '{{n}} palabras' },
  'editor.wordCount.selection': {
    fr: '{{sel}} / {{n}} mots',
    en: '{{sel}} / {{n}} words',
    es: '{{sel}} / {{n}} palabras',
  },
  'editor.wordCount.tip': {
    fr: 'Mots de la note (hors propriétés). Avec une sélection : mots sélectionnés / total.',
    en: 'Words of the note (without properties). With a selection: selected words / total.',
    es: 'Palabras de la nota (sin propiedades). Con una selección: palabras seleccionadas / total.',
  },

  'editor.color.tip': { fr: 'Couleur du texte', en: 'Text colour', es: 'Color del texto' },
  'editor.color.title': { fr: 'Couleur du texte', en: 'Text colour', es: 'Color del texto' },
  'editor.color.none': {
    fr: 'Par défaut (retirer la couleur)',
    en: 'Default (remove colour)',
    es: 'Predeterminado (quitar el color)',
  },
  'editor.color.red': { fr: 'Rouge', en: 'Red', es: 'Rojo' },
  'editor.color.orange': { fr: 'Orange', en: 'Orange', es: 'Naranja' },
  'editor.color.yellow': { fr: 'Jaune', en: 'Yellow', es: 'Amarillo' },
  'editor.color.green': { fr: 'Vert', en: 'Green', es: 'Verde' },
  'editor.color.cyan': { fr: 'Cyan', en: 'Cyan', es: 'Cian' },
  'editor.color.blue': { fr: 'Bleu', en: 'Blue', es: 'Azul' },
  'editor.color.purple': { fr: 'Violet', en: 'Purple', es: 'Morado' },
  'editor.color.pink': { fr: 'Rose', en: 'Pink', es: 'Rosa' },
  'editor.color.grey': { fr: 'Gris', en: 'Grey', es: 'Gris' },

  'editor.property.cannotClear': {
    fr: '« {{key}} » ne peut pas être vidée ici — le système ne supprime jamais une valeur existante.',
    en: '“{{key}}” can’t be emptied here — the system never deletes an existing value.',
    es: '«{{key}}» no se puede vaciar aquí: el sistema nunca elimina un valor existente.',
  },
  'editor.property.remove': { fr: 'Retirer {{tag}}', en: 'Remove {{tag}}', es: 'Quitar {{tag}}' },
  'editor.live.rawYaml': {
    fr: 'Éditer le frontmatter en YAML brut',
    en: 'Edit the frontmatter as raw YAML',
    es: 'Editar el frontmatter como YAML sin formato',
  },

  'editor.frontmatter.damaged': {
    fr: 'L’en-tête de cette note est abîmé —',
    en: 'This note’s header is damaged —',
    es: 'El encabezado de esta nota está dañado —',
  },
  'editor.frontmatter.repair': { fr: 'Réparer', en: 'Repair', es: 'Reparar' },
  'editor.frontmatter.repaired': {
    fr: 'En-tête réparé — sauvegarde dans .orvane/backups —',
    en: 'Header repaired — backup in .orvane/backups —',
    es: 'Encabezado reparado — copia en .orvane/backups —',
  },
  'editor.frontmatter.repairedOnSave': {
    fr: 'En-tête réparé à l’enregistrement —',
    en: 'Header repaired while saving —',
    es: 'Encabezado reparado al guardar —',
  },
  'editor.frontmatter.undo': { fr: 'Annuler', en: 'Undo', es: 'Deshacer' },
  'editor.frontmatter.repairFailed': {
    fr: 'Réparation impossible : {{message}}',
    en: 'Couldn’t repair: {{message}}',
    es: 'No se pudo reparar: {{message}}',
  },

  'improve.intent.aria': {
    fr: 'Intention de réécriture',
    en: 'Rewrite intent',
    es: 'Intención de reescritura',
  },
  'improve.selection.cta': { fr: 'Améliorer', en: 'Improve', es: 'Mejorar' },
  'improve.toolbar.tip': {
    fr: 'Améliorer avec l’IA (sélection, ou tout le texte)',
    en: 'Improve with AI (selection, or the whole body)',
    es: 'Mejorar con IA (selección, o todo el texto)',
  },
  'improve.unmapped': {
    fr: 'Cette sélection traverse du formatage',
    en: 'This selection crosses formatting',
    es: 'Esta selección cruza el formato',
  },
  'improve.unmappedSub': {
    fr: 'Passe en édition (double-clic dans la marge) puis resélectionne : la sélection y est exacte.',
    en: 'Switch to editing (double-click the margin) then select again: the selection is exact there.',
    es: 'Pasa a edición (doble clic en el margen) y vuelve a seleccionar: allí la selección es exacta.',
  },

  'visuals.picker.cta': { fr: 'Visualiser', en: 'Visualise', es: 'Visualizar' },
  'visuals.picker.tip': {
    fr: 'Visualiser la sélection (ou la note entière) en schéma',
    en: 'Visualise the selection (or the whole note) as a diagram',
    es: 'Visualizar la selección (o toda la nota) como esquema',
  },
  'visuals.picker.note': {
    fr: 'Visualiser la note',
    en: 'Visualise the note',
    es: 'Visualizar la nota',
  },
  'visuals.picker.noteSub': {
    fr: 'Un schéma fidèle au texte de la note',
    en: 'A diagram true to the note’s text',
    es: 'Un esquema fiel al texto de la nota',
  },
  'visuals.create.tooLong': {
    fr: 'Passage trop long : {{n}} caractères (limite {{max}}).',
    en: 'Passage too long: {{n}} characters (limit {{max}}).',
    es: 'Pasaje demasiado largo: {{n}} caracteres (límite {{max}}).',
  },
  'visuals.create.tooLongSub': {
    fr: 'Sélectionne un passage plus court.',
    en: 'Select a shorter passage.',
    es: 'Selecciona un pasaje más corto.',
  },
  'visuals.create.unmapped': {
    fr: 'Cette sélection traverse du formatage',
    en: 'This selection crosses formatting',
    es: 'Esta selección cruza el formato',
  },
  'visuals.create.unmappedSub': {
    fr: 'Passe en édition (double-clic dans la marge) puis resélectionne : la sélection y est exacte.',
    en: 'Switch to editing (double-click the margin) then select again: the selection is exact there.',
    es: 'Pasa a edición (doble clic en el margen) y vuelve a seleccionar: allí la selección es exacta.',
  },

  'media.drop.changedMeanwhile': {
    fr: 'Note changée pendant l’ajout : le média est rangé dans assets/, sans être inséré',
    en: 'The note changed meanwhile: the media is kept in assets/, not inserted',
    es: 'La nota cambió mientras tanto: el archivo queda en assets/, sin insertarse',
  },
} as const satisfies Texts;
