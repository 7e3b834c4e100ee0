// The thread that waits for the vault's disk, so that the main process never does.

import { writeFileSync } from 'node:fs';
import { flushCompileCache } from 'node:module';
import { parentPort } from 'node:worker_threads';
import type { WikilinkEdges } from '../../../common/channels/vault.ts';
import { analyseVault } from './analytics.ts';
import { type HandedNotes, takeOver } from './catalogued-note.ts';
import { writeContradictions } from './contradictions.ts';
import { linkGraph } from './links.ts';
import {
  columnsOf,
  type FoundColumns,
  type FoundFiles,
  isSameFind,
  listNotesIn,
  listVault,
} from './listing.ts';
import { type MovedLinksRequest, writeMovedLinks } from './moved-links.ts';
import { noteFacts } from './note-facts.ts';
import { readText } from './read-text.ts';
import { searchNotes } from './search.ts';
import { inspectStructure, planCopy } from './structure.ts';
import { writeTexts } from './write-texts.ts';

/** What is known of some notes, in the order of their paths. */
export interface FactsOfNotes {
  /** Each `NoteFacts` as JSON, one after the other. */
  bytes: SharedArrayBuffer;
  /** Bytes of each. */
  lengths: number[];
  /** Places of those whose text could not be read. */
  unread: number[];
}

const lastFound = new Map<string, FoundFiles>();

/** What the main process may ask for. It asks in small portions, so that no answer is a burden. */
const TASKS = {
  /** Null when `mayBeSame` and nothing changed since the last look at this vault. */
  list(root: string, mayBeSame: boolean): FoundColumns | null {
    const last = lastFound.get(root);
    const found = listVault(root, last);
    lastFound.set(root, found);
    return mayBeSame && last && isSameFind(found, last) ? null : columnsOf(found);
  },
  listNotesIn,
  search: searchNotes,
  inspectStructure: (root: string) => inspectStructure(root),
  planCopy,
  readFacts(root: string, paths: readonly string[]): FactsOfNotes {
    const texts = paths.map((path) => ({ path, text: readText(`${root}/${path}`) }));
    const facts = texts.map(({ path, text }) => Buffer.from(JSON.stringify(noteFacts(path, text))));
    const all = Buffer.concat(facts);
    const bytes = new SharedArrayBuffer(all.length);
    all.copy(Buffer.from(bytes));
    return {
      bytes,
      lengths: facts.map(({ length }) => length),
      unread: texts.flatMap(({ text }, place) => (text === null ? [place] : [])),
    };
  },
  writeTexts,
  /** The answer to `vault:scanWikilinkEdges`, as JSON. */
  async writeLinks(file: string, handed: HandedNotes, truncated: boolean): Promise<void> {
    const notes = takeOver(handed);
    const answer: WikilinkEdges = {
      ...(await linkGraph(notes)),
      latestMtime: Math.round(notes.reduce((latest, { mtime }) => Math.max(latest, mtime), 0)),
      truncated,
      fileCount: notes.length,
    };
    writeFileSync(file, JSON.stringify(answer), { mode: 0o600 });
  },
  writeContradictions,
  writeMovedLinks: (file: string, root: string, handed: HandedNotes, request: MovedLinksRequest) =>
    writeMovedLinks(file, root, takeOver(handed), request),
  analyse: (handed: HandedNotes, now: number) => analyseVault(takeOver(handed), new Date(now)),
};

export type WorkerTasks = typeof TASKS;

export interface WorkerRequest {
  id: number;
  task: keyof WorkerTasks;
  args: unknown[];
}

export type WorkerReply = { id: number } & (
  | { result: unknown }
  /** An error loses its code on the way. */
  | { error: { message: string; code?: unknown } }
);

// Long calculations rest now and then, so that short questions are answered in between.
parentPort?.on('message', async ({ id, task, args }: WorkerRequest) => {
  const reply = (content: object) => parentPort?.postMessage({ id, ...content });
  try {
    const run = TASKS[task] as (...args: unknown[]) => unknown;
    reply({ result: await run(...args) });
  } catch (error) {
    const { message, code } = error as NodeJS.ErrnoException;
    reply({ error: { message, code } });
  }
});
setImmediate(flushCompileCache); // the next worker starts in half the time
