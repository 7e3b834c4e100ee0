// Files of the vault that are no notes: stored, filed, listed and shown.

import { lstat, readFile, stat } from 'node:fs/promises';
import { extname, join } from 'node:path';
import { isRecord } from '#base/common/records.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import type { VaultAsset } from '#contract/channels/vault-files.ts';
import { whenFree } from '#shell/held-files.ts';
import { showInFolder } from '#shell/index.ts';
import { isMd } from '../../common/paths/entries.ts';
import { isIndexInfra } from '../../common/paths/index-infra.ts';
import { relJoin, vaultRel } from '../../common/paths/vault-path.ts';
import { withoutStamp } from '../../common/registry/provenance-stamp.ts';
import { codeOf } from '../../common/registry/refusals.ts';
import { getCatalogue } from '../catalogue/catalogue.ts';
import { createVisibilityRule } from '../catalogue/visible.ts';
import { knowledgeRootSegment, safeImportName, suffixedName } from '../import-names.ts';
import { currentWriteContext, handleRegisteredWrite } from '../registry/call-context.ts';
import { getWriteRegistry } from '../registry/index.ts';
import { safeVaultPath } from '../safe-path.ts';
import type { IsPathIgnored } from '../universe/ignore-filters.ts';
import { bytesOf, refusingTaken, textOf } from './checks.ts';

const MAX_PREVIEW_BYTES = 50 * 1024 * 1024;
const MOST_IMPORT_NAMES = 200;
const MOST_ASSETS = 200;
const IMAGES = ['.png', '.jpg', '.jpeg', '.webp', '.gif', '.svg'];
/** Files looked at side by side. */
const BATCH = 64;

export function registerVaultFileHandlers(vaultRoot: string, isPathIgnored: IsPathIgnored): void {
  const registry = () => getWriteRegistry(vaultRoot);
  const isVisible = createVisibilityRule(isPathIgnored);

  handleRegisteredWrite('vault:writeBinary', async (_event, path, sentBytes) => {
    if (typeof path !== 'string' || path === '') throw new Error('rel required');
    const bytes = bytesOf(sentBytes);
    safeVaultPath(vaultRoot, path);
    const exclusive = isMd(path); // what a note holds is changed by `vault:write`
    await refusingTaken(registry().write(path, bytes, currentWriteContext(), { exclusive }));
    return { path, size: bytes.length };
  });

  handleRegisteredWrite('vault:importFile', async (_event, file) => {
    if (!isRecord(file)) throw new Error('importFile: request required');
    const name = safeImportName(file.name);
    const folder = typeof file.dest === 'string' ? file.dest : '';
    const bytes = bytesOf(file.bytes);
    safeVaultPath(vaultRoot, folder || '.');
    for (let number = 1; number <= MOST_IMPORT_NAMES; number++) {
      const free = suffixedName(name, number);
      const path = relJoin(folder, free);
      const filed = { path, size: bytes.length, renamedTo: free === name ? null : free };
      try {
        await registry().write(path, bytes, currentWriteContext(), { exclusive: true });
        return filed;
      } catch (error) {
        if (codeOf(error) !== 'EEXIST') throw error;
        if (await holdsSame(safeVaultPath(vaultRoot, path), bytes)) return filed;
      }
    }
    throw new Error(`importFile: ${MOST_IMPORT_NAMES} noms déjà pris pour « ${name} »`);
  });

  handleRegisteredWrite('vault:appendSourcesLog', async (_event, sentLine, knowledgeRoot) => {
    const line = textOf(sentLine);
    const path = vaultRel(knowledgeRootSegment(knowledgeRoot), 'Sources/log.md');
    const append = (log: string) => {
      const before = log || "# Sources — log d'ingestion\n\n";
      return `${before}${before.endsWith('\n') ? '' : '\n'}${line}\n`;
    };
    await registry().update(path, append, currentWriteContext(), { create: true });
    return { ok: true };
  });

  handleTyped('vault:listAssets', async () => {
    const { files } = await getCatalogue(vaultRoot).refresh();
    const images = files.filter(
      (path) =>
        IMAGES.includes(extname(path).toLowerCase()) && isVisible(path) && !isIndexInfra(path),
    );
    const assets: VaultAsset[] = [];
    for (let from = 0; from < images.length; from += BATCH) {
      const batch = images.slice(from, from + BATCH).map((path) => describeAsset(vaultRoot, path));
      assets.push(...(await Promise.all(batch)).flat());
    }
    return assets.sort((a, b) => b.mtime - a.mtime).slice(0, MOST_ASSETS);
  });

  handleTyped('vault:reveal', async (_event, path) => {
    const place = safeVaultPath(vaultRoot, path);
    await lstat(place); // the file manager itself says nothing about a missing file
    await showInFolder(place);
    return { ok: true };
  });

  handleTyped('vault:readBinary', async (_event, path, maxBytes) => {
    const place = safeVaultPath(vaultRoot, path);
    const asked = typeof maxBytes === 'number' && maxBytes > 0 ? maxBytes : MAX_PREVIEW_BYTES;
    const limit = Math.min(asked, MAX_PREVIEW_BYTES);
    const found = await stat(place).catch(() => undefined);
    if (!found?.isFile()) return { ok: false, reason: 'missing', size: 0, limit };
    const { size } = found;
    if (size > limit) return { ok: false, reason: 'too-large', size, limit };
    return { ok: true, bytes: await whenFree(() => readFile(place)), size };
  });
}

/** Whether a file was filed before. A note bears a stamp since. */
async function holdsSame(place: string, bytes: Uint8Array): Promise<boolean> {
  const stored = await readFile(place).catch(() => undefined); // a folder, or one that went away
  if (!stored || !isMd(place)) return stored?.equals(bytes) ?? false;
  return withoutStamp(stored.toString()) === withoutStamp(Buffer.from(bytes).toString());
}

/** Nothing for a file that went away meanwhile. */
async function describeAsset(vaultRoot: string, path: string): Promise<VaultAsset[]> {
  const found = await stat(join(vaultRoot, path)).catch(() => undefined);
  if (!found) return [];
  const { size: bytes, mtimeMs } = found;
  return [{ path, ext: extname(path).toLowerCase(), bytes, mtime: Math.round(mtimeMs) }];
}
