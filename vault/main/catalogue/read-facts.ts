// Reads notes for what is remembered of them. Runs where waiting for the disk does no harm.

import { noteFacts } from './note-facts.ts';
import { readText } from './read-text.ts';

/** What is known of some notes, in the order of their paths. */
export interface FactsOfNotes {
  /** Each `NoteFacts` as JSON, one after the other. */
  bytes: SharedArrayBuffer;
  /** Bytes of each. */
  lengths: number[];
  /** Places of those whose text could not be read. */
  unread: number[];
}

export function readFacts(root: string, paths: readonly string[]): FactsOfNotes {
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
}
