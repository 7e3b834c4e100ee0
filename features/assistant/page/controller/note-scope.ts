// The note that a conversation is about, as it was when a question was asked.

import type { NoteScope } from '#features/commands/common/tool-records.ts';
import type { NoteContext } from '#vault/common/note-context.ts';
import { noteHash } from '../tools/note-hash.ts';

/** A code when the note is out of reach. */
export async function readNoteScope(
  { path, vaultId }: NoteContext,
  openVault: () => string,
  readNote: (path: string) => Promise<string | null>,
): Promise<NoteScope | 'vault_changed' | 'note_unavailable'> {
  const text = vaultId === openVault() ? await readNote(path).catch(() => null) : null;
  if (vaultId !== openVault()) return 'vault_changed';
  return text === null ? 'note_unavailable' : { path, vaultId, textHash: noteHash(text) };
}
