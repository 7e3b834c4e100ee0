import type { Move } from '#vault/common/links/moved-links.ts';
import type { WriteContext } from '#vault/common/registry/write-context.ts';

export interface WriteOptions {
  /** Refuse the write when the note no longer holds this text. */
  expectedContent?: string;
  /** The same, for a long text: its SHA-256 in hexadecimal digits. */
  expectedHash?: string;
}

export interface DeleteOptions {
  /** Refuse to delete a note that no longer holds this text: somebody wrote there. */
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
  /** As it was written, the stamp of a note included; empty for a cache. */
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

export interface NoteStart {
  text: string;
  /** Of the whole note, in bytes. */
  size: number;
}

/** Text that was typed and is not in its note yet. */
export interface NoteDraft {
  text: string;
  /** What the note held when the typing began; null for a note that was not there. */
  seen: string | null;
  /** An earlier state of the text that the note may hold by now: nobody could tell. */
  sent?: string | undefined;
}

export interface HistoryEntry {
  id: string;
  ts: number;
  action: string;
  /** The first of the paths. */
  target: string;
  actor: string;
  tool: string;
  paths: string[];
  undoable: boolean;
  /** The reason that the change was given. */
  reason?: string;
}

/** Notes that are new, changed or gone since the last message, whoever changed them. */
export interface VaultChangedPayload {
  /** All of them, those that are gone last. */
  paths: string[];
  added: string[];
  changed: string[];
  removed: string[];
  /** Those added notes that are news to the user: made outside Orvane, not only moved there. */
  arrived: string[];
  /** Titles of the notes that are there, when they are few enough to be read at once. */
  titles: Record<string, string>;
  ts: number;
}

export interface VaultChannels {
  /** Copies a note or a folder, byte for byte, to a free place. */
  'vault:duplicate': (
    fromRel: string,
    toRel: string,
    context: WriteContext,
  ) => { ok: true; path: string; kind: 'note' | 'folder'; files: number };
  /** With `toShow`, a text is refused that no pane can show: `vault:readStart` has its beginning. */
  'vault:read': (path: string, options?: { toShow?: boolean }) => string;
  /** The start of a note that is too long to be shown whole; null for the others. */
  'vault:readStart': (path: string) => NoteStart | null;
  'vault:readSafe': (path: string) => string | null;
  'vault:exists': (path: string) => boolean;
  'vault:write': (
    path: string,
    content: string,
    options: (WriteOptions & { exclusive?: true; vaultId?: string }) | undefined,
    context: WriteContext,
  ) => WrittenNote;
  /** Kept outside the vault until a write of this text succeeds; null forgets it. */
  'vault:keepDraft': (path: string, draft: NoteDraft | null) => { ok: true };
  /** What was typed and never written, before the application ended. */
  'vault:drafts': () => (NoteDraft & { path: string })[];
  /** Before something moves: links follow it at the next start, unless an empty list came since. */
  'vault:keepMoves': (moves: readonly Move[]) => { ok: true };
  'vault:keptMoves': () => Move[];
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
  'vault:delete': (
    path: string,
    options: DeleteOptions | undefined,
    context: WriteContext,
  ) => { ok: true; path: string };
  'vault:discardTemp': (path: string, context: WriteContext) => { ok: true; path: string };
  'vault:writeHistory': () => HistoryEntry[];
  /** Whether nobody but Orvane ever wrote this file, as far as one can tell. */
  'vault:isOwnWork': (path: string) => boolean;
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
  /** Images, sounds and videos that pages show, by the paths in their addresses. */
  'vault:mediaChanged': { paths: string[] };
  'vault:assetsChanged': { assets: string[]; ts: number };
  'vault:documentsChanged': { docs: string[]; ts: number };
}
