// What the application's actions do with single notes and folders, and how they hear how it went.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { ActionPorts } from '#features/commands/page/actions/ports.ts';
import type { createNotes } from '#features/notes/page/notes.ts';
import { baseName, joinPath, noteBaseName, parentPath } from '#vault/common/paths/entries.ts';

export interface NotePortsOptions {
  nodeById: ReadonlyMap<string, unknown>;
  notes(): ReturnType<typeof createNotes>;
  folderTree: { moveNotesTo(paths: readonly string[], folder: string): Promise<void> };
  regenerateMoc(folder: string): void;
}

export function notePorts(options: NotePortsOptions): ActionPorts {
  const { nodeById, notes, folderTree, regenerateMoc } = options;
  return {
    openNote: (path) => notes().open(path),
    noteExists: (path) => nodeById.has(path),
    trashNote: (path, { tool }) => notes().operations.deleteNote(path, { tool }),
    folderExists: async (path) => (await getOrvane()?.vault?.exists?.(path)) === true,
    async renameNote(path, name) {
      const renamed = await notes().operations.renameNote(path, name);
      return renamed === null ? null : noteBaseName(renamed);
    },
    async moveNote(path, folder) {
      if (parentPath(path) === folder) return 'ok';
      await folderTree.moveNotesTo([path], folder);
      return nodeById.has(joinPath(folder, baseName(path))) ? 'ok' : 'unavailable';
    },
    holdsNotes: (folder) => nodeById.keys().some((path) => path.startsWith(`${folder}/`)),
    regenerateMocInFolder: regenerateMoc,
  };
}
