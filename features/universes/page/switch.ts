// New universes, as the pages that make them need it: what a name would give, and the word of welcome
// that waits for the next start.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import { writeStoredJson } from '#base/page/storage/index.ts';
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

/** Every universe can read it: the new one opens only after a new start. */
export function saveUniverseCreatedNotice(path: string, name: string, now = Date.now()): void {
  writeStoredJson('UNIVERSE_CREATED_NOTICE', { path, name, at: now });
}
