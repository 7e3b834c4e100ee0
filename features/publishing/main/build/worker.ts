// What the thread of site builds does.

import type { FileContent } from '../scan/types.ts';
import { buildPublishVault, type PublishBuild } from './build.ts';

/** Pictures are handed over without being copied. */
export async function buildShared(
  ...args: Parameters<typeof buildPublishVault>
): Promise<PublishBuild> {
  const build = await buildPublishVault(...args);
  return {
    ...build,
    files: new Map(Array.from(build.files, ([path, file]) => [path, share(file)])),
  };
}

function share(content: FileContent): FileContent {
  if (typeof content === 'string') return content;
  const bytes = new Uint8Array(new SharedArrayBuffer(content.length));
  bytes.set(content);
  return bytes;
}
