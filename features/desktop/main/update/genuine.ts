// Whether a downloaded version comes from the maker, byte for byte.

import { createHash, verify } from 'node:crypto';
import { createReadStream } from 'node:fs';
import { stat } from 'node:fs/promises';
import { basename } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { parse } from 'yaml';
import { recordOf } from '#base/common/records.ts';
import type { DownloadedUpdate } from './client.ts';

/** `key` is the maker's public one, as PEM. Rejects with the reason. */
export async function checkDownload(update: DownloadedUpdate, key: string): Promise<void> {
  const { version, path, channelText, signature } = update;
  if (!verify(null, Buffer.from(channelText), key, Buffer.from(signature, 'base64'))) {
    throw new Error('the release is not signed by its maker');
  }
  const channel = recordOf(parse(channelText));
  const files = Array.isArray(channel.files) ? channel.files.map(recordOf) : [];
  const announced = files.find(({ url }) => url === basename(path));
  if (channel.version !== version || !announced) throw new Error('the release was not announced');
  const hash = createHash('sha512');
  await pipeline(createReadStream(path), hash);
  const isWhole = (await stat(path)).size === announced.size;
  if (!isWhole || hash.digest('base64') !== announced.sha512) {
    throw new Error('the download is damaged');
  }
}
