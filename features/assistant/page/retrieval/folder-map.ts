// The notes of the vault by folder, in few words: what a model can know without reading any.

import { clipText } from '#base/common/prose/cuts.ts';
import type { NoteIndexEntry } from '#vault/common/note-index/entry.ts';
import type { NoteIndexManifest } from '#vault/common/note-index/model.ts';
import { isKivoBlindPath } from '#vault/common/paths/index-infra.ts';
import { seenNotes } from '../request/seen-notes.ts';

export type FolderNote = Pick<NoteIndexEntry, 'path' | 'title' | 'summary' | 'tags' | 'mtime'>;

export interface FolderEntry {
  /** Empty for the root. */
  path: string;
  /** Also of those that are left out of `notes`. */
  noteCount: number;
  notes: readonly FolderNote[];
}

export interface FolderMap {
  /** The fullest first. */
  folders: readonly FolderEntry[];
  totalNotes: number;
}

export const EMPTY_FOLDER_MAP: FolderMap = { folders: [], totalNotes: 0 };

const SUMMARY_CHARS = 140;
const { compare } = new Intl.Collator('fr');
const maps = new WeakMap<readonly NoteIndexEntry[], FolderMap>();

/** Without what Kivo must not see. Worked out once for each state of the vault. */
export function currentFolderMap(manifest: NoteIndexManifest | null): FolderMap {
  if (!manifest) return EMPTY_FOLDER_MAP;
  const notes = seenNotes(manifest);
  let map = maps.get(notes);
  if (!map) {
    map = withoutBlindNotes(buildFolderMap(manifest));
    maps.set(notes, map);
  }
  return map;
}

export function buildFolderMap(manifest: NoteIndexManifest | null): FolderMap {
  const entries = Object.values(manifest?.entries ?? {});
  const groups = Map.groupBy(entries, ({ path }) => groupOf(path));
  const folders = [...groups].map(([path, entries]): FolderEntry => {
    const notes = entries
      .map(({ path, title, summary, tags, mtime }): FolderNote => {
        return { path, title, tags, mtime, ...(summary !== undefined && { summary }) };
      })
      .sort((a, b) => b.mtime - a.mtime || compare(a.path, b.path));
    return { path, noteCount: notes.length, notes };
  });
  folders.sort((a, b) => b.noteCount - a.noteCount || compare(a.path, b.path));
  return { folders, totalNotes: entries.length };
}

/** The same map when there is nothing to leave out. */
export function withoutBlindNotes(map: FolderMap): FolderMap {
  const isSeen = ({ path }: FolderNote) => !isKivoBlindPath(path);
  if (map.folders.every(({ notes }) => notes.every(isSeen))) return map;
  const folders = map.folders
    .map((folder) => {
      const notes = folder.notes.filter(isSeen);
      return { ...folder, notes, noteCount: Math.min(folder.noteCount, notes.length) };
    })
    .filter(({ notes }) => notes.length > 0);
  return { folders, totalNotes: folders.reduce((sum, { noteCount }) => sum + noteCount, 0) };
}

/** The folders first, then as many of their notes as fit. Empty when nothing does. */
export function renderFolderMap({ folders }: FolderMap, maxChars: number): string {
  let used = 0;
  const fits = (line: string): boolean => {
    const isIn = used + line.length + 1 <= maxChars;
    if (isIn) used += line.length + 1;
    return isIn;
  };
  const shown: { folder: FolderEntry; lines: string[] }[] = [];
  for (const folder of folders) {
    const { path, noteCount } = folder;
    const header = `## ${path || '(racine)'} — ${noteCount} note${noteCount > 1 ? 's' : ''}`;
    if (!fits(header)) break;
    shown.push({ folder, lines: [header] });
  }
  for (const { folder, lines } of shown) {
    for (const { path, summary } of folder.notes) {
      const line = `- ${path}${summary ? ` — ${clipText(summary, SUMMARY_CHARS)}` : ''}`;
      if (!fits(line)) break;
      lines.push(line);
    }
  }
  return shown.flatMap(({ lines }) => lines).join('\n');
}

/** Its folder, at most two levels deep. */
function groupOf(path: string): string {
  return path.split('/').slice(0, -1).slice(0, 2).filter(Boolean).join('/');
}
