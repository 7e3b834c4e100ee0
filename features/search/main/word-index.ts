// The plain search: answers from the word list, which follows the vault and is kept between runs.

import { createTurns } from '#base/main/turns.ts';
import { provenanceFrontmatter, resolveProvenance } from '#vault/common/header/provenance.ts';
import type { QueryContextHit } from '../common/types.ts';
import { questionWords, scoreNote } from './plain-words.ts';
import { isSearchedNote, type ReadNote, readNote, readNotes } from './searched-notes.ts';
import { createWordList, type WordList } from './word-list.ts';
import { readWordList, writeWordList } from './word-list-file.ts';

const CONTENT_LENGTH = 3000;
/** After a kill, at most this many notes are read again, or what was read in so much time. */
const MOST_UNSAVED = 200;
const SAVE_EVERY_MS = 10_000;
/** Notes may change while a question is answered; somebody who never stops must not hold it up. */
const MOST_ROUNDS = 5;

export interface WordIndexOptions {
  vaultRoot: string;
  /** Where the list is kept. */
  file: string;
  /** Path and time of every note, when the index opens. */
  notes: ReadonlyMap<string, number>;
  log(line: string): void;
}

export interface WordIndex {
  /** Resolves when every note can be found. */
  build(): Promise<void>;
  noteChanges(paths: Iterable<string>): void;
  /** The notes that hold the words of the question, the best first. */
  answer(question: unknown, most: number): Promise<QueryContextHit[]>;
}

export function createWordIndex({ vaultRoot, file, notes, log }: WordIndexOptions): WordIndex {
  let list: WordList = createWordList();
  let building: Promise<void> | undefined;
  const pending = new Set<string>();
  let unsaved = 0;

  async function build(): Promise<void> {
    const start = performance.now();
    list = createWordList(await readWordList(file));
    for (const { path } of list.notes) if (!notes.has(path)) forget(path);
    const stale = [...notes.keys()].filter(
      (path) => isSearchedNote(path) && list.mtimeOf(path) !== notes.get(path),
    );
    let savedAt = performance.now();
    for await (const note of readNotes(vaultRoot, stale)) {
      take(note);
      if (performance.now() - savedAt < SAVE_EVERY_MS) continue;
      await save();
      savedAt = performance.now();
    }
    const time = Math.round(performance.now() - start);
    log(`mots prêts : ${notes.size} notes (${stale.length} lues) en ${time} ms`);
    await saveIfMany();
  }

  function take({ path, mtime, text }: ReadNote): void {
    list.set(path, mtime, text);
    unsaved++;
  }

  function forget(path: string): void {
    list.delete(path);
    unsaved++;
  }

  async function update(path: string): Promise<void> {
    try {
      const note = await readNote(vaultRoot, path);
      if (note) take(note);
      else forget(path);
    } catch (error) {
      log(`note non lue : ${(error as NodeJS.ErrnoException).code}`);
      forget(path);
      pending.add(path); // the next question tries again
    }
  }

  const catchUp = createTurns(async () => {
    building ??= build();
    await building;
    const paths = [...pending];
    pending.clear();
    for (const path of paths) await update(path);
    void saveIfMany();
  });

  async function saveIfMany(): Promise<void> {
    if (unsaved >= MOST_UNSAVED) await save();
  }

  async function save(): Promise<void> {
    unsaved = 0;
    await writeWordList(file, list.save()).catch((error: Error) => {
      log(`mots non conservés : ${error.message}`);
    });
  }

  return {
    build: catchUp,
    noteChanges(paths) {
      for (const path of paths) if (isSearchedNote(path)) pending.add(path);
      if (building) void catchUp();
    },
    async answer(question, most) {
      const words = questionWords(question);
      if (words.length === 0) return [];
      await catchUp();
      let hits: QueryContextHit[] = [];
      for (let round = 0; round < MOST_ROUNDS; round++) {
        hits = [];
        let isCurrent = true;
        for (const { path, score } of list.rank(words, most)) {
          const note = await readNote(vaultRoot, path).catch(() => undefined);
          if (note && scoreNote(words, path, note.text) === score) {
            hits.push(hitOf(note, score));
          } else {
            isCurrent = false;
            await update(path);
          }
        }
        if (isCurrent) break;
      }
      return hits;
    },
  };
}

function hitOf({ path, text }: ReadNote, score: number): QueryContextHit {
  const { origin, role } = resolveProvenance(path, provenanceFrontmatter(text));
  return { path, score, content: text.slice(0, CONTENT_LENGTH), provenance: { origin, role } };
}
