// What the editor says while one writes a note.

import type { Texts } from '#contract/texts/languages.ts';

export const EDITOR_TEXTS = {
  'editor.text.aria': { fr: 'Texte de la note', en: 'Text of the note', es: 'Texto de la nota' },
  'editor.frontmatter.title': { fr: 'Propriétés', en: 'Properties', es: 'Propiedades' },
  'editor.frontmatter.count': {
    fr: 'Propriétés · {{n}}',
    en: 'Properties · {{n}}',
    es: 'Propiedades · {{n}}',
  },
  'editor.frontmatter.edit': {
    fr: 'Éditer le frontmatter brut',
    en: 'Edit the raw frontmatter',
    es: 'Editar el frontmatter sin formato',
  },
  'editor.frontmatter.folded': {
    fr: 'Frontmatter replié — activer pour éditer',
    en: 'Frontmatter folded — activate to edit',
    es: 'Frontmatter plegado — activar para editar',
  },

  'editor.find.wanted': { fr: 'Rechercher', en: 'Find', es: 'Buscar' },
  'editor.find.replacement': { fr: 'Remplacer par', en: 'Replace with', es: 'Reemplazar por' },
  'editor.find.previous': { fr: 'Précédent', en: 'Previous', es: 'Anterior' },
  'editor.find.next': { fr: 'Suivant', en: 'Next', es: 'Siguiente' },
  'editor.find.replace': { fr: 'Remplacer', en: 'Replace', es: 'Reemplazar' },
  'editor.find.replaceAll': { fr: 'Tout remplacer', en: 'Replace all', es: 'Reemplazar todo' },

  // Spoken by the editor itself.
  'editor.spoken.completions': { fr: 'Suggestions', en: 'Suggestions', es: 'Sugerencias' },
  'editor.spoken.control': {
    fr: 'Caractère de contrôle',
    en: 'Control character',
    es: 'Carácter de control',
  },
  'editor.spoken.deleted': {
    fr: 'Sélection supprimée',
    en: 'Selection deleted',
    es: 'Selección eliminada',
  },
  'editor.spoken.match': {
    fr: 'Résultat actuel',
    en: 'Current match',
    es: 'Resultado actual',
  },
  'editor.spoken.onLine': { fr: 'à la ligne', en: 'on line', es: 'en la línea' },
  'editor.spoken.replaced': {
    fr: 'Remplacé à la ligne $',
    en: 'Replaced on line $',
    es: 'Reemplazado en la línea $',
  },
  'editor.spoken.replacedAll': {
    fr: '$ résultats remplacés',
    en: '$ matches replaced',
    es: '$ resultados reemplazados',
  },

  'slashMenu.section.text': { fr: 'Texte', en: 'Text', es: 'Texto' },
  'slashMenu.section.headings': { fr: 'Titres', en: 'Headings', es: 'Títulos' },
  'slashMenu.section.lists': { fr: 'Listes', en: 'Lists', es: 'Listas' },
  'slashMenu.section.media': { fr: 'Médias', en: 'Media', es: 'Medios' },
  'slashMenu.section.advanced': { fr: 'Avancé', en: 'Advanced', es: 'Avanzado' },
  'slashMenu.cmd.bold': { fr: 'Gras', en: 'Bold', es: 'Negrita' },
  'slashMenu.cmd.italic': { fr: 'Italique', en: 'Italic', es: 'Cursiva' },
  'slashMenu.cmd.strike': { fr: 'Barré', en: 'Strikethrough', es: 'Tachado' },
  'slashMenu.cmd.quote': { fr: 'Citation', en: 'Quote', es: 'Cita' },
  'slashMenu.cmd.h1': { fr: 'Titre 1', en: 'Heading 1', es: 'Título 1' },
  'slashMenu.cmd.h2': { fr: 'Titre 2', en: 'Heading 2', es: 'Título 2' },
  'slashMenu.cmd.h3': { fr: 'Titre 3', en: 'Heading 3', es: 'Título 3' },
  'slashMenu.cmd.bullet': { fr: 'Liste à puces', en: 'Bulleted list', es: 'Lista con viñetas' },
  'slashMenu.cmd.numbered': { fr: 'Liste numérotée', en: 'Numbered list', es: 'Lista numerada' },
  'slashMenu.cmd.checkbox': { fr: 'Tâche à cocher', en: 'Checkbox', es: 'Tarea con casilla' },
  'slashMenu.cmd.link': { fr: 'Lien', en: 'Link', es: 'Enlace' },
  'slashMenu.cmd.wikilink': { fr: 'Wikilien', en: 'Wikilink', es: 'Wikienlace' },
  'slashMenu.cmd.image': { fr: 'Image', en: 'Image', es: 'Imagen' },
  'slashMenu.cmd.transcribe': {
    fr: 'Transcrire une image',
    en: 'Transcribe an image',
    es: 'Transcribir una imagen',
  },
  'slashMenu.cmd.video': { fr: 'Vidéo', en: 'Video', es: 'Vídeo' },
  'slashMenu.cmd.table': { fr: 'Tableau', en: 'Table', es: 'Tabla' },
  'slashMenu.cmd.code': { fr: 'Code en ligne', en: 'Inline code', es: 'Código en línea' },
  'slashMenu.cmd.codeblock': { fr: 'Bloc de code', en: 'Code block', es: 'Bloque de código' },
  'slashMenu.cmd.latex': { fr: 'LaTeX', en: 'LaTeX', es: 'LaTeX' },
  'slashMenu.cmd.mermaid': { fr: 'Diagramme', en: 'Diagram', es: 'Diagrama' },
  'slashMenu.cmd.smiles': { fr: 'Molécule', en: 'Molecule', es: 'Molécula' },
  'slashMenu.cmd.divider': { fr: 'Séparateur', en: 'Divider', es: 'Separador' },
} as const satisfies Texts;
