// The pane that shows a note, for reading and for writing.

import type { Texts } from '#contract/texts/languages.ts';

export const NOTE_READER_TEXTS = {
  'notePane.aria': { fr: 'Volet de note', en: 'Note pane', es: 'Panel de nota' },
  'notePane.loading': { fr: 'Chargement…', en: 'Loading…', es: 'Cargando…' },
  'notePane.tooLong': {
    fr: 'Cette note est trop longue pour s’afficher en entier ({{size}}). En voici le début, en lecture seule.',
    en: 'This note is too long to be shown whole ({{size}}). Here is its beginning, to read only.',
    es: 'Esta nota es demasiado larga para mostrarla entera ({{size}}). Este es el principio, solo para leer.',
  },
  'notePane.openElsewhere': {
    fr: 'Ouvrir dans un autre programme',
    en: 'Open in another program',
    es: 'Abrir en otro programa',
  },
  'notePane.webUnavailable': {
    fr: 'IPC indisponible (mode web).',
    en: 'IPC unavailable (web mode).',
    es: 'IPC no disponible (modo web).',
  },
  'notePane.readFailed': {
    fr: 'Lecture impossible : {{message}}',
    en: 'Read failed: {{message}}',
    es: 'Error de lectura: {{message}}',
  },
  'notePane.dirty': {
    fr: 'Modifications non enregistrées',
    en: 'Unsaved changes',
    es: 'Cambios sin guardar',
  },
  'notePane.edit': { fr: 'Éditer ({{mod}}E)', en: 'Edit ({{mod}}E)', es: 'Editar ({{mod}}E)' },
  'notePane.read': { fr: 'Lire ({{mod}}E)', en: 'Read ({{mod}}E)', es: 'Leer ({{mod}}E)' },
  'library.act.edit': { fr: 'Éditer', en: 'Edit', es: 'Editar' },
  'notePane.saveFailed': {
    fr: 'Enregistrement impossible — {{message}}',
    en: 'Couldn’t save — {{message}}',
    es: 'No se pudo guardar — {{message}}',
  },
  'notePane.saveNoFolder': {
    fr: 'Enregistrement impossible — le dossier de cette note n’est plus là, ou un fichier a pris sa place. Ton texte est gardé, et Orvane réessaie tout seul.',
    en: 'Couldn’t save — the folder of this note is no longer there, or a file has taken its place. Your text is kept, and Orvane tries again by itself.',
    es: 'No se pudo guardar — la carpeta de esta nota ya no está, o un archivo ocupa su lugar. Tu texto se conserva, y Orvane vuelve a intentarlo solo.',
  },
  'notePane.saveSuspended': {
    fr: 'Enregistrement en pause : Orvane vérifie la dernière écriture. Ton texte reste dans l’éditeur et sera réessayé automatiquement.',
    en: 'Saving paused: Orvane is verifying the last write. Your text stays in the editor and will be retried automatically.',
    es: 'Guardado en pausa: Orvane está verificando la última escritura. Tu texto sigue en el editor y se volverá a intentar automáticamente.',
  },
  'notePane.saveBlocked': {
    fr: 'Enregistrement suspendu : l’historique local de ce vault est bloqué. Ton texte reste dans l’éditeur.',
    en: 'Saving suspended: the local history of this universe is blocked. Your text stays in the editor.',
    es: 'Guardado suspendido: el historial local de este universo está bloqueado. Tu texto sigue en el editor.',
  },
  'notePane.unsavedFirst': {
    fr: 'Ton texte n’est pas encore enregistré : la propriété n’a pas été modifiée.',
    en: 'Your text isn’t saved yet: the property was not changed.',
    es: 'Tu texto aún no está guardado: la propiedad no se ha modificado.',
  },
  'notePane.changedElsewhere': {
    fr: '« {{name}} » a aussi changé ailleurs',
    en: '“{{name}}” was also changed elsewhere',
    es: '«{{name}}» también cambió en otro lugar',
  },
  'notePane.changedElsewhereSub': {
    fr: 'Ton texte est gardé. L’autre version est dans l’historique.',
    en: 'Your text is kept. The other version is in the history.',
    es: 'Tu texto se conserva. La otra versión está en el historial.',
  },
  'notePane.changedElsewhereCopy': {
    fr: 'Ton texte est gardé. L’autre version est à côté, dans « {{name}} ».',
    en: 'Your text is kept. The other version is beside it, in “{{name}}”.',
    es: 'Tu texto se conserva. La otra versión está al lado, en «{{name}}».',
  },
  'notePane.gone': {
    fr: '« {{name}} » n’est plus là',
    en: '“{{name}}” is no longer there',
    es: '«{{name}}» ya no está ahí',
  },
  'notePane.goneSub': {
    fr: 'Un autre programme l’a supprimée ou déplacée. Tu vois encore son dernier texte.',
    en: 'Another program deleted or moved it. You still see its last text.',
    es: 'Otro programa la ha eliminado o movido. Aún ves su último texto.',
  },
  'notePane.madeAgain': {
    fr: '« {{name}} » a été recréée',
    en: '“{{name}}” was made again',
    es: '«{{name}}» se ha vuelto a crear',
  },
  'notePane.madeAgainSub': {
    fr: 'Un autre programme l’avait supprimée ou déplacée pendant que tu écrivais. Ton texte est gardé.',
    en: 'Another program had deleted or moved it while you were writing. Your text is kept.',
    es: 'Otro programa la había eliminado o movido mientras escribías. Tu texto se conserva.',
  },
  'notePane.otherVersion': { fr: 'autre version', en: 'other version', es: 'otra versión' },

  'noteProps.title': { fr: 'Propriétés', en: 'Properties', es: 'Propiedades' },
  'noteProps.count.one': { fr: '{{n}} propriété', en: '{{n}} property', es: '{{n}} propiedad' },
  'noteProps.count.many': {
    fr: '{{n}} propriétés',
    en: '{{n}} properties',
    es: '{{n}} propiedades',
  },

  'noteReader.aria': { fr: 'Lecteur de note', en: 'Note reader', es: 'Lector de notas' },
  'noteReader.tag': { fr: 'Lecteur', en: 'Reader', es: 'Lector' },
  'noteReader.back.tip': {
    fr: 'Retour (historique)',
    en: 'Back (history)',
    es: 'Atrás (historial)',
  },
  'noteReader.foot.title': {
    fr: 'Liens et notes proches',
    en: 'Links and near notes',
    es: 'Enlaces y notas cercanas',
  },
  'noteReader.foot.collapse': {
    fr: 'Replier le bas de page',
    en: 'Collapse the footer',
    es: 'Plegar el pie de página',
  },
  'noteReader.foot.expand': {
    fr: 'Déplier le bas de page',
    en: 'Expand the footer',
    es: 'Desplegar el pie de página',
  },
  'noteReader.section.outgoing': {
    fr: 'Liens sortants',
    en: 'Outgoing links',
    es: 'Enlaces salientes',
  },
  'noteReader.section.backlinks': { fr: 'Rétroliens', en: 'Backlinks', es: 'Retroenlaces' },
  'noteReader.crumb.root': { fr: 'Vault', en: 'Vault', es: 'Vault' },
  'noteReader.crumb.tip': {
    fr: "Aller au dossier « {{name}} » dans l'arborescence",
    en: 'Go to the folder “{{name}}” in the tree',
    es: 'Ir a la carpeta «{{name}}» en el árbol',
  },
  'noteReader.toc.label': { fr: 'Sommaire', en: 'Contents', es: 'Índice' },
  'noteReader.toc.head': { fr: 'Sur cette page', en: 'On this page', es: 'En esta página' },
  'noteReader.footnote.words.one': { fr: '{{n}} mot', en: '{{n}} word', es: '{{n}} palabra' },
  'noteReader.footnote.words.many': { fr: '{{n}} mots', en: '{{n}} words', es: '{{n}} palabras' },
  'noteReader.footnote.backlinks.one': {
    fr: '{{n}} rétrolien',
    en: '{{n}} backlink',
    es: '{{n}} retroenlace',
  },
  'noteReader.footnote.backlinks.many': {
    fr: '{{n}} rétroliens',
    en: '{{n}} backlinks',
    es: '{{n}} retroenlaces',
  },
  'noteReader.footnote.props.one': {
    fr: '{{n}} propriété',
    en: '{{n}} property',
    es: '{{n}} propiedad',
  },
  'noteReader.footnote.props.many': {
    fr: '{{n}} propriétés',
    en: '{{n}} properties',
    es: '{{n}} propiedades',
  },
  'noteReader.resize.tip': {
    fr: 'Glisse pour redimensionner le panneau (double-clic pour réinitialiser)',
    en: 'Drag to resize the panel (double-click to reset)',
    es: 'Arrastra para cambiar el tamaño del panel (doble clic para restablecer)',
  },

  'noteReader.more.label': { fr: 'Plus d’actions', en: 'More actions', es: 'Más acciones' },
  'noteReader.more.fullscreen': { fr: 'Plein écran', en: 'Full screen', es: 'Pantalla completa' },
  'noteReader.more.fullscreenOn': {
    fr: 'Activé — choisis-le pour revenir à la vue partagée',
    en: 'On — choose to go back to split view',
    es: 'Activado — elígelo para volver a la vista dividida',
  },
  'noteReader.more.fullscreenOff': {
    fr: 'La note occupe toute la fenêtre',
    en: 'The note fills the whole window',
    es: 'La nota ocupa toda la ventana',
  },
  'noteReader.more.tocSub': {
    fr: 'Aller à une section de la note',
    en: 'Jump to a section of the note',
    es: 'Ir a una sección de la nota',
  },
  'noteReader.more.footerHide': {
    fr: 'Masquer le bas de page',
    en: 'Hide the footer',
    es: 'Ocultar el pie de página',
  },
  'noteReader.more.footerShow': {
    fr: 'Afficher le bas de page',
    en: 'Show the footer',
    es: 'Mostrar el pie de página',
  },
  'noteReader.more.footerSub': {
    fr: 'Liens et notes proches, sous toutes les notes',
    en: 'Links and near notes, below every note',
    es: 'Enlaces y notas cercanas, bajo todas las notas',
  },
  'noteReader.more.validate': {
    fr: 'Valider la provenance',
    en: 'Validate provenance',
    es: 'Validar la procedencia',
  },
  'noteReader.more.validateSub': {
    fr: 'Note écrite par l’IA : la marquer comme relue par toi',
    en: 'AI-written note: mark it as reviewed by you',
    es: 'Nota escrita por la IA: marcarla como revisada por ti',
  },
  'noteReader.more.historySub': {
    fr: 'Les derniers changements, que tu peux annuler',
    en: 'Recent vault writes, undoable',
    es: 'Los últimos cambios, que puedes deshacer',
  },

  'reading.task.done': { fr: 'Fait', en: 'Done', es: 'Hecho' },
  'reading.task.open': { fr: 'À faire', en: 'To do', es: 'Por hacer' },
  'reading.code.copy': { fr: 'Copier le code', en: 'Copy code', es: 'Copiar el código' },
  'reading.code.plain': { fr: 'texte', en: 'text', es: 'texto' },

  'reading.code.showMore': {
    fr: 'Afficher plus · {{n}} lignes',
    en: 'Show more · {{n}} lines',
    es: 'Mostrar más · {{n}} líneas',
  },
  'reading.code.showLess': { fr: 'Afficher moins', en: 'Show less', es: 'Mostrar menos' },
  'reading.preview.tab': { fr: 'Aperçu', en: 'Preview', es: 'Vista previa' },
  'reading.preview.code': { fr: 'Code', en: 'Code', es: 'Código' },
  'reading.preview.reload': {
    fr: 'Recharger l’aperçu',
    en: 'Reload preview',
    es: 'Recargar la vista previa',
  },
  'reading.preview.frameTitle': {
    fr: 'Aperçu HTML isolé (ni scripts, ni réseau)',
    en: 'Isolated HTML preview (no scripts, no network)',
    es: 'Vista previa HTML aislada (sin scripts ni red)',
  },
  'reading.sci.lang.math': { fr: 'formule', en: 'formula', es: 'fórmula' },
  'reading.sci.source': { fr: 'Source', en: 'Source', es: 'Fuente' },
  'reading.sci.empty': {
    fr: 'Aucune structure dans ce bloc',
    en: 'No structure in this block',
    es: 'Ninguna estructura en este bloque',
  },
  'reading.sci.tooBig': {
    fr: 'Bloc trop grand : {{max}} structures au plus',
    en: 'Block too large: {{max}} structures at most',
    es: 'Bloque demasiado grande: {{max}} estructuras como máximo',
  },
  'reading.sci.tooManyRings': {
    fr: 'Trop de cycles pour être dessinée',
    en: 'Too many rings to be drawn',
    es: 'Demasiados anillos para dibujarla',
  },
  'reading.sci.error.mermaid': {
    fr: 'Diagramme illisible',
    en: 'Unreadable diagram',
    es: 'Diagrama ilegible',
  },
  'reading.sci.error.smiles': {
    fr: 'Molécule illisible',
    en: 'Unreadable molecule',
    es: 'Molécula ilegible',
  },

  'reading.copyNote.label': { fr: 'Copier la note', en: 'Copy note', es: 'Copiar la nota' },
  'reading.copyNote.markdown': { fr: 'Markdown', en: 'Markdown', es: 'Markdown' },
  'reading.copyNote.markdownSub': {
    fr: 'Le fichier source, tel quel',
    en: 'The source file, as is',
    es: 'El archivo fuente, tal cual',
  },
  'reading.copyNote.text': { fr: 'Texte brut', en: 'Plain text', es: 'Texto sin formato' },
  'reading.copyNote.textSub': {
    fr: 'Le texte affiché, sans mise en forme',
    en: 'The displayed text, without formatting',
    es: 'El texto mostrado, sin formato',
  },
  'reading.copyNote.link': { fr: 'Lien vers la note', en: 'Note link', es: 'Enlace a la nota' },
  'reading.copyNote.linkSubUrl': {
    fr: 'L’adresse de cette page',
    en: "This page's address",
    es: 'La dirección de esta página',
  },
  'reading.copyNote.linkSubWiki': {
    fr: 'Un lien [[…]] vers cette note',
    en: 'A [[…]] link to this note',
    es: 'Un enlace [[…]] a esta nota',
  },
  'reading.copyNote.done': {
    fr: 'Copié dans le presse-papiers',
    en: 'Copied to clipboard',
    es: 'Copiado al portapapeles',
  },
  'reading.copyNote.failed': {
    fr: 'Copie impossible',
    en: "Couldn't copy",
    es: 'No se pudo copiar',
  },
} as const satisfies Texts;
