// Whether a new version comes from the maker, byte for byte.

import { createHash, verify } from 'node:crypto';
import { createReadStream } from 'node:fs';
import { stat } from 'node:fs/promises';
import { basename } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { parse } from 'yaml';
import { recordOf } from '#base/common/records.ts';
import type { DownloadedUpdate } from './client.ts';
import { UpdateFault } from './fault.ts';

export interface Release {
  version: unknown;
  files: Record<string, unknown>[];
}

/** What a channel file announces. `key` is the maker's public one, as PEM. Throws the reason. */
export function readRelease(channelText: string, signature: string, key: string): Release {
  if (!verify(null, Buffer.from(channelText), key, Buffer.from(signature, 'base64'))) {
    throw new UpdateFault('notSigned');
  }
  const { version, files } = recordOf(parse(channelText));
  return { version, files: Array.isArray(files) ? files.map(recordOf) : [] };
}

/** Rejects with the reason. */
export async function checkDownload(update: DownloadedUpdate, key: string): Promise<void> {
  const { path } = update;
  const { version, files } = readRelease(update.channelText, update.signature, key);
  const announced = files.find(({ url }) => url === basename(path));
  if (version !== update.version || !announced) throw new UpdateFault('notAnnounced');
  const hash = createHash('sha512');
  await pipeline(createReadStream(path), hash);
  const isWhole = (await stat(path)).size === announced.size;
  if (!isWhole || hash.digest('base64') !== announced.sha512) throw new UpdateFault('damaged');
}
