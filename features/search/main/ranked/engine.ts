// The ranked search of one vault: when its index is built, how it follows the notes, and when it is
// kept. Until it is ready, whoever asks is told to search in the plain way.

import { mkdir, readFile } from 'node:fs/promises';
import { dirname } from 'node:path';
import { setImmediate as nextTurn } from 'node:timers/promises';
import { compareIds } from '#base/common/compare-ids.ts';
import { oneLine } from '#base/common/prose/cuts.ts';
import { atomicWriteText } from '#base/main/atomic-write.ts';
import { createPacer } from '#base/main/slices.ts';
import { createTurns } from '#base/main/turns.ts';
import { noAnswer } from '../../common/no-answer.ts';
import type { VaultSearchRequest, VaultSearchResponse } from '../../common/types.ts';
import type { SearchBudget } from '../budget.ts';
import { isSearchedNote, readNote } from '../searched-notes.ts';
import { foldText } from '../text.ts';
import { type IndexedNote, parseNote } from './chunker.ts';
import { LexicalIndex } from './lexical-index.ts';
import { SEARCH_LIMITS } from './limits.ts';
import { parsePersisted, serializeIndex } from './persisted.ts';
import { runSearch, type SearchChannels } from './query.ts';
import { VersionedLru } from './versioned-lru.ts';

export interface SearchEngineOptions {
  vaultRoot: string;
  /** Path and time of every note, when the engine opens. */
  notes: ReadonlyMap<string, number>;
  /** Without one the index is not kept. */
  persistFile?: string;
  log?(line: string): void;
}

/** A question waits for so many changed notes; more are taken in beside it. */
const MOST_AWAITED = 10;

export class SearchEngine {
  readonly index = new LexicalIndex();
  readonly #options: SearchEngineOptions;
  readonly #answers = new VersionedLru<VaultSearchResponse>(SEARCH_LIMITS.cacheEntries);
  readonly #pending = new Set<string>();
  #state: 'cold' | 'building' | 'ready' | 'failed' = 'cold';
  #building: Promise<void> | undefined;
  #persistTimer: NodeJS.Timeout | undefined;

  constructor(options: SearchEngineOptions) {
    this.#options = options;
  }

  /** Never fails: `search` tells. After `batch` notes others get their turn. */
  ensureBuilt(batch: number): Promise<void> {
    if (!this.#building) {
      this.#state = 'building';
      this.#building = this.#build(Math.max(batch, 1)).catch((error: Error) => {
        this.#state = 'failed';
        this.#building = undefined; // the next question begins anew
        this.#log(`construction échouée : ${error.message}`);
      });
    }
    return this.#building;
  }

  noteChanges(paths: Iterable<string>): void {
    for (const path of paths) this.#pending.add(path);
    if (this.#state === 'ready') void this.#drain();
  }

  async search(
    request: VaultSearchRequest,
    channels: SearchChannels,
    budget: SearchBudget,
  ): Promise<VaultSearchResponse> {
    const state = this.#state;
    if (state !== 'ready') {
      void this.ensureBuilt(budget.indexBatch);
      return noAnswer(state === 'failed' ? 'index-failed' : 'index-building');
    }
    if (this.#pending.size <= MOST_AWAITED) await this.#drain();
    const { query, topK, contextPath } = request;
    const folded = oneLine(foldText(query));
    const key = JSON.stringify([
      ...[folded, topK, contextPath, budget.reranker, channels.vectorVersion],
    ]);
    const { version } = this.index;
    const known = this.#answers.get(version, key);
    if (known) return { ...known, tookMs: 0 };
    const answer = await runSearch(this.index, request, channels, budget);
    if (!answer.degraded && version === this.index.version) this.#answers.set(version, key, answer);
    return answer;
  }

  async #build(batch: number): Promise<void> {
    const start = performance.now();
    const { notes } = this.#options;
    const paths = [...notes.keys()].filter(isSearchedNote).sort(compareIds);
    const missing = new Set(paths.slice(0, SEARCH_LIMITS.maxNotes));
    const counts = { saved: 0, reused: 0, read: 0 };
    const rest = async () => {
      if ((counts.saved + counts.read) % batch === 0) await nextTurn();
    };

    for (const note of await this.#savedNotes()) {
      counts.saved++;
      if (missing.has(note.path) && notes.get(note.path) === note.mtime) {
        this.index.upsert(note);
        missing.delete(note.path);
        counts.reused++;
      }
      await rest();
    }
    for (const path of missing) {
      try {
        this.#refresh(path);
      } catch {
        // it is found once it can be read and has changed
      }
      counts.read++;
      await rest();
    }

    this.#state = 'ready';
    const time = Math.round(performance.now() - start);
    const { noteCount, chunkCount } = this.index;
    this.#log(
      `index prêt : ${noteCount} notes, ${chunkCount} morceaux ` +
        `(${counts.read} lues, ${counts.reused} reprises) en ${time} ms`,
    );
    if (counts.read > 0 || counts.saved !== noteCount) this.#schedulePersist();
    await this.#drain();
  }

  async #savedNotes(): Promise<Iterable<IndexedNote>> {
    const { persistFile, vaultRoot } = this.#options;
    const bytes = persistFile && (await readFile(persistFile).catch(() => undefined));
    if (!bytes) return [];
    const notes = parsePersisted(bytes, vaultRoot);
    if (!notes) this.#log('index persisté ignoré (schéma, racine ou contenu)');
    return notes ?? [];
  }

  readonly #drain = createTurns(async () => {
    const { version } = this.index;
    const pacer = createPacer(); // after an import, questions come in between
    for (const path of [...this.#pending]) {
      if (pacer.isDue()) await pacer.rest();
      this.#pending.delete(path); // it may change again meanwhile
      try {
        this.#refresh(path);
      } catch (error) {
        this.#log(`mise à jour ignorée (${path}) : ${(error as Error).message}`);
      }
    }
    if (this.index.version !== version) this.#schedulePersist();
  });

  /** Takes in the note as it is now. */
  #refresh(path: string): void {
    const note = isSearchedNote(path) ? readNote(this.#options.vaultRoot, path) : undefined;
    const known = this.index.mtimeOf(path);
    if (!note) this.index.remove(path);
    else if (known === note.mtime) return;
    else if (known !== undefined || this.index.noteCount < SEARCH_LIMITS.maxNotes) {
      this.index.upsert(parseNote(path, note.text, note.mtime));
    }
  }

  #schedulePersist(): void {
    if (this.#options.persistFile === undefined) return;
    this.#persistTimer ??= setTimeout(() => {
      this.#persistTimer = undefined;
      void this.persistNow();
    }, SEARCH_LIMITS.persistDebounceMs).unref();
  }

  /** Never fails: the next change tries again. */
  async persistNow(): Promise<void> {
    const { persistFile, vaultRoot } = this.#options;
    if (persistFile === undefined || this.#state !== 'ready') return;
    const notes = Array.from(this.index.entries(), ({ json }) => json); // as they are now
    try {
      await mkdir(dirname(persistFile), { recursive: true });
      await atomicWriteText(persistFile, serializeIndex(vaultRoot, notes, Date.now()));
    } catch (error) {
      this.#log(`persistance échouée : ${(error as Error).message}`);
    }
  }

  #log(line: string): void {
    this.#options.log?.(line);
  }
}
