// Opens notes, panels and windows. A managed window that was open before does not come forward by
// itself, so each is brought to the front here.

import { translate } from '#base/page/i18n.ts';
import { focusManagedWindow } from '#base/ui/windows/manager.ts';
import { getVaultStructure, inboxFolder } from '#vault/page/structure.ts';
import type { Shell } from './shell.ts';

export type Opener = ReturnType<typeof createOpener>;

export interface ReviewOptions {
  filter?: 'ia' | 'classer' | 'lier' | 'ranger';
  onlyPaths?: readonly string[];
  scopeLabel?: string;
}

export function createOpener(shell: Shell) {
  const opener = {
    /** Selects the note in the graph and shows it in the reader. */
    note(id: string, options?: { edit?: boolean }): void {
      if (shell.input.meshes.has(id)) shell.input.selectNode(id);
      opener.noteInPlace(id, options);
      shell.vaultOps.pushRecent(id);
    },
    /** Shows the note and leaves the selection alone. */
    noteInPlace(id: string, options?: { edit?: boolean }): void {
      shell.reader.open(id, options);
      focusManagedWindow('note');
    },
    noteBeside(id: string): void {
      shell.split.openNoteInSidePane(id);
      focusManagedWindow('note-2');
    },
    pair(a: string, b: string): void {
      opener.note(a);
      opener.noteBeside(b);
    },
    /** Makes a note in the inbox and opens it to write; null when it could not be made. */
    async newNote({ title, body }: { title?: string; body?: string } = {}): Promise<string | null> {
      const folder = inboxFolder(await getVaultStructure());
      const id = await shell.vaultOps.createNote({
        folder,
        title: title?.trim() || translate('tree.create.untitledNote'),
        body,
      });
      if (!id) return null;
      shell.learnNotes([id]);
      opener.note(id, { edit: true });
      return id;
    },
    firmware(): void {
      shell.firmwarePanel.open();
      focusManagedWindow('firmware');
    },
    flashcards(deckId?: string, mode?: 'review' | 'quiz'): void {
      shell.flashcards.open(deckId, undefined, mode && { mode });
      focusManagedWindow('flashcards-reviewer');
    },
    library(): void {
      shell.library.bibliothequePanel.open();
      focusManagedWindow('bibliotheque');
    },
    preview(path: string): void {
      shell.preview.open(path);
      focusManagedWindow('file-preview');
    },
    review(options?: ReviewOptions): void {
      shell.review.open(options);
      focusManagedWindow('review');
    },
    tensions(pair?: { a: string; b: string }): void {
      shell.tensions.tensionsPanel.open('pending', pair);
      focusManagedWindow('tensions');
    },
    /** A thread, or a new question; `embed` leaves its place in the firmware panel first. */
    chat(thread: string | null, question?: string, options?: object): void {
      if (shell.chat.isOpen() && shell.chat.mode() === 'embed') shell.firmwarePanel.close();
      shell.chat.open(thread, question, options);
    },
    toggleChatDock(): void {
      if (shell.chat.isOpen() && shell.chat.mode() === 'dock') shell.chat.close();
      else opener.chat(null, undefined, { mode: 'dock', resume: true });
    },
  };
  return opener;
}

/** Cards and notes of the graph that are due for review. */
export function countDueReviews({ input }: Shell, now = Date.now()): number {
  const records = Object.entries(input.state.palaceSR ?? {});
  return records.filter(([id, record]) => isDue(record, now) && input.meshes.has(id)).length;
}

export function isDue(record: { next_review?: number } | undefined, now: number): boolean {
  return record?.next_review !== undefined && record.next_review <= now;
}
