// Dragging rows of the tree onto a folder moves them there.

import { canDropInto, parentPath, type TreeEntry } from '#vault/common/paths/entries.ts';
import { FOLDERS_SECTION } from './state.ts';

const TREE_PATHS_MIME = 'application/x-orvane-tree-paths';

/** A closed folder under the pointer opens after this time. */
const EXPAND_DELAY_MS = 650;

export interface TreeDragOptions {
  /** What is dragged with the entry: a whole selection, or the entry alone. */
  entriesOf(entry: TreeEntry): TreeEntry[];
  isExpanded(folder: string): boolean;
  expand(folder: string): void;
  onDrop(entries: readonly TreeEntry[], folder: string): void;
}

/** Takes only what was dragged from `body` itself. Answers what ends it. */
export function installTreeDragDrop(body: HTMLElement, options: TreeDragOptions): () => void {
  let dragged: TreeEntry[] | null = null;
  let highlighted: HTMLElement | null = null;
  let highlightedAt = 0;

  const listeners = new AbortController();
  const on = <Name extends 'dragstart' | 'dragover' | 'drop' | 'dragend' | 'dragleave'>(
    name: Name,
    listener: (event: DragEvent) => void,
  ) => body.addEventListener(name, listener, { signal: listeners.signal });

  on('dragstart', ({ target, dataTransfer }) => {
    const row = (target as Element).closest<HTMLElement>('.ft-row[draggable="true"]');
    const path = row?.dataset.path;
    if (!row || !path || !dataTransfer) return;
    const kind = row.classList.contains('ft-row-folder') ? 'folder' : 'note';
    dragged = options.entriesOf({ path, kind });
    dataTransfer.setData(TREE_PATHS_MIME, JSON.stringify(dragged.map(({ path }) => path)));
    dataTransfer.effectAllowed = 'move';
  });

  on('dragover', (event) => {
    const folder = allowedFolder(event);
    if (folder === null) return highlight(null);
    event.preventDefault();
    event.dataTransfer!.dropEffect = 'move';
    const target = event.target as Element;
    const row = target.closest<HTMLElement>('.ft-row-folder');
    highlight(row?.dataset.path === folder ? row : target.closest<HTMLElement>('.ft-section'));
    openAfterRest(event.timeStamp);
  });

  on('drop', (event) => {
    const folder = allowedFolder(event);
    const entries = dragged;
    stop();
    if (folder === null || !entries) return;
    event.preventDefault();
    options.onDrop(entries, folder);
  });

  on('dragend', stop);
  on('dragleave', ({ relatedTarget }) => {
    if (!body.contains(relatedTarget as Node | null)) highlight(null);
  });

  return () => {
    listeners.abort();
    stop();
  };

  /** Where a drop would lead now; null where it is not taken. */
  function allowedFolder({ target, dataTransfer }: DragEvent): string | null {
    if (!dragged || !dataTransfer?.types.includes(TREE_PATHS_MIME)) return null;
    const folder = dropFolderOf(target as Element);
    return folder !== null && canDropInto(dragged, folder) ? folder : null;
  }

  function highlight(element: HTMLElement | null): void {
    if (element === highlighted) return;
    highlighted?.classList.remove('ft-drop-target');
    highlighted = element;
    element?.classList.add('ft-drop-target');
    highlightedAt = performance.now();
  }

  /** Only a pointer that is still there opens a folder: on a busy computer, news of it come late. */
  function openAfterRest(now: number): void {
    const folder = highlighted?.dataset.path;
    if (folder === undefined || now - highlightedAt < EXPAND_DELAY_MS) return;
    if (!options.isExpanded(folder)) options.expand(folder);
  }

  function stop(): void {
    dragged = null;
    highlight(null);
  }
}

/** The folder into which a drop on `element` leads; null outside the folders. */
function dropFolderOf(element: Element | null): string | null {
  if (!element?.closest(`[data-section="${FOLDERS_SECTION}"]`)) return null;
  const row = element.closest<HTMLElement>('.ft-row[data-path]');
  const path = row?.dataset.path ?? '';
  return row?.classList.contains('ft-row-folder') ? path : parentPath(path);
}
