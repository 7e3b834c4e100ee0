// The note that a conversation is about.

import { isMd } from './paths/entries.ts';
import { isIndexInfra, isKivoBlindPath } from './paths/index-infra.ts';

export interface NoteContext {
  path: string;
  title: string;
  /** The root of its vault. */
  vaultId: string;
}

const MOST_TITLE_CHARS = 500;
const MOST_VAULT_ID_CHARS = 4096;

/** Null for whatever is not exactly that: a record may come from a file. */
export function validNoteContext(value: unknown): NoteContext | null {
  if (typeof value !== 'object' || value === null) return null;
  const { path, title, vaultId } = value as Record<keyof NoteContext, unknown>;
  if (!isNotePath(path)) return null;
  if (typeof title !== 'string' || !title.trim() || title.length > MOST_TITLE_CHARS) return null;
  if (typeof vaultId !== 'string' || !vaultId || vaultId.length > MOST_VAULT_ID_CHARS) return null;
  return { path, title, vaultId };
}

function isNotePath(path: unknown): path is string {
  if (typeof path !== 'string' || !isMd(path) || /[\\\p{Cc}]/u.test(path)) return false;
  if (path.split('/').some((segment) => ['', '.', '..'].includes(segment))) return false;
  return !isKivoBlindPath(path) && !isIndexInfra(path);
}
