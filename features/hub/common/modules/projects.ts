// The projects of a vault: the folders below the one for projects, and notes that are one by themselves.

import type { NoteIndexEntry } from '#vault/common/note-index/entry.ts';
import { baseName, isSameOrUnder, noteBaseName, parentPath } from '#vault/common/paths/entries.ts';
import { folderRoleOf } from '#vault/common/structure/roles.ts';

export interface Project {
  name: string;
  folder: string;
  /** The note that is the project. */
  note?: string;
  mtime: number;
}

export interface Progress {
  done: number;
  total: number;
  /** The first box without a tick. */
  next: string;
}

const MOST = 3;

/** Those touched last. `libraryFolders` stand in where no folder is meant for projects. */
export function findProjects(
  entries: readonly NoteIndexEntry[],
  libraryFolders: readonly string[] = [],
): Project[] {
  const folders = new Map<string, Project>();
  const roleAt = new Map<string, boolean>();
  const isProjects = (name: string) => {
    if (!roleAt.has(name)) roleAt.set(name, folderRoleOf(name) === 'projects');
    return roleAt.get(name)!;
  };
  const add = (folder: string, mtime: number) => {
    const known = folders.get(folder)?.mtime ?? 0;
    folders.set(folder, { name: baseName(folder), folder, mtime: Math.max(known, mtime) });
  };
  for (const { path, mtime } of entries) {
    const names = path.split('/');
    const at = names.findIndex((name, index) => index < names.length - 2 && isProjects(name));
    if (at >= 0) add(names.slice(0, at + 2).join('/'), mtime);
  }
  if (folders.size === 0) {
    for (const folder of libraryFolders) {
      const times = entries.flatMap(({ path, mtime }) =>
        isSameOrUnder(path, folder) ? mtime : [],
      );
      add(
        folder,
        times.reduce((newest, time) => Math.max(newest, time), 0),
      );
    }
  }
  const notes = entries
    .filter(({ kind, path }) => kind === 'project' && !isInAny(path, folders))
    .map(({ path, title, mtime }) => {
      return { name: projectName(title || path), folder: parentPath(path), note: path, mtime };
    });
  return [...folders.values(), ...notes].sort((a, b) => b.mtime - a.mtime).slice(0, MOST);
}

/** "Project: House" is "House". */
export function projectName(title: string): string {
  return title.replace(/^(?:projet|project|proyecto)\s*[:—–-]\s*/i, '');
}

function isInAny(path: string, folders: ReadonlyMap<string, unknown>): boolean {
  for (let folder = parentPath(path); folder !== ''; folder = parentPath(folder)) {
    if (folders.has(folder)) return true;
  }
  return false;
}

/** The one that is called like the project, else the first of its folder. */
export function mainNoteOf(name: string, paths: readonly string[]): string | undefined {
  const isNamesake = (path: string) => noteBaseName(path).toLowerCase() === name.toLowerCase();
  return paths.find(isNamesake) ?? paths[0];
}

export function checkboxProgress(text: string): Progress {
  const boxes = [...text.matchAll(/^\s*(?:[-*+]|\d+[.)])\s+\[([ xX])\][ \t]*(.*)$/gm)];
  const open = boxes.filter(([, tick]) => tick === ' ');
  return {
    done: boxes.length - open.length,
    total: boxes.length,
    next: open[0]?.[2]?.trim() ?? '',
  };
}
