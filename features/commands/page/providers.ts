// Where the rows of the command bar come from: what the window can do, and the notes.

import { iconHtml } from '#base/common/icons.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { LAYER_NAMES } from '#features/graph/common/types.ts';
import { baseName, noteTitle, parentPath } from '#vault/common/paths/entries.ts';
import { fileKindStyleOf } from '#vault/page/file-kinds.ts';
import { paletteActions } from './actions/catalogue.ts';
import type { ActionPorts } from './actions/ports.ts';
import { dispatchAction } from './dispatch.ts';
import type { CommandItem } from './rows.ts';
import type { UiContext } from './ui-context.ts';

export interface CommandProvider {
  id: string;
  /** The bar finds among the rows what the query means. */
  list(query: string, context: UiContext | null): readonly CommandItem[];
}

/** What the window can do at this moment. */
export function actionsCommandProvider(ports: ActionPorts): CommandProvider {
  return {
    id: 'actions',
    list: () =>
      paletteActions(ports).flatMap((action) => {
        const { cmdk, titleKey, descKey, keywords, trust } = action;
        if (!cmdk) return [];
        const { id, category, icon, words = '' } = cmdk;
        return {
          id,
          category,
          keywords: `${keywords} ${words}`,
          title: translate(cmdk.titleKey ?? titleKey),
          subtitle: translate(descKey),
          icon: iconHtml(icon),
          writes: trust !== 'navigate',
          run: () => void dispatchAction(action, {}, { surface: 'cmdk', ports }),
        };
      }),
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
  const about = {
    category: 'Vue',
    keywords: 'calque layer capa tensions contradictions tensiones contradicciones',
  };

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
        id: 'layer:tensions',
        ...about,
        icon: iconHtml('bolt'),
        title: translate(`cmdk.layer.tensions.${layers.isOn('tensions') ? 'hide' : 'show'}`),
        run: () => toggle('tensions'),
      },
      {
        id: 'layer:lacunes',
        ...about,
        icon: iconHtml('map'),
        keywords: 'calque layer capa lacunes gaps missing notes manquantes lagunas huecos faltan',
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

const NOTES_WITHOUT_QUERY = 10;

export function indexCategoriesProvider({
  notes,
  openNote,
  recentNotes = () => [],
  isStarterNote = () => false,
}: {
  /** By their paths; the map grows. */
  notes: ReadonlyMap<string, GraphNote>;
  openNote(path: string): unknown;
  /** Paths, the last opened first. */
  recentNotes?(): readonly string[];
  /** Notes that the application brought along. */
  isStarterNote?(path: string): boolean;
}): CommandProvider {
  const rows = new WeakMap<GraphNote, CommandItem>();
  const icon = iconHtml('doc');
  let listed: { notes: GraphNote[]; titles: unknown[]; rows: CommandItem[] } | undefined;
  let comparedIn: UiContext | null = null;

  function rowOf(note: GraphNote): CommandItem {
    const { id, layer_index: layer = -1 } = note;
    const title = noteTitle(note);
    const known = rows.get(note);
    if (known?.title === title && known.subtitle === id) return known;
    const category = LAYER_NAMES[layer] ?? 'Note';
    const place = placeOf(id);
    const about = { id: `n:${id}`, title, subtitle: id, category, place, icon, keywords: id };
    const row: CommandItem = { ...about, run: () => openNote(id) };
    rows.set(note, row);
    return row;
  }

  /** The same list as long as the notes are the same. They are compared once while the bar is open. */
  function listAll(context: UiContext | null): readonly CommandItem[] {
    const isCompared =
      context !== null && context === comparedIn && listed?.notes.length === notes.size;
    comparedIn = context;
    if (listed && (isCompared || isSame(listed.notes, listed.titles))) return listed.rows;
    const all = [...notes.values()];
    listed = { notes: all, titles: all.map(({ title }) => title), rows: all.map(rowOf) };
    return listed.rows;
  }

  function isSame(known: readonly GraphNote[], titles: readonly unknown[]): boolean {
    if (known.length !== notes.size) return false;
    let at = 0;
    for (const note of notes.values()) {
      if (note !== known[at] || note.title !== titles[at]) return false;
      at++;
    }
    return true;
  }

  return {
    id: 'notes',
    list(query, context) {
      if (query.trim() !== '') return listAll(context);
      const first = new Set<GraphNote>();
      for (const path of recentNotes()) {
        const note = notes.get(path);
        if (note) first.add(note);
      }
      for (const note of notes.values()) {
        if (first.size >= NOTES_WITHOUT_QUERY) break;
        if (!isStarterNote(note.id)) first.add(note);
      }
      return Array.from(first, rowOf);
    },
  };
}

/** What is in the vault beside its notes: documents, pictures, tables. */
export function filesProvider({
  list,
  open,
}: {
  /** Paths; a new list when one of them changes. */
  list(): readonly string[];
  open(path: string): unknown;
}): CommandProvider {
  let listed: readonly string[] = [];
  let rows: CommandItem[] = [];

  const rowOf = (path: string): CommandItem => ({
    id: `f:${path}`,
    title: baseName(path),
    subtitle: path,
    keywords: path,
    category: 'Fichier',
    place: placeOf(path),
    icon: iconHtml(fileKindStyleOf(path).icon),
    run: () => open(path),
  });

  return {
    id: 'files',
    list(query) {
      if (query.trim() === '') return [];
      if (listed !== list()) {
        listed = list();
        rows = listed.map(rowOf);
      }
      return rows;
    },
  };
}

function placeOf(path: string): string {
  return parentPath(path).replaceAll('/', ' / ');
}
