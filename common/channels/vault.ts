// The channels over the notes, files and folders of the vault.

import type { WriteContext } from '../write-context.ts';

export interface WriteOptions {
  /** Refuse the write when the note no longer holds this text. */
  expectedContent?: string;
}

export interface CreateOptions {
  /** `vaultRoot` of `app.info()`, character for character: the vault that the page means. */
  vaultId?: string;
}

/** What a note holds after a write, its provenance stamp included. */
export interface WrittenNote {
  ok: true;
  path: string;
  title: string;
  content: string;
  actionId: string;
}

export interface WrittenProperties {
  ok: true;
  path: string;
  changed: boolean;
  title: string;
  applied: Record<string, unknown>;
  content: string;
}

export interface HistoryEntry {
  id: string;
  ts: number;
  action: string;
  target: string;
  actor: string;
  tool: string;
  paths: string[];
  undoable: boolean;
}

export interface VaultChangedPayload {
  paths: string[];
  /** Titles of the changed notes, when they are few enough to be read at once. */
  titles: Record<string, string>;
  ts: number;
}

export interface VaultChannels {
  'vault:read': (path: string) => string;
  'vault:readSafe': (path: string) => string | null;
  'vault:exists': (path: string) => boolean;
  'vault:write': (
    path: string,
    content: string,
    options: (WriteOptions & { exclusive?: true; vaultId?: string }) | undefined,
    context: WriteContext,
  ) => WrittenNote;
  'vault:writeProperties': (
    path: string,
    patch: Record<string, unknown>,
    context: WriteContext,
  ) => WrittenProperties;
  'vault:createFolder': (path: string, context: WriteContext) => { ok: true; path: string };
  'vault:rename': (
    oldPath: string,
    newPath: string,
    context: WriteContext,
  ) => { ok: true; oldPath: string; newPath: string; actionId?: string };
  'vault:delete': (path: string, context: WriteContext) => { ok: true; path: string };
  'vault:discardTemp': (path: string, context: WriteContext) => { ok: true; path: string };
  'vault:writeHistory': () => HistoryEntry[];
  'vault:undoWrite': (id: string, context: WriteContext) => { ok: true };
  'vault:validateProvenance': (path: string, context: WriteContext) => { ok: true };
  'vault:localUndoRead': (key: string) => string | null;
  'vault:localUndoWrite': (key: string, content: string, context: WriteContext) => { ok: true };
  'vault:localUndoRemove': (key: string, context: WriteContext) => { ok: true };
  'vault:restoreLocalNote': (
    key: string,
    path: string,
    content: string,
    context: WriteContext,
  ) => { ok: true };
}

export interface VaultEvents {
  'vault:changed': VaultChangedPayload;
  'vault:assetsChanged': { assets: string[]; ts: number };
  'vault:documentsChanged': { docs: string[]; ts: number };
}
