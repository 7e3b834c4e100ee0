// Which notes of this universe are alike. The first question starts a thread that finds out; what it
// found is kept in the vault, and follows every change.

import { createDelay } from '#base/page/delay.ts';
import { getOrvane, type PageBridge } from '#base/page/orvane-bridge.ts';
import { createSlices } from '#base/page/slices.ts';
import { getActiveUniverseId } from '#base/page/storage/index.ts';
import { readNearNotes } from '#features/graph/page/layout/near-notes.ts';
import { SIMILARITY_FILE } from '#vault/common/paths/index-infra.ts';
import { buildWriteContext } from '#vault/common/registry/write-context.ts';
import {
  isSimilarityCandidatePath,
  NEAR_NOTES_COUNT,
  type SimilarityResult,
} from '#vault/common/similarity.ts';
import { getNoteIndexManifest } from '#vault/page/note-index/slot.ts';
import { onVaultChange } from '#vault/page/vault-changes.ts';
import { type SimilarityThread, startSimilarityThread } from './thread.ts';
import type { NearNote, NotePair } from './worker.ts';

const PATIENCE_MS = 5000;
const SAVE_DELAY_MS = 1500;
/** A cloud folder sends a large file on each time. */
const LARGE_FILE = 5 * 1024 * 1024;
const LARGE_SAVE_DELAY_MS = 60_000;
/** Notes on their way to the thread at once: more would take longer than a frame. */
const BATCH = 50;
/** More changed notes are found sooner by one look at the whole vault. */
const MOST_SINGLE_READS = 200;
/** A thread that nobody asks any more gives its memory back; its file brings it back in a moment. */
const REST_MS = 60_000;

export type SimilarityIndex = ReturnType<typeof createSimilarityIndex>;

let running: SimilarityIndex | undefined;

/** Null where the vault cannot be read. */
export function similarityIndex(): SimilarityIndex | null {
  const vault = getOrvane()?.vault;
  if (!vault?.readSafe || !vault.writeNote || !vault.scanIndex) return null;
  running ??= createSimilarityIndex(vault as VaultCalls);
  return running;
}

type VaultCalls = Required<
  Pick<NonNullable<PageBridge['vault']>, 'readSafe' | 'writeNote' | 'scanIndex'>
> &
  Pick<NonNullable<PageBridge['vault']>, 'readBinary'>;

function createSimilarityIndex(vault: VaultCalls) {
  let thread: SimilarityThread | undefined;
  let loading: Promise<SimilarityThread> | undefined;
  let isReconciled = false;
  /** One after the other, so that no answer shows half a change. */
  let work: Promise<unknown> = Promise.resolve();
  let isLarge = false;
  const saving = createDelay(SAVE_DELAY_MS, saveInTurn);
  const savingLarge = createDelay(LARGE_SAVE_DELAY_MS, saveInTurn);
  let isSaveDue = false;
  /** Comparing all notes leaves far more memory behind than the outcome takes. */
  let isFreshlyBuilt = false;
  let hasEnded = false;
  /** False once the file turned out to be of no use. */
  let canReturn = true;
  const resting = createDelay(REST_MS, end);

  onVaultChange(({ paths }) => {
    if (loading) void inTurn((thread) => take(thread, paths)).catch(warn);
  });

  /** A failure is forgotten: the next question tries again. */
  function load(): Promise<SimilarityThread> {
    loading ??= start().catch((error) => {
      loading = undefined;
      throw error;
    });
    return loading;
  }

  async function start(): Promise<SimilarityThread> {
    // The start of the page has more urgent things to do.
    await new Promise((resolve) => requestIdleCallback(resolve, { timeout: PATIENCE_MS }));
    thread ??= startSimilarityThread(() => {
      thread = loading = undefined;
    });
    const kept = await vault.readBinary?.(SIMILARITY_FILE).catch(() => undefined);
    const bytes = kept?.ok ? kept.bytes : undefined;
    const isKept = bytes && (await thread.ask('load', bytes.slice().buffer as ArrayBuffer));
    isReconciled = !isKept;
    if (!isKept) {
      if (hasEnded) canReturn = false;
      await build(thread);
    } else if (!(await readNearNotes())) {
      scheduleSave(); // the universe has lost its part
    }
    return thread;
  }

  async function build(thread: SimilarityThread): Promise<void> {
    await hand(thread, 'take', (await vault.scanIndex()).notes);
    const count = await thread.ask('build');
    console.info(`[similarity] construction initiale : ${count} notes`);
    isFreshlyBuilt = true;
    scheduleSave();
  }

  /** In portions: the page goes on to draw. Answers whether something changed. */
  async function hand(
    thread: SimilarityThread,
    task: 'take' | 'change',
    notes: readonly { path: string; content: string }[],
  ): Promise<boolean> {
    const breathe = createSlices();
    let isChanged = false;
    for (let at = 0; at < notes.length; at += BATCH) {
      const some = notes.slice(at, at + BATCH).map(({ path, content }) => ({ path, content }));
      isChanged = (await thread.ask(task, some)) === true || isChanged;
      await breathe();
    }
    return isChanged;
  }

  /** Compares with the index of all notes, as soon as there is one. */
  async function reconcile(thread: SimilarityThread): Promise<void> {
    const entries = isReconciled ? undefined : getNoteIndexManifest()?.entries;
    if (!entries) return;
    const eligible = Object.values(entries).filter(({ path }) => isSimilarityCandidatePath(path));
    const hashes = new Map(eligible.map(({ path, hash }) => [path, hash]));
    const { isChanged, unread } = await thread.ask('reconcile', hashes);
    isReconciled = true;
    if (await read(thread, unread)) scheduleSave();
    else if (isChanged) scheduleSave();
  }

  async function take(thread: SimilarityThread, paths: readonly string[]): Promise<void> {
    const notes = paths.filter(isSimilarityCandidatePath);
    if (await read(thread, notes)) scheduleSave();
  }

  async function read(thread: SimilarityThread, paths: readonly string[]): Promise<boolean> {
    if (paths.length > MOST_SINGLE_READS) {
      const wanted = new Set(paths);
      const found = (await vault.scanIndex()).notes.filter(({ path }) => wanted.delete(path));
      const gone = [...wanted].map((path) => ({ path, content: null }));
      return (await thread.ask('change', gone)) || (await hand(thread, 'change', found));
    }
    let isChanged = false;
    for (const path of paths) {
      const content = await vault.readSafe(path).catch(() => null);
      isChanged = (await thread.ask('change', [{ path, content }])) || isChanged;
    }
    return isChanged;
  }

  /** Once all that was asked is answered. What changes from then on, the next start finds. */
  function end(): void {
    work = work.then(() => {
      if (!thread || !canReturn || isSaveDue) return;
      thread.end();
      thread = loading = undefined;
      hasEnded = true;
    });
  }

  function inTurn<Answer>(task: (thread: SimilarityThread) => Promise<Answer>): Promise<Answer> {
    resting.start();
    const done = work.then(async () => {
      const thread = await load();
      await reconcile(thread);
      return task(thread);
    });
    work = done.catch(() => {});
    return done;
  }

  function scheduleSave(): void {
    if (!isLarge || !isSaveDue) (isLarge ? savingLarge : saving).start();
    isSaveDue = true;
  }

  function saveInTurn(): void {
    work = work.then(save);
  }

  async function save(): Promise<void> {
    isSaveDue = false;
    try {
      const file = await thread?.ask('save', getActiveUniverseId());
      if (!file) return;
      isLarge = file.size > LARGE_FILE;
      const context = buildWriteContext('system', 'similarity-boot', [SIMILARITY_FILE]);
      await vault.writeNote(SIMILARITY_FILE, file, context);
      if (isFreshlyBuilt) end();
      else resting.start();
      isFreshlyBuilt = false;
    } catch (error) {
      console.info(`[similarity] projection non écrite : ${error}`);
    }
  }

  return {
    /** The nearest notes, the best first. Rejects when the vault cannot be read. */
    neighbors: (path: string, count = NEAR_NOTES_COUNT): Promise<NearNote[]> =>
      inTurn((thread) => thread.ask('neighbours', path, count)),
    /** Pairs that may be one note, the likeliest first. */
    duplicates: (): Promise<NotePair[]> => inTurn((thread) => thread.ask('duplicates')),
    /** Null for a note that is not compared with others. */
    similarities: (
      pairs: readonly (readonly [string, string])[],
    ): Promise<(SimilarityResult | null)[]> =>
      inTurn((thread) => thread.ask('similarities', pairs)),
    titles: (paths: readonly string[]): Promise<string[]> =>
      inTurn((thread) => thread.ask('titles', paths)),
  };
}

function warn(error: unknown): void {
  console.info(`[similarity] ${error}`);
}
