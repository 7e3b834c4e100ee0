// Frees the way for this device's journal where something that cannot be used stands in it.

import { constants } from 'node:fs';
import { isMissingPath } from '#base/main/ipc/errors.ts';
import { JOURNAL_DIR, parseJournalFileName } from '../../common/registry/write-event.ts';
import { safeVaultPath } from '../safe-path.ts';
import { disk } from './disk.ts';
import { enqueue, journalDeviceToken, journalRun, KEY_FILE, listJournal } from './journal.ts';
import { APP_INFRA_SEGMENT } from './path-policy.ts';

const { R_OK, W_OK, X_OK } = constants;

/** Gives back the right to use what is there, or else puts it aside. Only when the user asks. */
export function freeJournalWay(root: string): Promise<void> {
  return enqueue(async () => {
    for (const folder of [APP_INFRA_SEGMENT, JOURNAL_DIR]) await free(root, folder, true);
    const device = await journalDeviceToken();
    const names = await listJournal(root);
    const own = names.filter((name) => parseJournalFileName(name)?.device === device);
    for (const file of [KEY_FILE, ...own.map((name) => `${JOURNAL_DIR}/${name}`)]) {
      await free(root, file, false);
    }
  });
}

async function free(root: string, path: string, isFolder: boolean): Promise<void> {
  const place = safeVaultPath(root, path);
  if (await isUsable(place, isFolder)) return;
  await disk.chmod(place, isFolder ? 0o700 : 0o600).catch(() => {}); // or it is not even ours
  if (await isUsable(place, isFolder)) return;
  await disk.rename(place, `${place}.bak-${journalRun.now()}`);
}

/** What is not there yet will be made. */
async function isUsable(place: string, isFolder: boolean): Promise<boolean> {
  try {
    if ((await disk.stat(place)).isDirectory() !== isFolder) return false;
    if (isFolder) await disk.access(place, R_OK | W_OK | X_OK);
    else await (await disk.open(place, 'r+')).close();
    return true;
  } catch (error) {
    return isMissingPath(error);
  }
}
