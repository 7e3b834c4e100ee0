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

/** Milliseconds: how long a note may take to open, and how often one looks. */
const PATIENCE = 4000;
const STEP = 50;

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
    async visualize(path, passage) {
      if (!nodeById.has(path)) return 'not-found';
      notes().open(path);
      if (!(await isShown(path))) return 'unavailable';
      const outcome = notes().reader.visualize(passage);
      if (outcome === 'started') return 'ok';
      return outcome === 'not-found' ? 'passage-not-found' : 'unavailable';
    },
  };

  /** Once its text is there; false when that takes too long. */
  async function isShown(path: string): Promise<boolean> {
    const { reader } = notes();
    const id = path.normalize('NFC');
    for (let waited = 0; waited <= PATIENCE; waited += STEP) {
      if (reader.getCurrentId()?.normalize('NFC') === id && reader.getMarkdown() !== null)
        return true;
      await new Promise((resolve) => setTimeout(resolve, STEP));
    }
    return false;
  }
}
