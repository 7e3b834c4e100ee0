// Builds sites in a thread: a large vault takes seconds, during which the application must answer.

import { createThread, type ThreadModule } from '#base/main/thread.ts';
import type { BuildOptions, PublishBuild } from './build.ts';

const BUILDING: ThreadModule<typeof import('./worker.ts')> = new URL(
  './worker.ts',
  import.meta.url,
);

export interface SiteBuilder {
  build(root: string, readerRoot: string, options: BuildOptions): Promise<PublishBuild>;
  /** A build under way is given up. */
  stop(): Promise<void>;
}

export function createSiteBuilder(): SiteBuilder {
  // What it read of the vault goes with it.
  const thread = createThread({ patience: 1000, youngMegabytes: 16 });
  return {
    build: (...args) => thread.ask(BUILDING, 'buildShared', args),
    stop: thread.stop,
  };
}
