// The paths of notes as a model gives them.

import { isMd } from '#vault/common/paths/entries.ts';
import { canonicalVaultPath, isKivoBlindPath } from '#vault/common/paths/index-infra.ts';

/** Null for what is no note inside the vault. */
export function safeNotePath(value: unknown): string | null {
  if (typeof value !== 'string') return null;
  const path = canonicalVaultPath(value);
  return isMd(path) && !path.startsWith('..') && !path.includes('\0') ? path : null;
}

/** Null also for conversations and all else that is no note of the user. */
export function sourceNotePath(value: unknown): string | null {
  const path = safeNotePath(value);
  return path !== null && !isKivoBlindPath(path) ? path : null;
}
