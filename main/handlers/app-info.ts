// What pages may know of the running application, and the addresses of vault files.

import { existsSync } from 'node:fs';
import { basename } from 'node:path';
import type { AppInfo } from '../../common/channels/app.ts';
import { vaultMediaURL } from '../../common/notes/media-paths.ts';
import { APP_VERSION } from '../lib/application.ts';
import { diagLogPath } from '../lib/diag-log.ts';
import { handleTyped } from '../lib/ipc/handle-typed.ts';
import { peekUiLanguage } from '../lib/settings/peek.ts';
import { userDataPath } from '../lib/user-data.ts';
import { safeVaultPath } from '../lib/vault/safe-path.ts';

export function registerAppInfoHandler(vaultRoot: string): void {
  handleTyped('app:info', () => describeApplication(vaultRoot));
}

function describeApplication(vaultRoot: string): AppInfo {
  const uiLanguage = peekUiLanguage(); // afresh: a page may have lost its own copy
  return {
    vaultName: basename(vaultRoot),
    vaultRoot,
    platform: process.platform,
    ...(uiLanguage && { uiLanguage }),
    userData: userDataPath(),
    diagLog: diagLogPath() ?? '',
    version: APP_VERSION,
  };
}

/** Null for whatever the vault does not hold: the page has its own words for that. */
export function registerFileURLHandler(vaultRoot: string): void {
  handleTyped('app:fileURL', (_event, path) => {
    if (typeof path !== 'string' || path === '') return null;
    try {
      return existsSync(safeVaultPath(vaultRoot, path)) ? vaultMediaURL(path) : null;
    } catch {
      return null;
    }
  });
}
