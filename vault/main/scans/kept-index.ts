// The index that the page left in the vault last time. It has the summaries, which cost money, and
// mostly still says what a new look finds: then nobody need write it again.

import { readFileSync } from 'node:fs';
import { isRecord } from '#base/common/records.ts';
import type { NoteIndexEntry } from '../../common/note-index/entry.ts';
import {
  indexEntryAt,
  type NoteIndexManifest,
  withKeptSummary,
} from '../../common/note-index/model.ts';
import { INDEX_SIDECAR_PATH } from '../../common/paths/index-infra.ts';
import { safeVaultPath } from '../safe-path.ts';

const ENTRIES = '"entries":{';

/** Takes the entries of a new look in the order of the index. */
export function openKeptIndex(root: string) {
  const bytes = readIndex(root);
  const previous = readSummaries(bytes);
  const start = bytes.subarray(0, 1000).indexOf(ENTRIES) + ENTRIES.length;
  let at = start;
  let isSame = start >= ENTRIES.length;

  function compare(text: string): void {
    if (!isSame) return;
    const expected = Buffer.from(text);
    isSame = bytes.subarray(at, at + expected.length).equals(expected);
    at += expected.length;
  }

  return {
    /** With the summaries that still hold. */
    complete(entries: readonly NoteIndexEntry[]): NoteIndexEntry[] {
      const completed = previous
        ? entries.map((entry) => withKeptSummary(entry, indexEntryAt(previous, entry.path)))
        : [...entries];
      for (const entry of isSame ? completed : []) {
        const separator = at === start ? '' : ',';
        compare(`${separator}${JSON.stringify(entry.path)}:${JSON.stringify(entry)}`);
      }
      return completed;
    },
    /** Whether it says just what has been found, and nothing else. */
    isCurrent(): boolean {
      compare('}}');
      return isSame && at === bytes.length;
    },
  };
}

/** Null for an index without summaries, which has nothing to give; most of them are large. */
function readSummaries(bytes: Buffer): NoteIndexManifest | null {
  if (!bytes.includes('"summary"')) return null;
  try {
    const value: unknown = JSON.parse(bytes.toString());
    return isRecord(value) && isRecord(value.entries) ? (value as never) : null;
  } catch {
    return null;
  }
}

function readIndex(root: string): Buffer {
  try {
    return readFileSync(safeVaultPath(root, INDEX_SIDECAR_PATH));
  } catch {
    return Buffer.alloc(0);
  }
}
