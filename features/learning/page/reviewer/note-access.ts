// How the reviewer reaches the notes of the vault.

import { nameFilter } from '#base/common/prose/letters.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { isMd } from '#vault/common/paths/entries.ts';
import { noteOrSourceName } from '#vault/common/sources/names.ts';
import { isStarterOrTemplatePath } from '#vault/common/young-vault.ts';
import type { QuizScoreIo } from '../quiz/score.ts';

export interface PickedNote {
  path: string;
  title: string;
}

export interface NoteAccess extends QuizScoreIo {
  list(): Promise<readonly PickedNote[]>;
}

/** Those whose name holds what was typed, accents or not; then those that lie in such a folder. */
export function notesFound(notes: readonly PickedNote[], typed: string): readonly PickedNote[] {
  const isMeant = nameFilter(typed.trim());
  const named = notes.filter(({ title }) => isMeant(title));
  return [...named, ...notes.filter(({ title, path }) => !isMeant(title) && isMeant(path))];
}

/** The user's own notes by name. `io` reads and writes them. */
export function vaultNoteAccess(io: QuizScoreIo): NoteAccess {
  return {
    ...io,
    async list() {
      const notes = await getOrvane()?.vault?.recentMtimes?.(0, Number.MAX_SAFE_INTEGER);
      return (notes ?? [])
        .filter(({ path }) => isMd(path) && !isStarterOrTemplatePath(path))
        .map(({ path }) => ({ path, title: noteOrSourceName(path) }));
    },
  };
}
