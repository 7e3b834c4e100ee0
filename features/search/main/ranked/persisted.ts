// The index of the ranked search between two runs: one JSON file for each vault. It is written and read
// note by note, since a large vault makes a text too long for one piece.

import { parseRecord } from '#base/common/parse-json.ts';
import { isRecord, type UnknownRecord } from '#base/common/records.ts';
import { userDataPath } from '#base/main/user-data.ts';
import { privatePlace } from '#vault/main/private-place.ts';
import type { IndexedNote } from './chunker.ts';
import { lastList } from './json-list.ts';
import { SEARCH_LIMITS } from './limits.ts';

const ENGINE_ID = 'kivo-search-v2';

/** Where something about a vault is kept, by its ending. */
export function indexFilePath(vaultRoot: string, ending = 'json'): string {
  return privatePlace(vaultRoot, 'sha1', (key) => userDataPath('search-index', `${key}.${ending}`));
}

/** `notes` are given as JSON. */
export async function* serializeIndex(
  vaultRoot: string,
  notes: Iterable<Uint8Array>,
  savedAt: number,
): AsyncGenerator<string | Uint8Array> {
  const { schema } = SEARCH_LIMITS;
  const head = JSON.stringify({ schema, engine: ENGINE_ID, vaultRoot, savedAt, notes: [] });
  yield head.slice(0, -']}'.length);
  let isFirst = true;
  for (const note of notes) {
    if (!isFirst) yield ',';
    isFirst = false;
    yield note;
  }
  yield ']}';
}

/**
 * The notes of an index file, one at a time; undefined when it is of no use. A note that is damaged is
 * left out.
 */
export function parsePersisted(
  bytes: Buffer,
  vaultRoot: string,
): Iterable<IndexedNote> | undefined {
  const opening = bytes.indexOf('"notes":[');
  const head = parseRecord(`${bytes.toString('utf8', 0, opening)}"notes":[]}`);
  const isOurs = head?.schema === SEARCH_LIMITS.schema && head.engine === ENGINE_ID;
  if (opening === -1 || !isOurs || head.vaultRoot !== vaultRoot) return undefined;
  const places = lastList(bytes, 'notes');
  return places && notesAt(bytes, places);
}

function* notesAt(
  bytes: Buffer,
  places: readonly (readonly [number, number])[],
): Generator<IndexedNote> {
  for (const [from, to] of places) {
    const note = parseRecord(bytes.toString('utf8', from, to));
    if (note && isNote(note)) yield note;
  }
}

function isNote(value: UnknownRecord): value is UnknownRecord & IndexedNote {
  const { path, title, mtime, provenance, chunks } = value;
  return (
    [path, title].every(isText) &&
    typeof mtime === 'number' &&
    [value.aliases, value.tags, value.links].every(isTextList) &&
    isRecord(provenance) &&
    [provenance.origin, provenance.role].every(isText) &&
    Array.isArray(chunks) &&
    chunks.length > 0 &&
    chunks.every(isChunk)
  );
}

function isChunk(value: unknown): boolean {
  if (!isRecord(value)) return false;
  const { ord, trail, also, text } = value;
  return (
    typeof ord === 'number' &&
    isTextList(trail) &&
    (also === undefined || isTextList(also)) &&
    isText(text)
  );
}

const isText = (value: unknown) => typeof value === 'string';
const isTextList = (value: unknown) => Array.isArray(value) && value.every(isText);
