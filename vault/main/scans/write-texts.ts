// Writes the texts of many notes as JSON: too much for the main process to hold and to send.

import { appendFileSync } from 'node:fs';
import { buildNoteIndexEntry } from '../../common/note-index/entry.ts';
import { isIndexInfra } from '../../common/paths/index-infra.ts';
import { readText } from '../catalogue/read-text.ts';
import type { IndexScanOptions } from './index-scan.ts';

export interface WantedText {
  path: string;
  /** Whole milliseconds. */
  mtime: number;
}

/**
 * Appends a list of notes to `file` and gives its length in bytes; those that cannot be read are left
 * out. Texts are cut to their first `mostCharacters`.
 */
export function writeTexts(
  file: string,
  root: string,
  notes: readonly WantedText[],
  { mostCharacters, asEntries }: Pick<IndexScanOptions, 'mostCharacters' | 'asEntries'>,
): number {
  const wanted = asEntries ? notes.filter(({ path }) => !isIndexInfra(path)) : notes;
  const items = wanted.flatMap(({ path, mtime }) => {
    const content = readText(`${root}/${path}`)?.slice(0, mostCharacters);
    if (content === undefined) return [];
    return [asEntries ? buildNoteIndexEntry(path, content, mtime) : { path, mtime, content }];
  });
  const list = Buffer.from(JSON.stringify(items));
  appendFileSync(file, list);
  return list.length;
}
