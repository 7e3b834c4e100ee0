// The sources that the library holds: each is a folder below the one of its kind, or below that of its
// author.

import { currentLocale } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { FolderEntry } from '#contract/channels/vault-scans.ts';
import { isSourceSheet } from '../common/structure/library.ts';
import { type CorpusKind, getVaultConventions } from './conventions.ts';

export interface CorpusEntry {
  name: string;
  /** Vault path. */
  folder: string;
  kind: CorpusKind;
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
    entries.some(({ name }) => isSourceSheet(name));

  /** Those of an author, where the folder is no source itself. */
  async function sourcesAt(folder: FolderEntry): Promise<FolderEntry[]> {
    const entries = await listed(folder.path);
    if (hasSheet(entries)) return [folder];
    const inside = foldersIn(entries);
    const isSource = await Promise.all(
      inside.map(async ({ path }) => hasSheet(await listed(path))),
    );
    const sources = inside.filter((_folder, at) => isSource[at]);
    return sources.length > 0 ? sources : [folder];
  }
  const found = await Promise.all(foldersIn(await listed(home)).map(sourcesAt));
  return found
    .flat()
    .map(({ name, path }) => ({ name, folder: path, kind }))
    .sort((a, b) => a.name.localeCompare(b.name, currentLocale()));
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

const LISTINGS_AT_ONCE = 8;
/** What the ingest keeps of a run is no content. */
const CHECKPOINT = /^_ingest-[0-9a-f]{16}\.md$/i;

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
