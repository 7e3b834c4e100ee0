// Builds sites in a thread: a large vault takes seconds, during which the application must answer.

import { createThread, type ThreadModule } from '#base/main/thread.ts';
import type { FileContent } from '../scan/types.ts';
import { type BuildOptions, buildPublishVault, type PublishBuild } from './build.ts';

const HERE: ThreadModule<typeof import('./worker.ts')> = new URL(import.meta.url);

export interface SiteBuilder {
  build(root: string, readerRoot: string, options: BuildOptions): Promise<PublishBuild>;
  /** A build under way is given up. */
  stop(): Promise<void>;
}

export function createSiteBuilder(): SiteBuilder {
  const thread = createThread({ patience: 1000 }); // what it read of the vault goes with it
  return {
    build: (...args) => thread.ask(HERE, 'buildShared', args),
    stop: thread.stop,
  };
}

/** For the thread. Pictures are handed over without being copied. */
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
