// Writes the texts of many notes as JSON: too much for the main process to hold and to send.

import { appendFileSync, statSync } from 'node:fs';
import { buildNoteIndexEntry } from '../../../common/notes/index-entry.ts';
import { isIndexInfra } from '../../../common/paths/index-infra.ts';
import type { IndexScanOptions } from './index-scan.ts';
import { readText } from './read-text.ts';

export interface WantedText {
  path: string;
  /** Whole milliseconds. */
  mtime: number;
}

/**
 * Appends notes to the open list that begins `start` bytes into `file`; those that cannot be read
 * are left out. Texts are cut to their first `mostCharacters`.
 */
export function writeTexts(
  file: string,
  start: number,
  root: string,
  notes: readonly WantedText[],
  { mostCharacters, asEntries }: Pick<IndexScanOptions, 'mostCharacters' | 'asEntries'>,
): void {
  const wanted = asEntries ? notes.filter(({ path }) => !isIndexInfra(path)) : notes;
  const items = wanted.flatMap(({ path, mtime }) => {
    const content = readText(`${root}/${path}`)?.slice(0, mostCharacters);
    if (content === undefined) return [];
    return [asEntries ? buildNoteIndexEntry(path, content, mtime) : { path, mtime, content }];
  });
  const text = items.map((item) => JSON.stringify(item)).join(',');
  if (text !== '') appendFileSync(file, statSync(file).size === start ? text : `,${text}`);
}
