// The copies of notes that Orvane makes by itself. What they hold belongs to the notes that they repeat.

import { ARCHIVE_FOLDER, isMergeNotice } from '#features/review/common/merge/plan.ts';
import { provenanceFrontmatter, resolveOrigin } from '#vault/common/header/provenance.ts';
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

/** What Orvane or a model wrote or had a part in repeats others: it makes nothing a common phrase. */
export function isWrittenByPeople({ path, source }: VaultNote): boolean {
  return !isMadePath(path) && resolveOrigin(path, provenanceFrontmatter(source)) === 'human';
}

/** For files that do not say who wrote them: conversations, indexes, and what lies in hidden folders. */
function isMadePath(path: string): boolean {
  return derivedPath(path) || chatsPath(path) || /(?:^|\/)\./.test(normalizePath(path));
}
