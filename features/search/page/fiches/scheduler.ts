// Keeps the cards of all notes current without getting in anybody's way: only while the user rests, as
// many at a time as the machine bears, and more slowly when the model fails.

import type { Language } from '#contract/texts/languages.ts';
import type { FicheEntry, FicheStatus } from '../../common/fiche.ts';
import type { FicheAiMode } from './ai-mode.ts';
import type { FicheNote, FicheOutcome } from './builder.ts';

/** More notes than this wait until the user has said yes. */
const BIG_VAULT_NOTES = 500;
/** Cards that the hosted AI makes in a day. */
export const HOSTED_DAILY_FICHES = 40;
/** So long nobody must have touched the machine. */
export const IDLE_START_MS = 8000;
const IDLE_POLL_MS = 2000;
const PAUSE_POLL_MS = 30_000;
const YIELD_MS = 50;
const BACKOFF_BASE_MS = 15_000;
const BACKOFF_MAX_MS = 15 * 60_000;
const MOST_FAILURES = 3;

export type FicheState =
  | 'idle'
  | 'off'
  | 'no-ai'
  | 'done'
  | 'awaiting-start'
  | 'paused-battery'
  | 'paused-quota'
  | 'waiting-idle'
  | 'running'
  | 'backoff';

export interface FicheSnapshot {
  state: FicheState;
  /** Notes whose card is current. */
  done: number;
  total: number;
  /** Notes that wait for theirs. One that has failed too often is neither done nor pending. */
  pending: number;
  ai: FicheAiMode;
}

export const NO_FICHES: FicheSnapshot = {
  state: 'idle',
  done: 0,
  total: 0,
  pending: 0,
  ai: 'none',
};

/** What the scheduler asks of the rest; time is among it. */
export interface FicheWork {
  isEnabled(): boolean;
  ai(): Promise<FicheAiMode>;
  notes(): Promise<readonly FicheNote[]>;
  entries(): Promise<readonly FicheEntry[]>;
  budget(): Promise<Pick<FicheStatus, 'concurrency' | 'started' | 'hostedToday'>>;
  lang(): Language;
  /** A rejection counts as `failed`. */
  build(note: FicheNote, entry: FicheEntry | undefined, ai: FicheAiMode): Promise<FicheOutcome>;
  msSinceActivity(): number;
  sleep(milliseconds: number): Promise<void>;
  onSnapshot(snapshot: FicheSnapshot): void;
  log(line: string): void;
}

export function createFicheScheduler(work: FicheWork) {
  let snapshot = NO_FICHES;
  let isStopped = false;
  let isRunning = false;
  let runsAgain = false;
  let endWait = () => {};
  /** By path: how often a note has failed since it was last changed. */
  const failures = new Map<string, { mtime: number; count: number }>();

  function publish(change: Partial<FicheSnapshot>): void {
    const next = { ...snapshot, ...change };
    const keys = Object.keys(next) as (keyof FicheSnapshot)[];
    if (keys.every((key) => next[key] === snapshot[key])) return;
    snapshot = next;
    work.onSnapshot(next);
  }

  async function wait(milliseconds: number): Promise<void> {
    const { promise, resolve } = Promise.withResolvers<void>();
    endWait = resolve;
    await Promise.race([work.sleep(milliseconds), promise]);
  }

  async function pass(): Promise<void> {
    let queue: FicheNote[] = [];
    let entries = new Map<string, FicheEntry>();
    let failedBatches = 0;
    while (!isStopped) {
      if (!work.isEnabled()) return publish({ state: 'off' });
      const ai = await work.ai().catch(() => 'none' as const);
      if (ai === 'none') return publish({ state: 'no-ai', ai });
      if (queue.length === 0) {
        const { done, total, ...found } = await readQueue();
        ({ queue, entries } = found);
        publish({ done, total, pending: queue.length, ai });
        if (queue.length === 0) return publish({ state: 'done' });
      }

      const { started, concurrency, hostedToday } = await work.budget();
      if (!started && queue.length > BIG_VAULT_NOTES) return publish({ state: 'awaiting-start' });
      const hostedLeft = ai === 'hosted' ? HOSTED_DAILY_FICHES - hostedToday : queue.length;
      if (concurrency <= 0 || hostedLeft <= 0) {
        publish({ state: concurrency <= 0 ? 'paused-battery' : 'paused-quota' });
        await wait(PAUSE_POLL_MS);
        continue;
      }
      const restMs = IDLE_START_MS - work.msSinceActivity();
      if (restMs > 0) {
        publish({ state: 'waiting-idle' });
        await wait(Math.min(IDLE_POLL_MS, restMs));
        continue; // much may have changed meanwhile
      }

      publish({ state: 'running', ai });
      const batch = queue.splice(0, Math.min(concurrency, hostedLeft));
      const outcomes = await Promise.all(
        batch.map((note) =>
          work.build(note, entries.get(note.path), ai).catch((): FicheOutcome => 'failed'),
        ),
      );
      const again = batch.filter((note, index) => isToRepeat(note, outcomes[index]!));
      queue.push(...again);
      const made = outcomes.filter((outcome) => outcome === 'written' || outcome === 'touched');
      publish({ done: snapshot.done + made.length, pending: queue.length });
      if (outcomes.includes('failed')) {
        failedBatches++;
        publish({ state: 'backoff' });
        work.log(`fiches: ${failedBatches} échec(s) consécutif(s), attente`);
        await wait(Math.min(BACKOFF_MAX_MS, BACKOFF_BASE_MS * 2 ** (failedBatches - 1)));
      } else {
        failedBatches = 0;
        await wait(YIELD_MS);
      }
    }
  }

  async function readQueue() {
    const notes = await work.notes().catch(() => []);
    const stored = await work.entries().catch(() => []);
    const entries = new Map(stored.map((entry) => [entry.path, entry]));
    const stale = selectPendingFicheNotes(notes, entries, work.lang());
    const queue = stale.filter((note) => failureCount(note) < MOST_FAILURES);
    return { done: notes.length - stale.length, total: notes.length, queue, entries };
  }

  function failureCount({ path, mtime }: FicheNote): number {
    const failure = failures.get(path);
    return failure?.mtime === mtime ? failure.count : 0;
  }

  /** A note that says nothing is left alone at once, until it changes. */
  function isToRepeat(note: FicheNote, outcome: FicheOutcome): boolean {
    if (outcome === 'written' || outcome === 'touched') {
      failures.delete(note.path);
      return false;
    }
    const count = outcome === 'skipped' ? MOST_FAILURES : failureCount(note) + 1;
    failures.set(note.path, { mtime: note.mtime, count });
    return count < MOST_FAILURES;
  }

  return {
    /** Starts a pass; during one, asks for another behind it. */
    async run(): Promise<void> {
      runsAgain = true;
      if (isRunning) return;
      isRunning = true;
      try {
        while (runsAgain && !isStopped) {
          runsAgain = false;
          await pass();
        }
      } catch (error) {
        work.log(`fiches: passe interrompue (${(error as Error).message})`);
      } finally {
        isRunning = false;
      }
    },
    /**
     * Whether a model may read notes for something else than their cards. Waits for the user's rest; all else
     * that holds up the cards is a no.
     */
    async mayReadMore(): Promise<boolean> {
      while (!isStopped && work.msSinceActivity() < IDLE_START_MS) await work.sleep(IDLE_POLL_MS);
      const { started, concurrency } = await work.budget();
      if (isStopped || concurrency <= 0) return false;
      return started || (await readQueue()).queue.length <= BIG_VAULT_NOTES;
    },
    /** Ends the present wait. */
    wake: () => endWait(),
    stop(): void {
      isStopped = true;
      endWait();
    },
  };
}

/** The newest first. Whether the text has changed as well is found out when it is read. */
function selectPendingFicheNotes(
  notes: readonly FicheNote[],
  entries: ReadonlyMap<string, FicheEntry>,
  lang: Language,
): FicheNote[] {
  return notes
    .filter(({ path, mtime }) => {
      const entry = entries.get(path);
      return entry?.lang !== lang || entry.mtime !== mtime;
    })
    .sort((a, b) => b.mtime - a.mtime || (a.path < b.path ? -1 : 1));
}
