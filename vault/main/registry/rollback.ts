// Takes a change back, but never over bytes that the change did not write.

import { codeOf } from '../../common/registry/refusals.ts';
import type { RegistryCore } from './core.ts';
import { disk, lstatOrMissing } from './disk.ts';
import { hashOf, type RegistrySnapshot, restoreSnapshot, sameState } from './snapshot.ts';
import type { UndoRecord } from './undo-store.ts';

/** Failures to look at a target which say that this action did not leave it so. */
const FOREIGN = ['UNSUPPORTED_WRITE_TARGET', 'UNDO_TOO_LARGE', 'PATH_DENIED'];

/** Returns the paths that hold something else and were left alone. */
export async function rollback(core: RegistryCore, record: UndoRecord): Promise<string[]> {
  const untouched: string[] = [];
  // What moves unread moves at once or not at all: it leaves at most a name without its text.
  const states = [...record.before.entries()].filter(
    ([, { hash }]) => !record.isUnread || hash === null,
  );
  for (const [index, before] of states.reverse()) {
    const state = await stateOf(core, before, record.intended[index] ?? before);
    if (state === 'unknown') untouched.push(targetOf(before));
    if (state === 'known') await restoreSnapshot(core.root, before);
  }
  await removeEmptyFolders(core, record.createdParents);
  return untouched;
}

/**
 * True for a move that is complete, whatever others have changed in what was moved: taking it back
 * would leave the rest at both places.
 */
export async function isMoved(core: RegistryCore, { before, intended }: UndoRecord) {
  const left = before.find(({ hash }, index) => hash !== null && intended[index]?.hash === null);
  const taken = intended.find(({ hash }, index) => hash !== null && before[index]?.hash === null);
  if (!left || !taken) return false;
  const places = [left, taken].map((state) => lstatOrMissing(core.abs(targetOf(state))));
  const [from, to] = await Promise.all(places);
  return from === undefined && to !== undefined;
}

/** `before`: nothing to take back. `known`: every part is as it was or as planned. */
async function stateOf(
  core: RegistryCore,
  before: RegistrySnapshot,
  intended: RegistrySnapshot,
): Promise<'before' | 'known' | 'unknown'> {
  const current = await captureOwn(core, targetOf(before), true);
  if (!current) return 'unknown';
  if (await sameState(current, before)) return 'before';
  if (await sameState(current, intended)) return 'known';
  if (before.hash === null && isReservation(current, intended)) return 'known';

  const [now, ...ours] = await Promise.all([current, before, intended].map(hashByPath));
  const paths = new Set([now, ...ours].flatMap((hashes) => [...(hashes?.keys() ?? [])]));
  const isOurs = (path: string) =>
    ours.some((hashes) => (hashes.get(path) ?? null) === (now?.get(path) ?? null));
  return [...paths].every(isOurs) ? 'known' : 'unknown';
}

/** Undefined when something stands there that no action of ours could have left. */
export async function captureOwn(
  core: RegistryCore,
  path: string,
  keepData = false,
): Promise<RegistrySnapshot | undefined> {
  try {
    return await core.snapshot(path, keepData);
  } catch (error) {
    if (!FOREIGN.includes(codeOf(error) ?? '')) throw error;
    return undefined;
  }
}

/** Removes the folders that an action made for its targets, unless they hold something by now. */
export async function removeEmptyFolders(
  core: RegistryCore,
  folders: readonly string[],
): Promise<void> {
  const KEPT = ['ENOTEMPTY', 'EEXIST', 'ENOENT', 'ENOTDIR', 'ENAMETOOLONG', 'PATH_DENIED'];
  for (const folder of [...folders].sort((a, b) => b.length - a.length)) {
    try {
      await disk.rmdir(core.abs(folder));
    } catch (error) {
      if (!KEPT.includes(codeOf(error) ?? '')) throw error;
    }
  }
}

/** Where a disk has no hard links, a new file begins empty: its name is taken, its text not there. */
function isReservation({ entries: [now] }: RegistrySnapshot, { entries }: RegistrySnapshot) {
  return entries[0]?.kind === 'file' && now?.kind === 'file' && now.data?.length === 0;
}

export function targetOf({ entries }: RegistrySnapshot): string {
  return entries[0]?.path ?? '';
}

async function hashByPath({ entries }: RegistrySnapshot): Promise<Map<string, string | null>> {
  const hashes = new Map<string, string | null>();
  for (const entry of entries) hashes.set(entry.path, await hashOf([entry]));
  return hashes;
}
