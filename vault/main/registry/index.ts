// The one road of every change to a vault: checked, remembered, journalled, written whole, verified.

import { relative } from 'node:path';
import { systemWriteContext, type WriteContext } from '../../common/registry/write-context.ts';
import { type Content, createAll, createUnique, update, write, writeCache } from './contents.ts';
import { RegistryCore, type WriteRegistryOptions } from './core.ts';
import { history, sweepOrphans, undo } from './history.ts';
import { settleJournal } from './journal.ts';
import {
  readLocalState,
  removeLocalState,
  restoreLocalNote,
  writeLocalState,
} from './local-states.ts';
import { isOwnWork } from './own-work.ts';
import {
  discardTemp,
  mkdir,
  purgeHotCache,
  remove,
  removeEmpty,
  removeForGood,
  removeToTrash,
  rename,
} from './places.ts';
import { settle } from './queue.ts';
import { initializeRoot } from './root-intent.ts';
import { resetLocalHistory, status } from './state.ts';
import { physicalPath } from './undo-store.ts';

export { isRebuildableCachePath, isRunsOwnCheckpoint } from './caches.ts';
export { sha256 } from './contents.ts';

export type WriteRegistry = ReturnType<typeof createWriteRegistry>;

/** Paths are relative to the vault. Changes wait their turn and run one at a time. */
export function createWriteRegistry(root: string, options?: WriteRegistryOptions) {
  const core = new RegistryCore(root, options);
  const on =
    <Args extends unknown[], Result>(operation: (core: RegistryCore, ...args: Args) => Result) =>
    (...args: Args) =>
      operation(core, ...args);
  return {
    root,
    write: on(write),
    createUnique: on(createUnique),
    createAll: on(createAll),
    update: on(update),
    writeCache: on(writeCache),
    mkdir: on(mkdir),
    rename: on(rename),
    remove: on(remove),
    removeEmpty: on(removeEmpty),
    removeForGood: on(removeForGood),
    removeToTrash: on(removeToTrash),
    discardTemp: on(discardTemp),
    purgeHotCache: on(purgeHotCache),
    history: on(history),
    isOwnWork: on(isOwnWork),
    undo: on(undo),
    readLocalState: on(readLocalState),
    writeLocalState: on(writeLocalState),
    removeLocalState: on(removeLocalState),
    restoreLocalNote: on(restoreLocalNote),
    sweepOrphans: on(sweepOrphans),
    initializeRoot: on(initializeRoot),
    status: on(status),
    resetLocalHistory: on(resetLocalHistory),
    onStatus: core.onStatus.bind(core),
    onChange: core.onChange.bind(core),
    /** Paths of the change that is being made. */
    underWay: () => core.underWay,
    /** Resolves when no change is waiting. */
    settled: on(settle),
  };
}

const registries = new Map<string, WriteRegistry>();

/** One for each folder, however its path is spelled. Throws when the user data lies inside it. */
export function getWriteRegistry(root: string): WriteRegistry {
  const key = physicalPath(root);
  const registry = registries.get(key) ?? createWriteRegistry(root);
  registries.set(key, registry);
  return registry;
}

/** Resolves when every change that was asked for is on the disk: await it before the end. */
export async function settleRegistries(): Promise<void> {
  await Promise.all([...registries.values()].map((registry) => registry.settled()));
  await settleJournal();
}

/** For callers that hold a path on the disk, inside the vault. */
export async function writeVaultFile(
  root: string,
  abs: string,
  data: Content,
  context: WriteContext,
): Promise<void> {
  await getWriteRegistry(root).write(vaultRelative(root, abs), data, context);
}

/** For background writes that the application owns. */
export async function writeSystemVaultFile(
  root: string,
  abs: string,
  data: Content,
  tool: string,
): Promise<void> {
  await writeVaultFile(root, abs, data, systemWriteContext(tool, [vaultRelative(root, abs)]));
}

function vaultRelative(root: string, abs: string): string {
  return relative(root, abs).replaceAll('\\', '/');
}
