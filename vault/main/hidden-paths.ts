// What the user hid in the tree and the graph, as pages keep it.

import { parseJson } from '#base/common/parse-json.ts';
import { universeIdFromPath } from '#base/common/universe-id.ts';
import { readCriticalStorageBackup } from '#base/main/durability/critical-storage.ts';
import { criticalStorageFileName, type StorageChannel } from '#base/main/lifecycle/dev-session.ts';
import { userDataPath } from '#base/main/user-data.ts';

/** Notes and folders of the vault. */
export function readHiddenPaths(vaultRoot: string, channel: StorageChannel): string[] {
  const mirror = userDataPath(criticalStorageFileName(channel));
  const { HIDDEN_PATHS } = readCriticalStorageBackup(mirror, universeIdFromPath(vaultRoot));
  const paths = parseJson(HIDDEN_PATHS);
  return Array.isArray(paths) ? paths.filter((path) => typeof path === 'string') : [];
}
