// The copies of notes that Orvane makes by itself. What they hold belongs to the notes that they repeat.

import { ARCHIVE_FOLDER, isMergeNotice } from '#features/review/common/merge/plan.ts';
import { withoutMd } from '#vault/common/paths/entries.ts';
import { chatsPath, derivedPath, normalizePath } from '../core/paths.ts';
import type { VaultNote } from './types.ts';

/** What was set aside, deleted or written for outside assistants. */
const COPIES = [/^\.orvane\/backups\//i, /^\.orvane\/context\//i, /^\.trash\//i];

/** No note of the vault: publishing passes over it. `source` may be no more than the first lines. */
export function isOwnCopy({ path, source }: VaultNote): boolean {
  const known = normalizePath(path);
  if (known.startsWith(`${ARCHIVE_FOLDER}/`)) return isMergeNotice(source);
  return COPIES.some((pattern) => pattern.test(known));
}

/** Whether the note only repeats others: a conversation, an index, or what lies in hidden folders. */
export function isWrittenByOrvane(path: string): boolean {
  return derivedPath(path) || chatsPath(path) || /(?:^|\/)\./.test(normalizePath(path));
}

/** The same for a note and its copies, such as "Plan (copie)" or "Plan (autre version) 2". */
export function copiedPath(path: string): string {
  const names = withoutMd(normalizePath(path)).split('/');
  return names.map((name) => name.replace(/(?!^)\s*\([^()]*\)(?:\s\d+)?$/, '')).join('/');
}
