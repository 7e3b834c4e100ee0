// Whether a vault accepts changes, and the way out when its history cannot be trusted.

import { randomBytes } from 'node:crypto';
import { basename, dirname, join } from 'node:path';
import { diagLog } from '#base/main/diag-log.ts';
import { approvesWrite } from '../../common/registry/permissions.ts';
import {
  blockCauseOf,
  codeOf,
  fail,
  type RegistryBlockCause,
  type RegistryStatus,
} from '../../common/registry/refusals.ts';
import { requireWriteContext, type WriteContext } from '../../common/registry/write-context.ts';
import { JOURNAL_DIR } from '../../common/registry/write-event.ts';
import { isInside } from '../safe-path.ts';
import type { RegistryCore } from './core.ts';
import { disk } from './disk.ts';
import { appendEvent, unkeptRecord } from './events.ts';
import { freeJournalWay } from './journal-way.ts';
import { serial } from './queue.ts';
import { recover } from './recovery.ts';
import { physicalPath, RECORD_FILE } from './undo-store.ts';

/** What the next write would find. */
export function status(core: RegistryCore): Promise<RegistryStatus> {
  return serial(core, async () => {
    await blockingCause(core);
    return core.status();
  });
}

/** Puts the undo store of a blocked vault aside. Notes and journal stay; undo starts from zero. */
export async function resetLocalHistory(
  core: RegistryCore,
  context: WriteContext,
): Promise<{ archived: number; cause: RegistryBlockCause }> {
  requireWriteContext(context);
  if (context.actor !== 'user' || context.confirmed !== true) fail('WRITE_CONFIRMATION_REQUIRED');
  if (!approvesWrite(context.approvedPaths, JOURNAL_DIR, core.root)) fail('WRITE_NOT_APPROVED');
  return serial(core, async () => {
    const cause = (await blockingCause(core)) ?? fail('REGISTRY_NOT_BLOCKED');
    // A store that cannot even be listed is put aside like any other.
    const names = await core.store.list().catch(() => undefined);
    const archived = names?.filter((name) => RECORD_FILE.test(name)).length ?? 0;
    await freeJournalWay(core.root);
    const marker = unkeptRecord(core, 'history_reset', '.', { ...context, reason: cause });
    await appendEvent(core, marker, 'prepared');
    try {
      if (names?.length !== 0) await archiveStore(core);
    } catch (error) {
      await appendEvent(core, marker, 'failed').catch(() => {});
      throw error;
    }
    core.invalidateRecovery();
    core.store.startAnew();
    await appendEvent(core, marker, 'committed').catch((error) => {
      const code = codeOf(error) ?? 'unknown';
      diagLog('registry', `local history reset marker terminal uncertain (${code})`);
    });
    await recover(core);
    diagLog(
      'registry',
      `local history reset (cause=${cause}): ${archived} local record(s) moved to the profile archive; canonical journal kept, continuation marker journalled`,
    );
    return { archived, cause };
  });
}

/** Null when the history holds. Other failures are thrown: nothing is decided on a guess. */
async function blockingCause(core: RegistryCore): Promise<RegistryBlockCause | null> {
  core.store.localPath();
  try {
    await recover(core);
    return null;
  } catch (error) {
    const cause = blockCauseOf(error);
    if (!cause) throw error;
    return cause;
  }
}

async function archiveStore(core: RegistryCore): Promise<void> {
  const folder = core.store.localPath();
  const stamp = new Date(core.now()).toISOString().replace(/[:.]/g, '-');
  const name = `${basename(folder)}-${stamp}-${randomBytes(2).toString('hex')}`;
  const archive = join(dirname(folder), '../write-undo-archive', name);
  if (isInside(physicalPath(core.root), physicalPath(archive))) fail('UNDO_STORE_IN_VAULT');
  await disk.mkdir(dirname(archive), { recursive: true, mode: 0o700 });
  await disk.chmod(folder, 0o700).catch(() => {}); // without the right to use it, it cannot move
  await disk.rename(folder, archive);
}
