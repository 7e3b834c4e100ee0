// Where the rows of the command bar come from: what the user is looking at, what the window can do,
// and the notes.

import { iconHtml } from '#base/common/icons.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { noteFileName } from '#vault/common/structure/system-notes.ts';
import { PALETTE_ACTIONS, type PalettePorts } from './palette.ts';
import type { CommandItem } from './rows.ts';
import type { UiContext } from './ui-context.ts';

export interface CommandProvider {
  id: string;
  /** The bar finds among the rows what the query means. */
  list(query: string, context: UiContext | null): readonly CommandItem[];
}

export interface ContextCommands {
  openNoteInReader(path: string): unknown;
  /** For the folder of the selected note. */
  regenerateMoc(): unknown;
  showFlashcards?(path: string): unknown;
  getNodeTitle(path: string): string | undefined;
}

export function contextProvider(commands: ContextCommands): CommandProvider {
  const { openNoteInReader, regenerateMoc, showFlashcards, getNodeTitle } = commands;
  const nameOf = (path: string) => getNodeTitle(path) || noteFileName(path);
  const category = 'Contexte';
  return {
    id: 'context',
    list(_query, context) {
      const { selectedNodeId: selected, noteId, noteTitle } = context ?? {};
      const rows: CommandItem[] = [];
      if (selected && selected !== noteId) {
        rows.push({
          id: 'ctx:open-selected',
          title: translate('cmdk.ctx.openSelected'),
          subtitle: nameOf(selected),
          category,
          icon: iconHtml('expand'),
          keywords: 'open ouvrir note sélection selected reader',
          run: () => openNoteInReader(selected),
        });
      }
      if (selected) {
        rows.push({
          id: 'ctx:regen-moc',
          title: translate('cmdk.ctx.regenMoc'),
          subtitle: nameOf(selected),
          category,
          icon: iconHtml('map'),
          keywords: 'moc regenerate régénérer dossier folder',
          run: regenerateMoc,
        });
      }
      if (noteId && showFlashcards) {
        rows.push({
          id: 'ctx:review-note',
          title: translate('cmdk.ctx.reviewNote'),
          subtitle: noteTitle || nameOf(noteId),
          category,
          icon: iconHtml('cards'),
          keywords: 'flashcards réviser review srs cartes',
          run: () => showFlashcards(noteId),
        });
      }
      return rows;
    },
  };
}

export function actionsCommandProvider(ports: PalettePorts): CommandProvider {
  return {
    id: 'actions',
    list: (_query, context) =>
      PALETTE_ACTIONS.filter(({ isAvailable }) => isAvailable?.(ports, context) ?? true).map(
        ({ id, titleKey, category, icon, keywords, run }) => ({
          ...{ id, category, keywords, title: translate(titleKey), icon: iconHtml(icon) },
          run: () => run(ports),
        }),
      ),
  };
}

export interface LayerCommands {
  isOn(layer: 'tensions' | 'lacunes'): boolean;
  setTensions(on: boolean): Promise<void>;
  setLacunes(on: boolean): Promise<void>;
  getStats(): { tensionCount: number; lacuneCount: number };
  /** Brings the universe forward. */
  showUniverse(): void;
}

/** The layers over the universe that are off until asked for. */
export function layersProvider(layers: LayerCommands): CommandProvider {
  const about = { category: 'Vue', keywords: 'calque layer capa tensions contradictions' };

  async function toggle(layer: 'tensions' | 'lacunes'): Promise<void> {
    const isOn = !layers.isOn(layer);
    if (isOn) layers.showUniverse();
    await (layer === 'tensions' ? layers.setTensions(isOn) : layers.setLacunes(isOn));
    if (!isOn) return;
    const { tensionCount, lacuneCount } = layers.getStats();
    const n = layer === 'tensions' ? tensionCount : lacuneCount;
    eventBus.emit('toast:info', { message: translate(`cmdk.layer.${layer}.found`, { n }) });
  }

  return {
    id: 'layers',
    list: () => [
      {
        ...{ id: 'layer:tensions', ...about, icon: iconHtml('bolt') },
        title: translate(`cmdk.layer.tensions.${layers.isOn('tensions') ? 'hide' : 'show'}`),
        run: () => toggle('tensions'),
      },
      {
        ...{ id: 'layer:lacunes', ...about, icon: iconHtml('map') },
        keywords: 'calque layer capa lacunes gaps missing notes manquantes',
        title: translate(`cmdk.layer.lacunes.${layers.isOn('lacunes') ? 'hide' : 'show'}`),
        run: () => toggle('lacunes'),
      },
    ],
  };
}

interface GraphNote {
  id: string;
  title?: string;
  layer_index?: number;
}

const LAYERS = ['Resources', 'Technical', 'Concepts', 'Ideas'];
const NOTES_WITHOUT_QUERY = 10;

/** `nodes` is the graph's own list, which grows. */
export function indexCategoriesProvider({
  nodes,
  openNote,
  isStarterNote = () => false,
}: {
  nodes: readonly GraphNote[];
  openNote(path: string): unknown;
  /** Notes that the application brought along. */
  isStarterNote?(path: string): boolean;
}): CommandProvider {
  const rows = new WeakMap<GraphNote, CommandItem>();
  const icon = iconHtml('doc');

  function rowOf(note: GraphNote): CommandItem {
    const { id, layer_index: layer = -1 } = note;
    const title = note.title || noteFileName(id) || id;
    const known = rows.get(note);
    if (known?.title === title && known.subtitle === id) return known;
    const category = LAYERS[layer] ?? 'Note';
    const about = { id: `n:${id}`, title, subtitle: id, category, icon, keywords: id };
    const row: CommandItem = { ...about, run: () => openNote(id) };
    rows.set(note, row);
    return row;
  }

  return {
    id: 'notes',
    list(query) {
      if (query.trim() !== '') return nodes.map(rowOf);
      const first: CommandItem[] = [];
      for (const note of nodes) {
        if (first.length === NOTES_WITHOUT_QUERY) break;
        if (!isStarterNote(note.id)) first.push(rowOf(note));
      }
      return first;
    },
  };
}
