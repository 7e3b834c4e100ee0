// The thread that knows which notes are alike. It never reads the vault: the page hands it the texts.

import { setActiveUniverseId } from '#base/page/storage/index.ts';
import { keepNearNotes } from '#features/graph/page/layout/near-notes.ts';
import { NEAR_NOTES_MIN_SCORE, type SimilarityResult } from '#vault/common/similarity.ts';
import { createNearIndex, type NearIndex } from '../../common/similarity/near-index.ts';
import { readProjection, writeProjection } from '../../common/similarity/projection.ts';
import {
  type SimilarityRecord,
  similarityHash,
  similarityRecordOf,
} from '../../common/similarity/record.ts';

export interface NearNote {
  path: string;
  score: number;
  title: string;
}

export interface NotePair {
  a: string;
  b: string;
  score: number;
}

let index: NearIndex = createNearIndex();
/** Notes that the application writes itself, by their hashes: not read again while they stay. */
let skipped = new Map<string, string>();
let arriving = new Map<string, SimilarityRecord>();

const tasks = {
  /** False when everything must be read again. */
  load(file: ArrayBuffer): boolean {
    const kept = readProjection(new TextDecoder().decode(file));
    if (!kept) return false;
    index = createNearIndex();
    for (const _ of index.build(kept.notes, (path) => kept.near.get(path)));
    skipped = kept.skipped;
    return true;
  },
  /** Texts for `build`. */
  take(notes: readonly { path: string; content: string }[]): void {
    for (const { path, content } of notes) {
      const record = similarityRecordOf(path, content);
      if (typeof record === 'object') arriving.set(path, record);
      else if (record !== undefined) skipped.set(path, record);
    }
  },
  /** Answers how many notes there are. */
  build(): number {
    index = createNearIndex();
    for (const _ of index.build(arriving));
    const count = arriving.size;
    arriving = new Map();
    return count;
  },
  /** Removes what is gone. Answers what must be read again. */
  reconcile(hashes: ReadonlyMap<string, string>): { isChanged: boolean; unread: string[] } {
    let isChanged = false;
    for (const path of index.paths()) {
      if (!hashes.has(path)) isChanged = index.remove(path) || isChanged;
    }
    for (const path of skipped.keys()) if (!hashes.has(path)) skipped.delete(path);
    const unread = [...hashes].filter(
      ([path, hash]) => index.recordOf(path)?.h !== hash && skipped.get(path) !== hash,
    );
    return { isChanged, unread: unread.map(([path]) => path) };
  },
  /** Null for a note that is gone. Answers whether anything changed. */
  change(notes: readonly { path: string; content: string | null }[]): boolean {
    let isChanged = false;
    for (const { path, content } of notes) {
      if (content !== null && index.recordOf(path)?.h === similarityHash(content)) continue;
      const record = content === null ? undefined : similarityRecordOf(path, content);
      skipped.delete(path);
      if (typeof record === 'object') {
        index.put(path, record);
        isChanged = true;
        continue;
      }
      if (record !== undefined) skipped.set(path, record);
      isChanged = index.remove(path) || isChanged;
    }
    return isChanged;
  },
  neighbours(path: string, count: number): NearNote[] {
    const near = index.neighbours(path).filter(({ score }) => score >= NEAR_NOTES_MIN_SCORE);
    return near.slice(0, count).map(({ path, score }) => ({ path, score, title: titleOf(path) }));
  },
  duplicates: (): NotePair[] => index.duplicates(),
  similarities: (pairs: readonly (readonly [string, string])[]): (SimilarityResult | null)[] =>
    pairs.map(([a, b]) => index.similarity(a, b)),
  titles: (paths: readonly string[]): string[] => paths.map(titleOf),
  /** The file, and for the universe what it needs of it. */
  async save(universe: string): Promise<Blob> {
    const file = new Blob([...writeProjection(index, skipped)]);
    setActiveUniverseId(universe);
    await keepNearNotes(index.paths().map((path) => [path, index.neighbours(path)]));
    return file;
  },
};

function titleOf(path: string): string {
  return index.recordOf(path)?.t ?? path;
}

export type SimilarityTasks = typeof tasks;

export interface SimilarityOrder {
  id: number;
  task: keyof SimilarityTasks;
  values: unknown[];
}

export type SimilarityAnswer = { id: number; answer: unknown } | { id: number; failure: string };

self.onmessage = async ({ data }: MessageEvent<SimilarityOrder>) => {
  const { id, task, values } = data;
  try {
    const run = tasks[task] as (...values: unknown[]) => unknown;
    self.postMessage({ id, answer: await run(...values) } satisfies SimilarityAnswer);
  } catch (error) {
    self.postMessage({ id, failure: String(error) } satisfies SimilarityAnswer);
  }
};
