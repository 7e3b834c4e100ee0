// Every text of the vault for the page's own index. The texts never pass through this process.

import { appendFile, rm, writeFile } from 'node:fs/promises';
import { atomicTempName } from '../files/atomic-write.ts';
import { userDataPath } from '../user-data.ts';
import type { CataloguedNote } from './catalogue.ts';
import { askInPortions, askVaultWorker } from './worker-client.ts';

export interface IndexScanOptions {
  mostCharacters: number;
  /** What the index says of the notes, in place of their texts. */
  asEntries: boolean;
  truncated: boolean;
}

/** Path of a file with an `IndexScan` as JSON. A sweep removes it should nobody else do so. */
export async function writeIndexScan(
  root: string,
  notes: readonly CataloguedNote[],
  { mostCharacters, asEntries, truncated }: IndexScanOptions,
): Promise<string> {
  const file = userDataPath(atomicTempName('index-scan.json'));
  const list = asEntries ? '"notes":[],"entries":[' : '"notes":[';
  const head = `{"truncated":${truncated},${list}`;
  try {
    await writeFile(file, head, { mode: 0o600 });
    const wanted = notes.map(({ path, mtime }) => ({ path, mtime: Math.round(mtime) }));
    const portions = askInPortions(wanted, (some) =>
      askVaultWorker('writeTexts', [file, head.length, root, some, { mostCharacters, asEntries }]),
    );
    for await (const _written of portions);
    await appendFile(file, ']}');
    return file;
  } catch (error) {
    await rm(file, { force: true });
    throw error;
  }
}
