// Whether a vault accepts changes, and the way out when its history cannot be trusted.

import { randomBytes } from 'node:crypto';
import { basename, dirname, join } from 'node:path';
import { ulid } from '#base/common/ulid.ts';
import { diagLog } from '#base/main/diag-log.ts';
import { approvesWrite } from '../../common/registry/harness.ts';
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
import { appendEvent } from './events.ts';
import { serial } from './queue.ts';
import { recover } from './recovery.ts';
import { physicalPath, RECORD_FILE, type UndoRecord } from './undo-store.ts';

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
    const names = await core.store.list();
    const archived = names.filter((name) => RECORD_FILE.test(name)).length;
    const marker = resetMarker(core, { ...context, reason: cause });
    await appendEvent(core, marker, 'prepared');
    try {
      if (names.length > 0) await archiveStore(core);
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

/** A record of the reset for the journal only: it is never stored. */
function resetMarker(core: RegistryCore, context: WriteContext): UndoRecord {
  const none = { before: [], intended: [], after: [], createdParents: [] };
  const now = core.now();
  const action = 'history_reset';
  return { v: 1, id: ulid(now), ts: now, action, target: '.', context, ...none, state: 'prepared' };
}

async function archiveStore(core: RegistryCore): Promise<void> {
  const folder = core.store.localPath();
  const stamp = new Date(core.now()).toISOString().replace(/[:.]/g, '-');
  const name = `${basename(folder)}-${stamp}-${randomBytes(2).toString('hex')}`;
  const archive = join(dirname(folder), '../write-undo-archive', name);
  if (isInside(physicalPath(core.root), physicalPath(archive))) fail('UNDO_STORE_IN_VAULT');
  await disk.mkdir(dirname(archive), { recursive: true, mode: 0o700 });
  await disk.rename(folder, archive);
}
