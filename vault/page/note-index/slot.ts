// The page's one note index, for all who read it.

import { indexEntryAt, type NoteIndexManifest } from '../../common/note-index/model.ts';
import type { VaultIndexService } from './service.ts';

let service: VaultIndexService | null = null;

export function setNoteIndexService(running: VaultIndexService): void {
  service = running;
}

export function getNoteIndexService(): VaultIndexService | null {
  return service;
}

/** Null until the index was built for the first time. It does not change: ask again for news. */
export function getNoteIndexManifest(): NoteIndexManifest | null {
  return service?.getManifest() ?? null;
}

/** The note in a line: as its header says it, else as the index does. May be empty. */
export function summaryOfNote({
  id,
  frontmatter,
}: {
  id: string;
  frontmatter?: Readonly<Record<string, unknown>> | undefined;
}): string {
  const own = frontmatter?.summary;
  if (typeof own === 'string' && own.trim() !== '') return own;
  const manifest = getNoteIndexManifest();
  return (manifest && indexEntryAt(manifest, id)?.summary) ?? '';
}
