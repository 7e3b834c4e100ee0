// The one run of this page, from its start until the user has seen how it ended.

import { translate } from '#base/page/i18n.ts';
import { readStoredJson } from '#base/page/storage/index.ts';
import { isLanguage, type Language } from '#contract/texts/languages.ts';
import type { SourceOrigin } from '#vault/common/sources/sheets.ts';
import type { CreatedNote, IngestProgress } from '../../common/progress.ts';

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
  readonly notesCreated: readonly CreatedNote[];
  readonly mocPath: string | null;
  /** What the next analysis would do: passages to read, notes to write, or what is made of them. */
  readonly left: number;
  /** For the user. */
  readonly error: string | null;
  readonly unseen: boolean;
  readonly source: RunSource | null;
}

const IDLE: IngestRun = {
  status: 'idle',
  title: '',
  phase: null,
  current: 0,
  total: 0,
  message: '',
  notesCreated: [],
  mocPath: null,
  left: 0,
  error: null,
  unseen: false,
  source: null,
};

export const ingestRunStore = createRunStore();

export function createRunStore() {
  let run = IDLE;
  const listeners = new Set<(run: IngestRun) => void>();

  function change(next: IngestRun): void {
    run = next;
    for (const listener of listeners) {
      try {
        listener(run);
      } catch (error) {
        console.warn('[ingest-run] listener threw', error);
      }
    }
  }

  return {
    get: () => run,
    isRunning: () => run.status === 'running',
    /** Answers what unsubscribes. */
    subscribe(listener: (run: IngestRun) => void): () => void {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    /** Ask `isRunning` first. */
    start(title: string, source: RunSource | null = null): void {
      change({ ...IDLE, status: 'running', title, source });
    },
    update(progress: IngestProgress): void {
      if (run.status !== 'running') return;
      const { phase, messageKey, messageParams, notesCreated } = progress;
      const { current = run.current, total = run.total, message = run.message } = progress;
      change({
        ...run,
        phase,
        current,
        total,
        message: messageKey ? translate(messageKey, messageParams) : message,
        ...(notesCreated && { notesCreated: [...notesCreated] }),
      });
    },
    finish(notesCreated: readonly CreatedNote[], mocPath: string | null, left = 0): void {
      const ended = { status: 'done', notesCreated: [...notesCreated], mocPath, left } as const;
      change({ ...run, ...ended, unseen: true });
    },
    fail(error: string): void {
      change({ ...run, status: 'error', error, unseen: true });
    },
    markSeen(): void {
      if (run.unseen) change({ ...run, unseen: false });
    },
    /** Who looks away may want to come back. */
    keepForLater(): void {
      if (run.status !== 'idle') change({ ...run, unseen: true });
    },
    /** Not while anything is left to see. */
    reset(): void {
      if (run.status !== 'running' && !run.unseen) change(IDLE);
    },
  };
}

/** In which the last notes from a source were written. */
export function storedNotesLanguage(fallback: Language): Language {
  const stored = readStoredJson<unknown>('INGEST_NOTES_LANG', null);
  return isLanguage(stored) ? stored : fallback;
}
