// A title that changed anywhere shows everywhere, and the window bears that of the open note.

import { eventBus } from '#base/page/event-bus.ts';
import type { PanelHandles } from '#features/graph/page/assemble.ts';
import { onVaultChange } from '#vault/page/vault-changes.ts';

/**
 * To be called before the panels are built: they hear of a title when the graph has it, and read it
 * there.
 */
export function followTitles(
  { nodeById, noteLabels }: Pick<PanelHandles, 'nodeById' | 'noteLabels'>,
  refreshTree: () => void,
): void {
  let refreshes = false;
  onVaultChange(({ titles }) => {
    for (const [id, title] of Object.entries(titles)) {
      eventBus.emit('note:title-changed', { id, title });
    }
  });
  eventBus.on('note:title-changed', ({ id, title }) => {
    const node = nodeById.get(id);
    if (!node || !title || node.title === title) return;
    node.title = title;
    noteLabels.setText(id, title);
    if (refreshes) return;
    refreshes = true;
    queueMicrotask(() => {
      refreshes = false;
      refreshTree();
    });
  });
}

/** To be called after `followTitles`: it reads the title that a change has left behind. */
export function nameWindow(titleOf: (path: string) => string): void {
  const ownName = document.title;
  let openNote: string | null = null;
  const refresh = () => {
    document.title = openNote === null ? ownName : `${titleOf(openNote)} · Orvane`;
  };
  eventBus.on('note:opened', ({ id }) => {
    openNote = id;
    refresh();
  });
  eventBus.on('note:title-changed', refresh);
  eventBus.on('graph:changed', refresh); // a new note has its title from then on
}
