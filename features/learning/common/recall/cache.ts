// The key ideas that are kept between two days, as the text of their file.

import { parseJson } from '#base/common/parse-json.ts';
import { type KeyIdea, RECALL_LIMITS } from '#base/common/prose/key-ideas.ts';
import { isRecord, recordOf } from '#base/common/records.ts';

const VERSION = 1;

export interface KeyIdeasEntry {
  /** Of the note's body when its ideas were found. */
  hash: string;
  ideas: readonly KeyIdea[];
  question: string | null;
  source: 'llm' | 'heuristic';
  /** When it was last used. */
  at: number;
}

/** By the paths of the notes. A broken file holds nothing, a broken entry is left out. */
export function parseKeyIdeasCache(text: string): Map<string, KeyIdeasEntry> {
  const file = recordOf(parseJson(text));
  if (file.version !== VERSION) return new Map();
  const entries = Object.entries(recordOf(file.entries));
  return new Map(
    entries.flatMap(([path, value]) => {
      const entry = readEntry(value);
      return entry ? [[path, entry] as const] : [];
    }),
  );
}

/** Keeps the entries that were used last. */
export function serializeKeyIdeasCache(cache: ReadonlyMap<string, KeyIdeasEntry>): string {
  const entries = [...cache]
    .sort(([path, { at }], [otherPath, other]) => other.at - at || (path < otherPath ? -1 : 1))
    .slice(0, RECALL_LIMITS.CACHE_MAX_ENTRIES);
  return JSON.stringify({ version: VERSION, entries: Object.fromEntries(entries) }, null, 1);
}

function readEntry(value: unknown): KeyIdeasEntry | null {
  const { hash, ideas, question, source, at } = recordOf(value);
  if (typeof hash !== 'string' || !Array.isArray(ideas)) return null;
  if (source !== 'llm' && source !== 'heuristic') return null;
  const kept = ideas.filter(isKeyIdea).map(({ id, idea, passage }) => ({ id, idea, passage }));
  if (kept.length === 0) return null;
  return {
    hash,
    source,
    ideas: kept,
    question: typeof question === 'string' ? question : null,
    at: typeof at === 'number' ? at : 0,
  };
}

function isKeyIdea(value: unknown): value is KeyIdea {
  return (
    isRecord(value) &&
    [value.id, value.idea, value.passage].every((member) => typeof member === 'string')
  );
}
