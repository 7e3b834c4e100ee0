// New universes, as the pages that make them need it: what a name would give, and the word of welcome
// that waits for the next start.

import { recordOf } from '#base/common/records.ts';
import { universeIdFromPath } from '#base/common/universe-id.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { readStoredJson, removeStoredKey, writeStoredJson } from '#base/page/storage/index.ts';
import type { UniverseCandidate } from '#contract/channels/universe.ts';

/** Only the main process makes a folder's name out of what is typed. Null: it cannot be asked. */
export async function checkUniverseName(name: string): Promise<UniverseCandidate | null> {
  try {
    return (await getOrvane()?.vault?.universeCandidate?.({ name })) ?? null;
  } catch (error) {
    console.warn('[universe-create] universeCandidate', error);
    return null;
  }
}

const NOTICE_MS = 15 * 60_000;

/** Every universe can read it: the new one opens only after a new start. */
export function saveUniverseCreatedNotice(path: string, name: string, now = Date.now()): void {
  writeStoredJson('UNIVERSE_CREATED_NOTICE', { path, name, at: now });
}

/** The name of the universe at `root`, once, if it was made a moment ago. */
export function takeUniverseCreatedNotice(root: string, now = Date.now()): string | undefined {
  const { path, name, at } = recordOf(readStoredJson<unknown>('UNIVERSE_CREATED_NOTICE', null));
  const isFresh = typeof at === 'number' && now - at < NOTICE_MS;
  const isHere =
    typeof path === 'string' && root && universeIdFromPath(path) === universeIdFromPath(root);
  if (isHere || !isFresh) removeStoredKey('UNIVERSE_CREATED_NOTICE');
  return isHere && isFresh && typeof name === 'string' ? name : undefined;
}
