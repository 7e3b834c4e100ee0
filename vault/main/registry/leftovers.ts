// Temporary files of a process that was killed: in the way of recovery, and nobody's any more.

import { dirname, join } from 'node:path';
import { isAtomicTempName } from '#base/main/atomic-write.ts';
import { isMissingPath } from '#base/main/ipc/errors.ts';
import { removeHalfCopies } from '#shell/index.ts';
import { JOURNAL_DIR } from '../../common/registry/write-event.ts';
import type { RegistryCore } from './core.ts';
import { disk } from './disk.ts';
import { APP_INFRA_SEGMENT } from './path-policy.ts';
import { targetOf } from './rollback.ts';
import { physicalPath, type UndoRecord } from './undo-store.ts';

/** Looks where `open` actions wrote, and where files are written that no action tells of. */
export async function removeLeftovers(
  core: RegistryCore,
  open: readonly UndoRecord[],
): Promise<void> {
  const store = core.store.localPath();
  const folders = new Set([
    store,
    join(store, '../..'), // the per-user data: settings, device id
    join(core.root, APP_INFRA_SEGMENT),
    join(core.root, JOURNAL_DIR),
  ]);
  for (const { before, intended } of open) {
    for (const snapshot of [...before, ...intended]) {
      const places = snapshot.entries.filter(({ kind }) => kind === 'directory');
      for (const { path } of places) folders.add(join(core.root, path));
      folders.add(dirname(physicalPath(join(core.root, targetOf(snapshot)))));
    }
  }
  for (const folder of folders) await removeFrom(folder);
  await removeHalfCopies().catch(() => {}); // in the way of nothing but room
}

async function removeFrom(folder: string): Promise<void> {
  try {
    for (const name of (await disk.readdir(folder)).filter(isAtomicTempName)) {
      const path = join(folder, name);
      const { mtimeMs } = await disk.stat(path);
      // A younger one may be in use by another program that changes this vault.
      if (mtimeMs < performance.timeOrigin) await disk.rm(path, { recursive: true, force: true });
    }
  } catch (error) {
    if (!isMissingPath(error)) throw error;
  }
}
