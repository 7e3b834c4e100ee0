// The thread that waits for the vault's disk, so that the main process never does.

import { flushCompileCache } from 'node:module';
import { parentPort } from 'node:worker_threads';
import { listVault } from './listing.ts';
import { noteFacts } from './note-facts.ts';
import { splitPaths } from './paths-list.ts';
import { readText } from './read-text.ts';
import { searchNotes } from './search.ts';
import { inspectStructure, planCopy } from './structure.ts';

/** What is known of some notes, one after the other, and how many have been read so far. */
export interface FactsPart {
  /** Each `NoteFacts` as JSON. */
  bytes: Uint8Array;
  /** Bytes of each. */
  lengths: number[];
  /** Those of them whose text could not be read. */
  unread: number[];
  done: number;
}

/** Notes read before the other side hears of them. */
const PART_SIZE = 100;

/** What the main process may ask for; `onPart` tells it of progress. */
const TASKS = {
  list: listVault,
  search: searchNotes,
  inspectStructure: (root: string) => inspectStructure(root),
  planCopy,
  /** Whole texts, or their first `most` characters. */
  readTexts(root: string, paths: string, most: number, onPart: (part: TextsPart) => void): void {
    const left = splitPaths(paths);
    for (let from = 0; from < left.length; from += PART_SIZE) {
      const some = left.slice(from, from + PART_SIZE);
      onPart({ texts: some.map((path) => readText(`${root}/${path}`)?.slice(0, most) ?? null) });
    }
  },
  readFacts(root: string, paths: string, onPart: (part: FactsPart) => void): void {
    const left = splitPaths(paths);
    for (let done = 0; done < left.length; ) {
      const some = left.slice(done, done + PART_SIZE);
      const texts = some.map((path) => readText(`${root}/${path}`));
      const facts = some.map((path, i) => Buffer.from(JSON.stringify(noteFacts(path, texts[i]!))));
      done += some.length;
      onPart({
        bytes: new Uint8Array(Buffer.concat(facts)),
        lengths: facts.map(({ length }) => length),
        unread: texts.flatMap((text, index) => (text === null ? [index] : [])),
        done,
      });
    }
  },
};

export interface TextsPart {
  /** Null for a note that could not be read. */
  texts: (string | null)[];
}

export type WorkerTasks = typeof TASKS;

export interface WorkerRequest {
  id: number;
  task: keyof WorkerTasks;
  args: unknown[];
}

export type WorkerReply = { id: number } & (
  | { part: unknown }
  | { result: unknown }
  /** An error loses its code on the way. */
  | { error: { message: string; code?: unknown } }
);

parentPort?.on('message', ({ id, task, args }: WorkerRequest) => {
  const reply = (content: object) => parentPort?.postMessage({ id, ...content });
  try {
    const run = TASKS[task] as (...args: unknown[]) => unknown;
    reply({ result: run(...args, (part: unknown) => reply({ part })) });
  } catch (error) {
    const { message, code } = error as NodeJS.ErrnoException;
    reply({ error: { message, code } });
  }
});
setImmediate(flushCompileCache); // the next worker starts in half the time
