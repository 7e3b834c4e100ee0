// The state of a run while its notes are written: whoever writes changes it here, and it is kept on the
// disk as the run goes on.

import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { withoutStamp } from '#vault/common/registry/provenance-stamp.ts';
import {
  checkpointText,
  type IngestCheckpoint,
  type IngestWriteOutcome,
  outcomeOf,
} from '../../common/checkpoint.ts';
import { withNotice, withoutOldNotices } from '../../common/written-state.ts';
import type { IngestWriteGate } from './gate.ts';
import { SAVE_SHARE } from './now-and-then.ts';

export type KeptState = ReturnType<typeof createKeptState>;

export function createKeptState(checkpoint: IngestCheckpoint, gate: IngestWriteGate) {
  let state = withoutOldNotices(checkpoint);
  let stored: string | null = null;
  /** Without its state no note is written: nobody would know of it. */
  let isKept = true;
  let savedAt = 0;
  let saveTime = 0;
  let cause: string | undefined;

  function tell(notice: string): void {
    state = withNotice(state, notice);
  }

  function giveUp(): void {
    isKept = false;
    tell('checkpoint-failed');
  }

  async function save(): Promise<void> {
    if (!isKept) return;
    const start = performance.now(); // putting megabytes into words takes its time, too
    const text = checkpointText(state);
    if (stored !== null && withoutStamp(stored) === withoutStamp(text)) return;
    try {
      if (stored === null) await gate.create(state.checkpointPath, text);
      else await gate.update(state.checkpointPath, text, stored);
      stored = text;
    } catch (error) {
      console.warn('[ingest] checkpoint not saved:', error);
      cause ??= ipcErrorMessage(error);
      giveUp();
    }
    savedAt = performance.now();
    saveTime = savedAt - start;
  }

  return {
    get: () => state,
    /** One of the changes in `written-state.ts`. */
    change<More extends unknown[]>(
      change: (state: IngestCheckpoint, ...more: More) => IngestCheckpoint,
      ...more: More
    ): void {
      state = change(state, ...more);
    },
    tell,
    /** Why a note could not be written; the user hears of the first. */
    blame(error: unknown): void {
      cause ??= ipcErrorMessage(error);
    },
    isKept: () => isKept,
    goesOn: () => isKept && !gate.stopped(),
    /** Before anything is written. */
    async open(): Promise<void> {
      try {
        stored = await gate.read(state.checkpointPath);
        await save();
      } catch {
        giveUp();
      }
    },
    save,
    /** The state of a long book has megabytes: what is written in between is recognised by its text. */
    async saveNowAndThen(): Promise<void> {
      if (performance.now() - savedAt >= SAVE_SHARE * saveTime) await save();
    },
    outcome(): IngestWriteOutcome {
      const outcome = outcomeOf(state);
      return cause === undefined || gate.stopped() ? outcome : { ...outcome, cause };
    },
  };
}
