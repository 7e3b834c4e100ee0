// The threads that wait for the vault's disk and calculate over all its notes, so that the main
// process never does: one worker for all, and helpers while a vault is read for the first time.

import { availableParallelism } from 'node:os';
import { createThread, type Thread, type ThreadModule } from '#base/main/thread.ts';
import type { FactsOfNotes } from './catalogue/read-facts.ts';

/** Looks at the vault. */
export const CATALOGUE: ThreadModule<typeof import('./catalogue/tasks.ts')> = new URL(
  './catalogue/tasks.ts',
  import.meta.url,
);
/** Answers questions about the vault as a whole. */
export const SCANS: ThreadModule<typeof import('./scans/tasks.ts')> = new URL(
  './scans/tasks.ts',
  import.meta.url,
);

const worker = createThread({ youngMegabytes: 16 }); // else it keeps 200 MB of what it once read

/** Ask it in small portions, so that no answer is a burden. */
export const { ask: askVaultWorker, renew: renewVaultWorker, stop: stopVaultWorker } = worker;

export function prepareVaultWorker(): void {
  worker.prepare(CATALOGUE);
}

/** Threads that help to read a vault of which nothing is known yet. */
const helpers = Array.from({ length: Math.min(2, availableParallelism() - 1) }, () =>
  createThread({ patience: 1000 }),
);
/** Fewer notes are read before a helper has started. */
const MANY = 1000;

/** All that run now and can share a work. */
export function vaultThreads(): readonly Pick<Thread, 'ask'>[] {
  return [worker, ...helpers.filter(({ isRunning }) => isRunning)];
}

/** Notes in one portion: read in a moment, taken in in less. */
const PORTION = 100;

/** Asks about many notes portion by portion; the worker reads one while the last is taken in. */
export async function* askInPortions<Item, Result>(
  items: readonly Item[],
  ask: (some: readonly Item[]) => Promise<Result>,
): AsyncGenerator<Result> {
  let next: Promise<Result> | undefined;
  for (let from = 0; from < items.length || next; from += PORTION) {
    const current = next;
    const portion = items.slice(from, from + PORTION);
    next = portion.length > 0 ? ask(portion) : undefined;
    next?.catch(() => {}); // heard of when its turn comes
    if (current) yield await current;
  }
}

/** What is known of these notes, portion by portion, in the order of their paths. */
export async function* readFactsOf(root: string, paths: readonly string[]) {
  const portions = Array.from({ length: Math.ceil(paths.length / PORTION) }, (_, i) => ({
    paths: paths.slice(i * PORTION, (i + 1) * PORTION),
    ...Promise.withResolvers<FactsOfNotes>(),
  }));
  const waiting = portions.values();
  /** Each thread takes the next portion as soon as it can. */
  async function readOn({ ask }: Pick<Thread, 'ask'>): Promise<void> {
    for (const { paths, resolve, reject, promise } of waiting) {
      promise.catch(() => {}); // heard of when its turn comes
      await ask(CATALOGUE, 'readFacts', [root, paths]).then(resolve, reject);
    }
  }
  if (paths.length >= MANY) for (const helper of helpers) helper.prepare(CATALOGUE);
  for (const thread of vaultThreads()) {
    void readOn(thread);
    void readOn(thread); // it reads one portion while the last one is on its way
  }
  for (const { promise } of portions) yield await promise;
}
