// What can be done with the note that the user is looking at.

import { iconHtml, type UiIcon } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { noteBaseName } from '#vault/common/paths/entries.ts';
import type { CommandProvider } from './providers.ts';
import type { UiContext } from './ui-context.ts';

/** Each takes the path of the note. What is left out is not offered. */
export type NoteCommands = Partial<Record<NoteCommand, (path: string) => unknown>>;

type NoteCommand =
  | 'open'
  | 'regenerateMoc'
  | 'rename'
  | 'review'
  | 'takeQuiz'
  | 'delete'
  | 'move'
  | 'duplicate'
  | 'openBeside'
  | 'visualize'
  | 'publish';

interface Row {
  id: string;
  titleKey: string;
  icon: UiIcon;
  keywords: string;
  /** Defaults to the open note, else the selected one. */
  noteOf?(context: UiContext): string | null;
  writes?: true;
  /** Shown only to those who type a word for it. */
  isAskedFor?: true;
}

export const DRAWING_WORDS =
  'visualiser dessin dessiner schéma diagramme image visualize draw drawing diagram chart picture visualizar dibujo dibujar esquema diagrama gráfico imagen';

const ROWS: Readonly<Record<NoteCommand, Row>> = {
  open: {
    id: 'ctx:open-selected',
    titleKey: 'cmdk.ctx.openSelected',
    icon: 'expand',
    keywords: 'open ouvrir abrir sélection selected selección reader lire read leer',
    noteOf: ({ selectedNodeId, noteId }) => (selectedNodeId === noteId ? null : selectedNodeId),
  },
  regenerateMoc: {
    id: 'ctx:regen-moc',
    titleKey: 'cmdk.ctx.regenMoc',
    icon: 'map',
    keywords: 'moc regenerate régénérer regenerar sommaire contents índice dossier folder carpeta',
    noteOf: ({ selectedNodeId }) => selectedNodeId,
    writes: true,
  },
  rename: {
    id: 'ctx:rename',
    titleKey: 'cmdk.ctx.rename',
    icon: 'edit',
    keywords: 'renommer rename renombrar nom name nombre titre title título',
  },
  review: {
    id: 'ctx:review-note',
    titleKey: 'cmdk.ctx.reviewNote',
    icon: 'cards',
    keywords: 'flashcards réviser review srs cartes tarjetas repasar repaso',
    noteOf: ({ noteId }) => noteId,
  },
  takeQuiz: {
    id: 'ctx:take-quiz',
    titleKey: 'cmdk.ctx.takeQuiz',
    icon: 'question',
    keywords: 'quiz qcm mcq test questions cuestionario preguntas examen',
    noteOf: ({ noteId }) => noteId,
    isAskedFor: true,
  },
  delete: {
    id: 'ctx:delete',
    titleKey: 'tree.ctx.deleteNote',
    icon: 'trash',
    keywords:
      'supprimer effacer enlever jeter corbeille delete remove erase throw trash bin quitar eliminar borrar suprimir papelera',
    writes: true,
    isAskedFor: true,
  },
  move: {
    id: 'ctx:move',
    titleKey: 'cmdk.ctx.move',
    icon: 'folder',
    keywords: 'déplacer ranger classer dossier move folder file mover carpeta',
    writes: true,
    isAskedFor: true,
  },
  duplicate: {
    id: 'ctx:duplicate',
    titleKey: 'cmdk.ctx.duplicate',
    icon: 'copy',
    keywords: 'dupliquer copier copie cloner duplicate copy clone duplicar copiar copia clonar',
    writes: true,
    isAskedFor: true,
  },
  openBeside: {
    id: 'ctx:open-beside',
    titleKey: 'tree.ctx.openSide',
    icon: 'window',
    keywords:
      'deux notes côte volet fenêtre diviser two side split pane window dos notas lado dividir ventana',
    isAskedFor: true,
  },
  visualize: {
    id: 'ctx:visualize',
    titleKey: 'visuals.picker.note',
    icon: 'web',
    keywords: DRAWING_WORDS,
    isAskedFor: true,
  },
  publish: {
    id: 'ctx:publish',
    titleKey: 'publishHosted.tree.publishNote',
    icon: 'globe',
    keywords:
      'publier partager site web lien ligne publish share website link online publicar compartir sitio enlace línea',
    writes: true,
    isAskedFor: true,
  },
};

export function contextProvider(
  commands: NoteCommands,
  titleOf: (path: string) => string | undefined,
): CommandProvider {
  return {
    id: 'context',
    list: (query, context) =>
      Object.entries(ROWS).flatMap(([name, { titleKey, icon, noteOf, isAskedFor, ...row }]) => {
        const run = commands[name as NoteCommand];
        if (!run || !context || (isAskedFor && query.trim() === '')) return [];
        const note = noteOf ? noteOf(context) : (context.noteId ?? context.selectedNodeId);
        if (note === null) return [];
        return {
          ...row,
          category: 'Contexte',
          icon: iconHtml(icon),
          title: translate(titleKey),
          subtitle: titleOf(note) || noteBaseName(note),
          run: () => run(note),
        };
      }),
  };
}
