// The sources that the library holds: each is a folder below the one of its kind, or below that of its
// author, whose loose notes are one source together.

import { currentLocale } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { FolderEntry } from '#contract/channels/vault-scans.ts';
import { parentPath } from '../common/paths/entries.ts';
import { isSourceSheet } from '../common/structure/library.ts';
import { isInfrastructureNote } from '../common/structure/system-notes.ts';
import { type CorpusKind, getVaultConventions } from './conventions.ts';
import { SOURCES_FOLDER_NAME } from './structure.ts';

export interface CorpusEntry {
  name: string;
  /** Vault path. */
  folder: string;
  kind: CorpusKind;
  /** Only the notes right in the folder: those below it are sources of their own. */
  isLoose?: boolean;
}

/** Whether a note belongs to a source. */
export function isInCorpus({ folder, isLoose }: CorpusEntry, path: string): boolean {
  return isLoose ? parentPath(path) === folder : path.startsWith(`${folder}/`);
}

/** By name. Empty when the vault has no folder for this kind, or it cannot be listed. */
export async function listCorpora(kind: CorpusKind): Promise<CorpusEntry[]> {
  const list = getOrvane()?.vault?.listNotes;
  const home = (await getVaultConventions()).corpusFolders[kind];
  if (!list || !home) return [];
  const foldersIn = (entries: readonly FolderEntry[]) =>
    entries.filter(({ isDir, name }) => isDir && !name.startsWith('.'));
  const listed = (path: string) => inTurn(() => list(path)).catch(() => []);
  const hasSheet = (entries: readonly FolderEntry[]) =>
    entries.some(({ name, isDir }) => !isDir && isSourceSheet(name));

  async function hasNotes(entries: readonly FolderEntry[]): Promise<boolean> {
    if (entries.some(isNote)) return true;
    for (const { path } of foldersIn(entries)) if (await hasNotes(await listed(path))) return true;
    return false;
  }

  /** The folder itself, or, where one below it has a sheet, those of an author. */
  async function sourcesAt({ name, path }: FolderEntry): Promise<CorpusEntry[]> {
    const entries = await listed(path);
    if (name === SOURCES_FOLDER_NAME && entries.every((entry) => entry.name === 'log.md'))
      return [];
    const inside = await Promise.all(
      foldersIn(entries).map(async (folder) => ({ folder, entries: await listed(folder.path) })),
    );
    if (!inside.some(({ entries }) => hasSheet(entries))) return [{ name, folder: path, kind }];
    const isSource = await Promise.all(inside.map(({ entries }) => hasNotes(entries)));
    const sources = inside
      .filter((_folder, at) => isSource[at])
      .map(({ folder }): CorpusEntry => ({ name: folder.name, folder: folder.path, kind }));
    // A map of the author's notes is no text of theirs.
    const isLoose = entries.some(
      (entry) => isNote(entry) && (isSourceSheet(entry.name) || !isInfrastructureNote(entry.name)),
    );
    return isLoose ? [{ name, folder: path, kind, isLoose }, ...sources] : sources;
  }
  const found = await Promise.all(foldersIn(await listed(home)).map(sourcesAt));
  return found.flat().sort((a, b) => a.name.localeCompare(b.name, currentLocale()));
}

const KINDS = [
  'book',
  'article',
  'mental-model',
  'lens',
  'project',
] as const satisfies CorpusKind[];

/** Of all kinds, the books first. */
export async function listAllCorpora(): Promise<CorpusEntry[]> {
  return (await Promise.all(KINDS.map(listCorpora))).flat();
}

export interface FolderWalk {
  /** Notes, in the order of the listings. */
  paths: string[];
  /** Folders that could not be listed. */
  failed: string[];
}

/**
 * Of all notes below a folder, those of the source that it is: the folder of an author has its loose
 * ones.
 */
export function notesOfCorpus(folder: string, paths: readonly string[]): readonly string[] {
  const isOfAuthor = paths.some(
    (path) => isSourceSheet(path) && parentPath(parentPath(path)) === folder,
  );
  return isOfAuthor ? paths.filter((path) => parentPath(path) === folder) : paths;
}

const LISTINGS_AT_ONCE = 8;
/** What the ingest keeps of a run is no content. */
const CHECKPOINT = /^_ingest-[0-9a-f]{16}\.md$/i;

function isNote({ name, isDir }: FolderEntry): boolean {
  return !isDir && !name.startsWith('.') && name.endsWith('.md') && !CHECKPOINT.test(name);
}

let listings = 0;
const waiting: (() => void)[] = [];

/** All notes below a folder. Rejects only where there is no vault to ask. */
export async function walkMarkdownStatus(folder: string): Promise<FolderWalk> {
  const list = getOrvane()?.vault?.listNotes;
  if (!list) throw new Error('IPC unavailable');
  const entries = await inTurn(() => list(folder)).catch(() => null);
  if (!entries) return { paths: [], failed: [folder] };
  const parts = await Promise.all(
    entries.map(({ name, path, isDir }): Promise<FolderWalk> | FolderWalk => {
      if (name.startsWith('.') || CHECKPOINT.test(name)) return { paths: [], failed: [] };
      if (isDir) return walkMarkdownStatus(path);
      return { paths: name.endsWith('.md') ? [path] : [], failed: [] };
    }),
  );
  return {
    paths: parts.flatMap(({ paths }) => paths),
    failed: parts.flatMap(({ failed }) => failed),
  };
}

/** Two hundred sources are listed without a thousand calls at once. */
async function inTurn<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  if (listings >= LISTINGS_AT_ONCE) await new Promise<void>((resolve) => waiting.push(resolve));
  else listings++;
  try {
    return await ask();
  } finally {
    const next = waiting.shift();
    if (next) next();
    else listings--;
  }
}
