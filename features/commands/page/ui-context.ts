// What the user is looking at.

import { getPaneCurrentId, getReaderContext } from '#base/page/handles.ts';
import { topWindowId } from '#base/ui/windows/manager.ts';
import { noteBaseName } from '#vault/common/paths/entries.ts';

export interface UiContext {
  shell: 'hub' | 'scene';
  hubView: string | null;
  topWindow: string | null;
  /** The open note. */
  noteId: string | null;
  noteTitle: string | null;
  /** The note selected in the graph. */
  selectedNodeId: string | null;
  selectionText: string | null;
}

const HUB_VIEWS = ['dashboard', 'kanban', 'settings', 'bibliotheque'];
const SELECTION_CHARACTERS = 600;

export function readUiContext({
  getSelectedNodeId,
  getNoteTitle,
}: {
  getSelectedNodeId?(): string | null;
  getNoteTitle?(id: string): string | undefined;
} = {}): UiContext {
  const { classList, dataset } = document.body;
  const noteId = known(() => getReaderContext()?.getCurrentId()) ?? known(getPaneCurrentId);
  const selection = known(() => getReaderContext()?.getSelectedText())?.trim();
  return {
    shell: classList.contains('tx-view-hub') ? 'hub' : 'scene',
    hubView: HUB_VIEWS.find((view) => view === dataset.hubView) ?? null,
    topWindow: known(topWindowId),
    noteId,
    noteTitle: noteId && (known(() => getNoteTitle?.(noteId)) || noteBaseName(noteId)),
    selectedNodeId: known(() => getSelectedNodeId?.()),
    selectionText: selection ? selection.slice(0, SELECTION_CHARACTERS) : null,
  };
}

/** Whoever cannot answer knows nothing. */
function known<Value>(ask: () => Value | null | undefined): Value | null {
  try {
    return ask() ?? null;
  } catch {
    return null;
  }
}
