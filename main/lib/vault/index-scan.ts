// Every text of the vault for the page's own index. The texts never pass through this process.

import { appendFile, writeFile } from 'node:fs/promises';
import type { CataloguedNote } from './catalogued-note.ts';
import { askInPortions, askVaultWorker } from './worker-client.ts';

export interface IndexScanOptions {
  mostCharacters: number;
  /** What the index says of the notes, in place of their texts. */
  asEntries: boolean;
  truncated: boolean;
}

/** Writes an `IndexScan` as JSON. */
export async function writeIndexScan(
  file: string,
  root: string,
  notes: readonly CataloguedNote[],
  { mostCharacters, asEntries, truncated }: IndexScanOptions,
): Promise<void> {
  const list = asEntries ? '"notes":[],"entries":[' : '"notes":[';
  const head = `{"truncated":${truncated},${list}`;
  await writeFile(file, head, { mode: 0o600 });
  const wanted = notes.map(({ path, mtime }) => ({ path, mtime: Math.round(mtime) }));
  const portions = askInPortions(wanted, (some) =>
    askVaultWorker('writeTexts', [file, head.length, root, some, { mostCharacters, asEntries }]),
  );
  for await (const _written of portions);
  await appendFile(file, ']}');
}
