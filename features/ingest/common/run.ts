// A run as people see it, wherever it is shown: how far it is, how it ended, and whether it can go on.

import type { SourceOrigin } from '#vault/common/sources/sheets.ts';
import { type IngestWriteOutcome, leftToDo } from './checkpoint.ts';
import type { CreatedNote, IngestProgress } from './progress.ts';

/** Enough to begin again from the same source. */
export interface RunSource {
  origin: SourceOrigin;
  /** Only of a text that lies nowhere else. */
  text: string | null;
}

/** Never altered: each change gives another one. */
export interface IngestRun {
  readonly status: 'idle' | 'running' | 'done' | 'error';
  readonly title: string;
  readonly phase: IngestProgress['phase'] | null;
  readonly current: number;
  readonly total: number;
  readonly message: string;
  /** The user has asked it to end. */
  readonly isStopped: boolean;
  readonly notesCreated: readonly CreatedNote[];
  readonly mocPath: string | null;
  /** What was worked out and written; null where nothing was, or is told of it elsewhere. */
  readonly outcome: IngestWriteOutcome | null;
  /** What the next analysis would do: passages to read, notes to write, or what is made of them. */
  readonly left: number;
  /** For the user. */
  readonly error: string | null;
  readonly unseen: boolean;
  readonly source: RunSource | null;
}

export const IDLE_RUN: IngestRun = {
  status: 'idle',
  title: '',
  phase: null,
  current: 0,
  total: 0,
  message: '',
  isStopped: false,
  notesCreated: [],
  mocPath: null,
  outcome: null,
  left: 0,
  error: null,
  unseen: false,
  source: null,
};

/** Another try takes up what is left, and reads and pays for nothing twice. */
export function canGoOn({ status, isStopped, outcome }: IngestRun): boolean {
  if (!outcome) return isStopped && status === 'error';
  // What could not be kept on the disk is only known here: it is written, not worked out again.
  const isKept = isStopped || !outcome.notices.includes('checkpoint-failed');
  return isKept && leftToDo(outcome) > 0;
}
