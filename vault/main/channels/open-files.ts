// Hands vault documents to the system's programs and shows files in its file manager.

import { existsSync, realpathSync, statSync } from 'node:fs';
import { homedir } from 'node:os';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { openFile, showInFolder } from '#shell/index.ts';
import { isOpenableByExtension, normalizeRevealPath, OPEN_PATH_REFUSED } from '../open-policy.ts';
import { safeVaultPath } from '../safe-path.ts';

export function registerShellHandlers(vaultRoot: string): void {
  handleTyped('shell:open', async (_event, path) => {
    const file = safeVaultPath(vaultRoot, path);
    if (!isOpenableFile(file)) throw new Error(OPEN_PATH_REFUSED);
    await openFile(file);
    return { ok: true };
  });

  handleTyped('shell:app', (_event, name) => {
    if (typeof name !== 'string' || name === '') throw new Error('app name required');
    throw new Error(
      'Opening applications by name is unavailable. Use the application’s own launcher.',
    );
  });

  handleTyped('shell:exec', () => {
    throw new Error('shell:exec disabled');
  });

  handleTyped('shell:reveal', async (_event, path) => {
    const shown = normalizeRevealPath(path, homedir());
    if (!existsSync(shown)) {
      throw Object.assign(new Error('reveal: not found'), { code: 'ENOENT' });
    }
    await showInFolder(shown);
    return { ok: true };
  });
}

/** A link named like a document may lead to a launcher: the file itself must be a document too. */
function isOpenableFile(path: string): boolean {
  try {
    const real = realpathSync(path);
    return [path, real].every(isOpenableByExtension) && statSync(real).isFile();
  } catch {
    return false;
  }
}
