// Every text of the vault for the page's own index. The texts never pass through this process.

import { appendFile, rm, writeFile } from 'node:fs/promises';
import { atomicTempName } from '../files/atomic-write.ts';
import { userDataPath } from '../user-data.ts';
import type { CataloguedNote } from './catalogue.ts';
import { askInPortions, askVaultWorker } from './worker-client.ts';

/** Path of a file with an `IndexScan` as JSON. A sweep removes it should nobody else do so. */
export async function writeIndexScan(
  root: string,
  notes: readonly CataloguedNote[],
  { mostCharacters, truncated }: { mostCharacters: number; truncated: boolean },
): Promise<string> {
  const file = userDataPath(atomicTempName('index-scan.json'));
  const head = `{"truncated":${truncated},"notes":[`;
  try {
    await writeFile(file, head, { mode: 0o600 });
    const wanted = notes.map(({ path, mtime }) => ({ path, mtime: Math.round(mtime) }));
    const portions = askInPortions(wanted, (some) =>
      askVaultWorker('writeTexts', [file, head.length, root, some, mostCharacters]),
    );
    for await (const _written of portions);
    await appendFile(file, ']}');
    return file;
  } catch (error) {
    await rm(file, { force: true });
    throw error;
  }
}
