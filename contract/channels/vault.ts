// The channels over the notes, files and folders of the vault.

import type { Move } from '#vault/common/links/moved-links.ts';
import type { NoteIndexEntry } from '#vault/common/note-index/entry.ts';
import type { WriteContext } from '#vault/common/registry/write-context.ts';
import type { PickerHint, UniverseCandidate, UniverseRefusal } from './universe.ts';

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

/** Text that was typed and is not in its note yet. */
export interface NoteDraft {
  text: string;
  /** What the note held when the typing began; null for a note that was not there. */
  seen: string | null;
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

/** A file or folder that stands directly in a folder. */
export interface FolderEntry {
  name: string;
  isDir: boolean;
  path: string;
}

export interface SearchHit {
  path: string;
  /** The line that holds the words, at most 200 characters of it. */
  snippet: string;
  /** From 1. */
  line: number;
}

export interface RecentNote {
  path: string;
  /** Milliseconds since the epoch, with their fraction. */
  mtime: number;
  size: number;
}

export interface WikilinkEdges {
  nodes: { id: string; label: string }[];
  /** One for each pair of linked notes; `weight` counts their links, both ways. */
  edges: { source: string; target: string; weight: number }[];
  latestMtime: number;
  /** True when `maxFiles` was reached. */
  truncated: boolean;
  fileCount: number;
}

export interface ContradictionsAndLinks {
  /** `b` is written as a link in a callout of note `a`, which says that it contradicts it. */
  contradictions: { a: string; b: string }[];
  /** By the name that links use; `citers` are some of the notes that do. */
  linkCounts: Record<string, { count: number; citers: string[] }>;
}

/** A note that gathers the notes on a topic. */
export interface MapOfContent {
  path: string;
  topic: string;
}

export interface DomainActivity {
  days: number;
  /** The most notes of one domain changed on one day. */
  max: number;
  /** The liveliest first; those that rest are there too. */
  domains: {
    /** A top folder, or one and a folder in it, such as "Projects/Site". */
    domain: string;
    /** Notes last changed on each day, the oldest day first, in hundredths of `max`. */
    series: number[];
    total: number;
    active: number;
    /** Whole milliseconds since the epoch. */
    lastTouchedAt: number;
    /** The note that was changed last. */
    entryPath: string;
  }[];
}

export interface IndexScan {
  notes: { path: string; mtime: number; content: string }[];
  /** In place of the notes, when asked for: what the index says of them, a tenth of their size. */
  entries?: NoteIndexEntry[];
  /** With the entries: the index in the vault says just the same. */
  isKept?: boolean;
  truncated: boolean;
}

export type NoteKind = 'note' | 'moc' | 'daily' | 'source' | 'scratch';
export type LengthClass = 'stub' | 'normal' | 'longform' | 'wallOfText';
/** Days since the last change, at most; `older` has no bound. */
export type AgeClass = 'd7' | 'd30' | 'd90' | 'd365' | 'older';

/** A note whose links no longer led where they had led. */
export interface RelinkedNote {
  path: string;
  content: string;
  /** The text in which they do. */
  relinked: string;
  /** False when a link is lost: its note has a name that no link can hold. */
  isComplete: boolean;
}

export interface VaultAnalytics {
  contentStats: {
    lengthHistogram: Record<LengthClass, number>;
    /** Share of notes with a well-formed header. */
    frontmatterRate: number;
    topTags: { tag: string; count: number }[];
    noteTypes: Record<NoteKind, number>;
    languages: Record<'fr' | 'en' | 'other', number>;
  };
  writingPatterns: {
    /** One entry for each day with notes, oldest first; a day is "2026-03-05" where the user is. */
    githubHeatmap: { date: string; count: number }[];
    /** By weekday, from Sunday, then by hour. */
    hourDayHeatmap: number[][];
    streak: { current: number; best: number };
    coldSpots: { folder: string; daysSince: number }[];
  };
  contentAge: { folders: { folder: string; buckets: Record<AgeClass, number> }[]; total: number };
  healthReport: {
    orphans: number;
    broken: number;
    stale: number;
    mocCoverageRatio: number;
    flags: { kind: 'orphan' | 'broken' | 'stale' | 'moc' | 'hub'; msg: string }[];
  };
  meta: { fileCount: number; rootName: string; elapsedMs: number };
}

export interface VaultAsset {
  path: string;
  /** In lower case, with its dot. */
  ext: string;
  bytes: number;
  /** Whole milliseconds. */
  mtime: number;
}

export type FileBytes =
  | { ok: true; bytes: Uint8Array; size: number }
  | { ok: false; reason: 'missing' | 'too-large'; size: number; limit: number };

export interface PdfText {
  text: string;
  pageTexts: string[];
  pages: number;
  info: Record<string, string>;
  title: string;
  author: string;
}

/** A page as a PNG image. */
export interface PdfPage {
  data: Uint8Array;
  width: number;
  height: number;
  /** Pages of the document. */
  total: number;
}

export interface PdfImages {
  cover: { data: Uint8Array; width: number; height: number } | null;
  images: { page: number; data: Uint8Array; width: number; height: number }[];
}

/** The shape of a folder: how many notes lie where, never what they say. */
export interface FolderStructure {
  exists: boolean;
  /** Folders on the first two levels, with the notes anywhere below them. */
  folders: { path: string; notes: number }[];
  rootNotes: number;
  totalNotes: number;
  /** True when the folder was too large or too deep to be seen whole. */
  truncated: boolean;
}

export interface CreatedUniverse {
  ok: boolean;
  /** Only when `ok` is false. */
  code?: UniverseRefusal;
  root: string;
  name: string;
  createdFolders: string[];
  failed: { folder: string; reason: string }[];
}

export interface VaultChannels {
  /** Null when the dialog was cancelled. */
  'vault:pickStandaloneFolder': (
    hint?: PickerHint,
  ) =>
    | { path: string }
    | { error: 'universes-root'; universes: { name: string; absPath: string }[] }
    | { error: 'sensitive-vault-root' }
    | null;
  'vault:pickParentFolder': (hint?: PickerHint) => { path: string } | null;
  'vault:pickFolderInVault': (
    labels?: { title?: string; buttonLabel?: string },
    startRel?: string,
  ) => { rel: string } | { error: 'outside-vault' } | null;
  'vault:getDefaultStandalonePath': () => string;
  'vault:getUniversesDir': () => string;
  'vault:inspectPath': (absPath: string) => { exists: boolean; empty: boolean };
  'vault:inspectStructure': (absPath: string) => FolderStructure;
  'vault:initStandaloneStructure': (
    absPath: string,
    folders: string[],
    context: WriteContext,
  ) => {
    ok: true;
    root: string;
    createdFolders: string[];
    failed: { folder: string; reason: string }[];
  };
  /** Reads only. A path may lie anywhere on the disk. */
  'vault:universeCandidate': (request: { name: string } | { path: string }) => UniverseCandidate;
  /** The main process makes the folder's name out of `name`. The universe does not open yet. */
  'vault:createUniverse': (
    request: { name: string; folders: readonly string[] },
    context: WriteContext,
  ) => CreatedUniverse;
  /** Copies a note or a folder, byte for byte, to a free place. */
  'vault:duplicate': (
    fromRel: string,
    toRel: string,
    context: WriteContext,
  ) => { ok: true; path: string; kind: 'note' | 'folder'; files: number };
  /** Images, newest first, at most 200. */
  'vault:listAssets': () => VaultAsset[];
  'vault:readBinary': (path: string, maxBytes?: number) => FileBytes;
  'vault:reveal': (path: string) => { ok: true };
  'vault:renderPdfPage': (path: string, page?: number, scale?: number) => PdfPage | null;
  'vault:parsePDF': (path: string) => PdfText;
  'vault:extractPDFImages': (path: string) => PdfImages;
  /** Files an uploaded PDF below the vault's knowledge folder; never replaces one. */
  'vault:savePDF': (
    filename: string,
    bytes: Uint8Array | ArrayBuffer,
    knowledgeRoot: string,
    context: WriteContext,
  ) => { path: string; size: number };
  /** Replaces what stands at `path`. */
  'vault:writeBinary': (
    path: string,
    bytes: Uint8Array | ArrayBuffer,
    context: WriteContext,
  ) => { path: string; size: number };
  /** Files something dropped by the user under its own name or, when taken, the next free one. */
  'vault:importFile': (
    file: { name: string; dest?: string; bytes: Uint8Array | ArrayBuffer },
    context: WriteContext,
  ) => { path: string; size: number; renamedTo: string | null };
  'vault:appendSourcesLog': (
    line: string,
    knowledgeRoot: string,
    context: WriteContext,
  ) => { ok: true };
  /** The time of a folder is that of its newest note. */
  'vault:stat': (path: string) => { mtime: number; isDir: boolean } | null;
  'vault:list': (folder: string) => FolderEntry[];
  'vault:search': (query: string) => SearchHit[];
  /** Newest first. */
  'vault:recentMtimes': (sinceTs?: number, limit?: number) => RecentNote[];
  /** `vaultPath` may name another vault that the application knows. */
  'vault:scanWikilinkEdges': (options?: { vaultPath?: string; maxFiles?: number }) => WikilinkEdges;
  'vault:scanContradictionsAndLinks': () => ContradictionsAndLinks;
  'vault:scanMOCs': () => MapOfContent[];
  /** Of the last 7 to 90 days. */
  'vault:domainActivity': (days?: number) => DomainActivity;
  'vault:fullAnalytics': (options?: { vaultPath?: string }) => VaultAnalytics;
  'vault:scanIndex': (options?: {
    maxFiles?: number;
    maxBytesPerNote?: number;
    asEntries?: boolean;
  }) => IndexScan;
  /** `ready` is false until the watcher has looked once. */
  /** What is left to do once notes or folders have moved. Looks at all notes, or `only` at some. */
  'vault:movedLinks': (moves: readonly Move[], only?: readonly string[]) => RelinkedNote[];
  'vault:documents': () => { docs: string[]; ready: boolean };
  'vault:assets': () => { assets: string[]; ready: boolean };
  'vault:read': (path: string) => string;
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
