// A universe bears a mark until all notes were brought into it. One that still has it was cut off, or its
// disk was full. What is missing can be brought when this computer knows from where: a vault that came from
// elsewhere never says which folders are read.

import { readFile } from 'node:fs/promises';
import { parseRecord } from '#base/common/parse-json.ts';
import { isRecord, recordOf, textOf } from '#base/common/records.ts';
import { isMissingPath } from '#base/main/ipc/errors.ts';
import { createStateFile } from '#base/main/state-file.ts';
import type { StarterNote } from '#contract/channels/universe.ts';
import { systemWriteContext, type WriteContext } from '#vault/common/registry/write-context.ts';
import type { WriteRegistry } from '#vault/main/registry/index.ts';
import { safeVaultPath } from '#vault/main/safe-path.ts';
import { universeKey } from '#vault/main/universe/markers.ts';
import type { ImportProgress } from './import-notes.ts';

const MARK = '.orvane/import.json';

/** What has yet to come into a universe, the last thing being its welcome. */
export interface Contents {
  source: { path: string; folder: string } | undefined;
  notes: StarterNote[];
  welcome: (StarterNote & { report: unknown }) | undefined;
}

export interface CutImport extends Contents, ImportProgress {
  source: { path: string; folder: string };
}

const file = createStateFile('imports.json', (stored) =>
  isRecord(stored) ? (stored as Record<string, CutImport>) : undefined,
);

export async function markImport(
  registry: WriteRegistry,
  cut: CutImport,
  context: WriteContext,
): Promise<void> {
  keep(registry.root, cut);
  const mark = { version: 1, source: cut.source.path };
  await registry.write(MARK, `${JSON.stringify(mark, null, 2)}\n`, context);
}

/** Never throws: what is not noted is looked for when the import goes on. */
export function markProgress(root: string, progress: ImportProgress): void {
  try {
    const cut = knownImports()[universeKey(root)];
    if (cut) keep(root, { ...cut, ...progress });
  } catch (error) {
    console.warn('[import] how far it came was not noted:', error);
  }
}

/** All is there, or the user does without the rest. */
export async function unmarkImport(registry: WriteRegistry): Promise<void> {
  const context = { ...systemWriteContext('import', [MARK]), confirmed: true };
  if ((await readMark(registry.root)) !== undefined) await registry.removeForGood(MARK, context);
  keep(registry.root, undefined);
}

/** Undefined when no import was cut off; without `cut` this computer knows nothing of it. */
export async function findCutImport(
  root: string,
): Promise<{ source: string; cut: CutImport | undefined } | undefined> {
  const mark = await readMark(root);
  if (mark === undefined) return undefined;
  const cut = knownImports()[universeKey(root)];
  return { source: cut?.source.path ?? textOf(recordOf(parseRecord(mark)).source), cut };
}

async function readMark(root: string): Promise<string | undefined> {
  try {
    return await readFile(safeVaultPath(root, MARK), 'utf8');
  } catch (error) {
    if (!isMissingPath(error)) throw error;
    return undefined;
  }
}

function knownImports(): Record<string, CutImport> {
  return file.read() ?? {};
}

function keep(root: string, cut: CutImport | undefined): void {
  const { [universeKey(root)]: _, ...others } = knownImports();
  file.write(cut ? { ...others, [universeKey(root)]: cut } : others);
}
