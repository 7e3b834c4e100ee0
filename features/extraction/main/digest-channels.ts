// The morning page's side of the disk and the web: its configuration in the vault, and the searches that
// the user wrote into it. Nothing else is ever looked for.

import { readFile } from 'node:fs/promises';
import { recordOf } from '#base/common/records.ts';
import { answering } from '#base/main/ipc/errors.ts';
import { handleTrusted } from '#base/main/ipc/guard.ts';
import { systemFetch } from '#base/main/system-fetch.ts';
import type { DigestSearchResult } from '#contract/channels/digest.ts';
import type { WebHit } from '#contract/channels/web.ts';
import { currentWriteContext, handleRegisteredWrite } from '#vault/main/registry/call-context.ts';
import { writeVaultFile } from '#vault/main/registry/index.ts';
import { safeVaultPath } from '#vault/main/safe-path.ts';
import {
  clampDigestConfig,
  clampResultLimit,
  DIGEST_CONFIG_PATH,
  type DigestConfig,
  defaultDigestConfig,
  parseDigestConfig,
} from '../common/digest-config.ts';
import { DIGEST_FEED, inPageThread } from './page-thread.ts';
import { decoded } from './public-web.ts';

const SEARCH_TIMEOUT_MS = 10_000;
const MOST_BYTES = 2_000_000;

export function registerDigestHandlers(vaultRoot: string): void {
  handleTrusted('digest:readConfig', () => readConfig(vaultRoot));
  handleRegisteredWrite('digest:writeConfig', (_event, candidate) =>
    answering('digest', async () => {
      const { config, truncated } = clampDigestConfig(candidate);
      const text = `${JSON.stringify(config, null, 2)}\n`;
      const path = safeVaultPath(vaultRoot, DIGEST_CONFIG_PATH);
      await writeVaultFile(vaultRoot, path, text, currentWriteContext());
      return { ok: true, truncated };
    }),
  );
  handleTrusted('digest:search', (_event, searches) =>
    Promise.all(Array.isArray(searches) ? searches.map(runSearch) : []),
  );
}

async function readConfig(vaultRoot: string): Promise<DigestConfig> {
  try {
    const text = await readFile(safeVaultPath(vaultRoot, DIGEST_CONFIG_PATH), 'utf8');
    return parseDigestConfig(text) ?? defaultDigestConfig();
  } catch {
    return defaultDigestConfig(); // which keep to this machine
  }
}

async function runSearch(search: unknown): Promise<DigestSearchResult> {
  const { query, limit } = recordOf(search);
  if (typeof query !== 'string') return { query: '', results: [] };
  return { query, results: await readWeb(query, clampResultLimit(limit)).catch(() => []) };
}

/** Rejects when there is no whole answer in time. */
async function readWeb(address: string, limit: number): Promise<WebHit[]> {
  if (!/^https?:$/.test(URL.parse(address)?.protocol ?? '')) return [];
  const response = await systemFetch(address, { signal: AbortSignal.timeout(SEARCH_TIMEOUT_MS) });
  if (!response.ok) {
    await response.body?.cancel();
    return [];
  }
  const body = await readBeginning(response);
  return inPageThread(DIGEST_FEED, 'digestHits', [body, address, limit]);
}

/** A feed tells its news first, and some never end. */
async function readBeginning({ body, headers }: Response): Promise<string> {
  const pieces: Uint8Array[] = [];
  let length = 0;
  for await (const piece of body ?? []) {
    pieces.push(piece);
    length += piece.length;
    if (length >= MOST_BYTES) break;
  }
  const bytes = Buffer.concat(pieces).subarray(0, MOST_BYTES);
  return decoded(bytes, headers.get('content-type') ?? '');
}
