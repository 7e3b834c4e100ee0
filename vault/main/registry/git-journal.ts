// A vault under git: another branch or a stash may bring back an older journal, or none. What this
// computer remembers of its own actions is then told to the journal again.

import { existsSync } from 'node:fs';
import { dirname, join } from 'node:path';
import type { WriteJournalEvent } from '../../common/registry/write-event.ts';
import { type RegistryCore, warn } from './core.ts';
import { appendEvent, DRIFT_REASON } from './events.ts';
import { physicalPath, type UndoRecord } from './undo-store.ts';

export function isUnderGit(root: string): boolean {
  let folder = physicalPath(root);
  while (!existsSync(join(folder, '.git'))) {
    if (dirname(folder) === folder) return false;
    folder = dirname(folder);
  }
  return true;
}

/** True when the journal lacked something: it has more lines now than `told`. */
export async function tellAgain(
  core: RegistryCore,
  records: readonly UndoRecord[],
  told: ReadonlyMap<string, readonly WriteJournalEvent[]>,
): Promise<boolean> {
  const hasEnded = ({ id, state }: UndoRecord) =>
    state === 'prepared' || told.get(id)?.some(({ phase }) => phase !== 'prepared');
  const missing = records.filter((record) => !hasEnded(record)).reverse();
  for (const record of missing) {
    const isFailure = record.state === 'failed';
    const reason = record.untouched ? DRIFT_REASON : undefined;
    await appendEvent(core, record, isFailure ? 'failed' : 'committed', reason);
  }

  const undone = new Set([
    ...records.filter(({ state }) => state === 'committed').map(({ undoOf }) => undoOf),
    ...[...told.values()]
      .flat()
      .filter(({ phase }) => phase === 'committed')
      .map(({ undoOf }) => undoOf),
  ]);
  // Taken back by an action of which nothing is known any more: there is nothing left to tell.
  const forgotten = records.filter(({ id, state }) => state === 'undone' && !undone.has(id));
  for (const { id } of forgotten) await core.store.remove(id);

  const count = missing.length + forgotten.length;
  if (count > 0) warn(`git brought back an older journal: ${count} action(s) told again`);
  return count > 0;
}
