// The key ideas of the notes, in a file of the vault. A file that cannot be read or written costs a
// question to a model, nothing else.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import {
  type KeyIdeasEntry,
  parseKeyIdeasCache,
  serializeKeyIdeasCache,
} from '../../common/recall/cache.ts';

const CACHE_PATH = '.orvane/recall/key-ideas.json';

export async function readKeyIdeasCache(): Promise<Map<string, KeyIdeasEntry>> {
  const text = await getOrvane()
    ?.vault?.readSafe?.(CACHE_PATH)
    .catch(() => null);
  return parseKeyIdeasCache(text ?? '');
}

let lastWrite: Promise<unknown> = Promise.resolve();

/** One write after the other, each with what the file holds by then. */
export function keepKeyIdeas(found: ReadonlyMap<string, KeyIdeasEntry>): void {
  lastWrite = lastWrite
    .then(async () => {
      const cache = new Map([...(await readKeyIdeasCache()), ...found]);
      const context = buildWriteContext('user', 'recall', [CACHE_PATH]);
      await getOrvane()?.vault?.writeNote?.(CACHE_PATH, serializeKeyIdeasCache(cache), context);
    })
    .catch(() => {});
}
