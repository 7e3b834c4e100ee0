// The channel behind the folder tree's native menus.

export type TreeMenuKind = 'note' | 'folder' | 'multi' | 'blank';

/** The page words everything; the main process draws the menu and answers what was chosen. */
export interface TreeMenuRequest {
  kind: TreeMenuKind;
  hasDelete: boolean;
  hasOpenSide: boolean;
  /** By action; an action without a label shows its own name. */
  labels: Record<string, string>;
  /** When a note or folder was changed last. */
  mtimeLabel?: string;
  /** How many entries are selected. */
  selectionLabel?: string;
  /** For `blank`: what can be shown again. */
  hiddenPaths?: { path: string; label: string }[];
  publish?: 'unpublished' | 'published';
  /** Required with `publish`. */
  publishLabels?: Record<string, string>;
  /** Where the published site lies. */
  publishInfo?: string;
}

export interface TreeChannels {
  /** The chosen action, such as "rename" or "unhide:Notes/a.md"; null when the menu was closed. */
  'tree:contextMenu': (request: TreeMenuRequest) => string | null;
}
