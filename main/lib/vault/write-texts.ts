// Writes the texts of many notes as JSON: too much for the main process to hold and to send.

import { appendFileSync, statSync } from 'node:fs';
import type { IndexScan } from '../../../common/channels/vault.ts';
import { readText } from './read-text.ts';

export interface WantedText {
  path: string;
  /** Whole milliseconds. */
  mtime: number;
}

/**
 * Appends notes to the open list that begins `start` bytes into `file`; those that cannot be read
 * are left out. Texts are cut to their first `most` characters.
 */
export function writeTexts(
  file: string,
  start: number,
  root: string,
  notes: readonly WantedText[],
  most: number,
): void {
  const items = notes.flatMap(({ path, mtime }): IndexScan['notes'] => {
    const content = readText(`${root}/${path}`)?.slice(0, most);
    return content === undefined ? [] : [{ path, mtime, content }];
  });
  const text = items.map((item) => JSON.stringify(item)).join(',');
  if (text !== '') appendFileSync(file, statSync(file).size === start ? text : `,${text}`);
}
