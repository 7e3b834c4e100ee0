// Whether nobody but Orvane ever wrote a file: the journal tells, which no history forgets.

import type { WriteJournalEvent } from '../../common/registry/write-event.ts';
import type { RegistryCore } from './core.ts';
import { readChangesOf } from './journal-reader.ts';
import { queued } from './queue.ts';

/** False where anything is in doubt, as after another program's change. */
export function isOwnWork(core: RegistryCore, path: string): Promise<boolean> {
  return queued(core, async () => {
    const { hash } = await core.snapshot(path, false);
    return hash !== null && isMadeWithoutUser(await readChangesOf(core.root, path), hash);
  });
}

/** Goes back from the state with this `hash` to where there was no file. The newest change comes last. */
function isMadeWithoutUser(changes: readonly WriteJournalEvent[], hash: string): boolean {
  let state: string | null = hash;
  for (const { actor, trust, hash_before, hash_after } of changes.toReversed()) {
    if (hash_after !== state) continue;
    if (actor === 'user' || trust === 'Suggest') return false; // a user has confirmed the latter
    state = hash_before;
    if (state === null) return true;
  }
  return false;
}
