// What people do every day without a thought for where it is: a new note, the last changes, colours,
// the look of the universe. Beside the actions, which Kivo knows too.

import { iconHtml, type UiIcon } from '#base/common/icons.ts';
import { translate } from '#base/page/i18n.ts';
import { DRAWING_WORDS } from './context-provider.ts';
import type { CommandProvider } from './providers.ts';
import type { CommandItem } from './rows.ts';

/** What is left out is not offered. */
export interface EverydayCommands {
  /** Opens it to write. */
  newNote?(): unknown;
  newFolder?(): unknown;
  /** A text to make notes of. */
  addText?(): unknown;
  /** An article or a video to make notes of. */
  addLink?(): unknown;
  showWriteHistory?(): unknown;
  /** Shows where notes can be chosen; offered as long as none is meant. */
  chooseNoteToRename?(): unknown;
  chooseNoteToMove?(): unknown;
  chooseNoteToDuplicate?(): unknown;
  chooseNoteToDelete?(): unknown;
  chooseNoteToVisualize?(): unknown;
  /** What Kivo made. */
  showPages?(): unknown;
  showBackgrounds?(): unknown;
  showColorGroups?(): unknown;
  showLooseNotes?(): unknown;
  toggleMapFocus?(): unknown;
  toggleForce?(): unknown;
  toggleHeatmap?(): unknown;
}

interface Row {
  titleKey: string;
  category: string;
  icon: UiIcon;
  keywords: string;
  writes?: true;
  placeKey?: string;
}

const IN_TREE = { category: 'Système', placeKey: 'cmdk.inTree' };

const ROWS: Readonly<Record<keyof EverydayCommands, Row>> = {
  newNote: {
    titleKey: 'cmdk.newNote.title',
    category: 'Capture',
    icon: 'edit',
    keywords:
      'nouvelle nouveau note créer ajouter new note create add nueva nuevo nota crear añadir écrire write escribir commencer start empezar',
    writes: true,
  },
  newFolder: {
    titleKey: 'tree.create.untitledFolder',
    category: 'Capture',
    icon: 'folder',
    keywords:
      'nouveau dossier répertoire ajouter créer un dossier new folder directory create add nueva carpeta directorio crear añadir',
    writes: true,
  },
  addText: {
    titleKey: 'ingest.text.name',
    category: 'Capture',
    icon: 'doc',
    keywords:
      'texte text texto coller paste pegar livre book libro article artículo source fuente ingest atomiser atomise atomizar analyser analyze analizar',
    writes: true,
  },
  addLink: {
    titleKey: 'ingest.link.name',
    category: 'Capture',
    icon: 'globe',
    keywords:
      'lien link enlace url adresse address dirección web article artículo vidéo video vídeo youtube podcast importer import importar ingest',
    writes: true,
  },
  showWriteHistory: {
    titleKey: 'actions.history.open.title',
    category: 'Système',
    icon: 'clock',
    keywords:
      'historique history historial versions versiones révisions revisions revisiones annuler undo deshacer anular ctrl z rétablir restaurer restore recover restaurar recuperar récupérer changements changes cambios modifications corbeille trash papelera supprimées effacées deleted undelete borradas eliminadas poubelle recycle bin défaire revenir arrière revert revertir précédente anciennes previous old anterior antiguas sauvegarde backup copia seguridad',
  },
  chooseNoteToRename: {
    titleKey: 'actions.note.rename.title',
    ...IN_TREE,
    icon: 'edit',
    keywords: 'renommer rename renombrar nom name nombre titre title título',
  },
  chooseNoteToMove: {
    titleKey: 'actions.note.move.title',
    ...IN_TREE,
    icon: 'folder',
    keywords: 'déplacer ranger dossier move folder mover carpeta',
  },
  chooseNoteToDuplicate: {
    titleKey: 'cmdk.duplicate.title',
    ...IN_TREE,
    icon: 'copy',
    keywords: 'dupliquer copier copie cloner duplicate copy clone duplicar copiar copia clonar',
  },
  chooseNoteToDelete: {
    titleKey: 'actions.note.trash.title',
    ...IN_TREE,
    icon: 'trash',
    keywords:
      'supprimer effacer enlever jeter delete remove erase throw quitar eliminar borrar suprimir',
  },
  chooseNoteToVisualize: {
    titleKey: 'cmdk.visualize.title',
    ...IN_TREE,
    icon: 'web',
    keywords: DRAWING_WORDS,
  },
  showPages: {
    titleKey: 'kivoPages.title',
    category: 'Cognition',
    icon: 'window',
    keywords:
      'studio estudio mes pages my pages mis páginas page página html script scripts code código artefacts artifacts artefactos',
  },
  showBackgrounds: {
    titleKey: 'kivoBg.title',
    category: 'Vue',
    icon: 'palette',
    keywords:
      'fond écran arrière-plan animé image background wallpaper animated picture fondo pantalla animado imagen',
  },
  showColorGroups: {
    titleKey: 'cmdk.groups.title',
    category: 'Vue',
    icon: 'palette',
    keywords:
      'couleurs colors colours colores groupes groups grupos tags labels étiquettes etiquetas dossiers folders carpetas carte map mapa graphe graph grafo',
  },
  showLooseNotes: {
    titleKey: 'cmdk.looseNotes.title',
    category: 'Vue',
    icon: 'web',
    keywords:
      'notes sans lien orpheline orphelines isolée isolées seules suggestions hygiène orphan orphans unlinked isolated lonely without links hygiene issues huérfana huérfanas aisladas sin enlaces sugerencias',
  },
  toggleMapFocus: {
    titleKey: 'actions.map.focus.title',
    category: 'Vue',
    icon: 'crosshair',
    keywords: 'focus enfoque reperes repères anchors hubs',
  },
  toggleForce: {
    titleKey: 'cmdk.force.title',
    category: 'Vue',
    icon: 'galaxy',
    keywords: 'force free libre layout disposition disposición graphe graph',
  },
  toggleHeatmap: {
    titleKey: 'cmdk.terrain.title',
    category: 'Vue',
    icon: 'flame',
    keywords: 'terrain heat heatmap chaleur calor relief activité activity actividad',
  },
};

export function everydayProvider(commands: EverydayCommands): CommandProvider {
  return {
    id: 'everyday',
    list: (_query, context) =>
      Object.entries(ROWS).flatMap(([name, { titleKey, placeKey, icon, ...row }]) => {
        const run = commands[name as keyof EverydayCommands];
        const isNoteKnown = (context?.noteId ?? context?.selectedNodeId) != null;
        if (!run || (name.startsWith('chooseNote') && isNoteKnown)) return [];
        return {
          ...row,
          id: `do:${name}`,
          title: translate(titleKey),
          icon: iconHtml(icon),
          run,
          ...(placeKey && { place: translate(placeKey) }),
        };
      }),
  };
}

/** For a text that is the name of nothing yet. */
export function newNoteItem(title: string, run: () => unknown): CommandItem {
  return {
    id: 'do:newNamedNote',
    title: translate('cmdk.newNote.named', { title }),
    category: 'Capture',
    icon: iconHtml('plus'),
    writes: true,
    run,
  };
}
