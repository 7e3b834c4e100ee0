// One operation on a vault at a time, each on a history that was found to hold.

import { blockCauseOf } from '../../common/registry/refusals.ts';
import type { RegistryCore } from './core.ts';
import { recover } from './recovery.ts';

/** Runs `operation` when all before it have settled, whatever became of them. */
export function serial<Result>(
  core: RegistryCore,
  operation: () => Promise<Result>,
): Promise<Result> {
  const result = core.chain.then(operation);
  core.chain = result.catch(() => {});
  return result;
}

/** The same after the pending recovery, which refuses while the vault is blocked. */
export function queued<Result>(
  core: RegistryCore,
  operation: () => Promise<Result>,
): Promise<Result> {
  return serial(core, async () => {
    core.store.localPath();
    await recover(core);
    try {
      return await operation();
    } catch (error) {
      // What this run had read can be read no more: the next recovery says so to everybody.
      if (blockCauseOf(error) !== null) core.invalidateRecovery();
      throw error;
    }
  });
}

/** Resolves when nothing waits any more. */
export async function settle(core: RegistryCore): Promise<void> {
  for (let last: unknown; last !== core.chain; ) {
    last = core.chain;
    await last;
  }
}
