// The one run of this page, from its start until the user has seen how it ended.

import { translate } from '#base/page/i18n.ts';
import { readStoredJson } from '#base/page/storage/index.ts';
import { isLanguage, type Language } from '#contract/texts/languages.ts';
import type { IngestProgress } from '../../common/progress.ts';
import { IDLE_RUN, type IngestRun, type RunSource } from '../../common/run.ts';

export const ingestRunStore = createRunStore();

export function createRunStore() {
  let run = IDLE_RUN;
  let stopping = new AbortController();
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
    /** Ask `isRunning` first. Answers what tells of a stop. */
    start(title: string, source: RunSource | null = null): AbortSignal {
      stopping = new AbortController();
      change({ ...IDLE_RUN, status: 'running', title, source });
      return stopping.signal;
    },
    /** It ends once the calls under way have. */
    stop(): void {
      if (run.status !== 'running') return;
      stopping.abort();
      change({ ...run, isStopped: true });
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
    finish(
      ending: Pick<IngestRun, 'notesCreated' | 'mocPath'> &
        Partial<Pick<IngestRun, 'left' | 'outcome'>>,
    ): void {
      const { left = 0, outcome = null, mocPath } = ending;
      const notesCreated = [...ending.notesCreated];
      change({ ...run, status: 'done', notesCreated, mocPath, left, outcome, unseen: true });
    },
    fail(error: string, outcome: IngestRun['outcome'] = null): void {
      change({ ...run, status: 'error', error, outcome, unseen: true });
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
      if (run.status !== 'running' && !run.unseen) change(IDLE_RUN);
    },
  };
}

/** In which the last notes from a source were written. */
export function storedNotesLanguage(fallback: Language): Language {
  const stored = readStoredJson<unknown>('INGEST_NOTES_LANG', null);
  return isLanguage(stored) ? stored : fallback;
}
