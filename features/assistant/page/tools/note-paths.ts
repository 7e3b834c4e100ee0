// The paths of notes as a model gives them.

import { canonicalVaultPath } from '#vault/common/paths/index-infra.ts';

/** Null for what is no note inside the vault. */
export function safeNotePath(value: unknown): string | null {
  if (typeof value !== 'string') return null;
  const path = canonicalVaultPath(value);
  return /\.md$/i.test(path) && !path.startsWith('..') && !path.includes('\0') ? path : null;
}
