// What all operations on one vault share: its folder, its undo store and its queue.

import { diagLog } from '#base/main/diag-log.ts';
import { userDataPath } from '#base/main/user-data.ts';
import { moveToTrash } from '#shell/index.ts';
import type { RegistryBlockCause, RegistryStatus } from '../../common/registry/refusals.ts';
import { safeVaultPath } from '../safe-path.ts';
import { appendWriteJournal } from './journal.ts';
import { readWriteJournal } from './journal-reader.ts';
import { captureSnapshot, type RegistrySnapshot } from './snapshot.ts';
import { UndoStore } from './undo-store.ts';

export interface WriteRegistryOptions {
  /** Folder that holds the undo store. Defaults to the per-user data folder. */
  userData?: string;
  /** Milliseconds. Defaults to the system clock. */
  now?: () => number;
  journal?: typeof appendWriteJournal;
  readJournal?: typeof readWriteJournal;
  /** Moves a path to the system's trash; its failure is the deletion's failure. */
  trash?: (path: string) => Promise<void>;
}

type StatusListener = (status: RegistryStatus) => void;

export class RegistryCore {
  readonly root: string;
  readonly store: UndoStore;
  readonly now: () => number;
  readonly journal: typeof appendWriteJournal;
  readonly readJournal: typeof readWriteJournal;
  readonly trash: (path: string) => Promise<void>;
  /** Settles when the last operation in the queue has. */
  chain: Promise<unknown> = Promise.resolve();
  /** True once the undo store and the journal were found to agree. */
  recovered = false;
  #blockedCause: RegistryBlockCause | null = null;
  readonly #listeners = new Set<StatusListener>();

  constructor(root: string, options: WriteRegistryOptions = {}) {
    this.root = root;
    this.store = new UndoStore(root, options.userData ?? userDataPath());
    this.now = options.now ?? Date.now;
    this.journal = options.journal ?? appendWriteJournal;
    this.readJournal = options.readJournal ?? readWriteJournal;
    this.trash = options.trash ?? moveToTrash;
  }

  abs(path: string): string {
    return safeVaultPath(this.root, path);
  }

  snapshot(path: string, keepData = true): Promise<RegistrySnapshot> {
    return captureSnapshot(this.root, path, keepData);
  }

  /** What is remembered may be out of date: the next operation recovers from the disk first. */
  invalidateRecovery(): void {
    this.recovered = false;
    this.store.forget();
  }

  status(): RegistryStatus {
    const cause = this.#blockedCause;
    return cause === null ? { state: 'ok' } : { state: 'blocked', cause };
  }

  /** Called on each change between `ok` and a block, or between two causes. */
  onStatus(listener: StatusListener): () => void {
    this.#listeners.add(listener);
    return () => this.#listeners.delete(listener);
  }

  setBlocked(cause: RegistryBlockCause | null): void {
    if (cause === this.#blockedCause) return;
    this.#blockedCause = cause;
    if (cause !== null) {
      warn(
        `vault blocked: ${cause}; every write is refused until its local history is reset or the cause resolves (notes untouched)`,
      );
    }
    for (const listener of this.#listeners) {
      try {
        listener(this.status());
      } catch {
        // a listener's failure is its own
      }
    }
  }
}

/** To the console and the diagnostic log: counts and codes, never a path or a text. */
export function warn(line: string): void {
  console.warn(`[write-registry] ${line}`);
  diagLog('registry', line);
}
