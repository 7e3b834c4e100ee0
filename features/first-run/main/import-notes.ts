// Brings the notes of another folder into a new universe. Only a folder that the user picked during
// this run is ever looked at, whatever path a page sends.

import { readFile, stat } from 'node:fs/promises';
import { basename, isAbsolute, join, parse, resolve } from 'node:path';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { pushToAll } from '#base/main/ipc/main-window.ts';
import { createThread, type ThreadModule } from '#base/main/thread.ts';
import type { InterviewResult } from '#contract/channels/universe.ts';
import { pickerLabels } from '#features/universes/main/picker-labels.ts';
import type { Shell } from '#shell/types.ts';
import type { WriteContext } from '#vault/common/registry/write-context.ts';
import type { WriteRegistry } from '#vault/main/registry/index.ts';
import { canonicalVaultKey } from '#vault/main/universe/vault-root.ts';
import { createFileFinder } from './linked-files.ts';

const PICKED_IMPORT_TTL_MS = 2 * 60 * 60_000;

/** Names tried for one note: its own, then `a (2).md` and so on. */
const MAX_NAMES = 20;
/** What the history of changes can hold in one piece. */
const MOST_BYTES = 500 * 1024 * 1024;

/** Notes written side by side. */
const BATCH = 32;
const BATCH_BYTES = 16 * 1024 * 1024;

const INVENTORY: ThreadModule<typeof import('./inventory.ts')> = new URL(
  './inventory.ts',
  import.meta.url,
);
const walker = createThread({ patience: 1000 });

/** When each folder was picked, by its canonical key. */
const picked = new Map<string, number>();

export function registerImportHandlers(shell: Pick<Shell, 'pickPaths'>): void {
  handleTyped('universe:pickImportFolder', async ({ window }, hint) => {
    const labels = pickerLabels('import', hint);
    const [folder] = await shell.pickPaths({ kind: 'folder', ...labels }, window);
    if (folder === undefined) return null;
    const path = resolve(folder);
    rememberPickedImport(path);
    return { path, name: basename(path) };
  });

  handleTyped('universe:inspectImportFolder', async (_event, path) => {
    if (!isPickedImport(path)) return { count: 0, truncated: false };
    const { files, truncated } = await walker.ask(INVENTORY, 'listMarkdownFiles', [resolve(path)]);
    return { count: files.length, truncated };
  });
}

export function rememberPickedImport(path: string, now = Date.now()): void {
  picked.set(canonicalVaultKey(path), now);
}

export function isPickedImport(path: unknown, now = Date.now()): path is string {
  if (typeof path !== 'string' || !isAbsolute(path)) return false;
  const at = picked.get(canonicalVaultKey(path));
  return at !== undefined && now - at <= PICKED_IMPORT_TTL_MS;
}

export type Imported = Pick<
  InterviewResult,
  'imported' | 'importErrors' | 'importTruncated' | 'importedFiles' | 'importLeft'
>;

interface ImportOptions {
  /** Some of it came already, and stays as it is by now. */
  isResumed?: boolean;
  /** The last note that surely came. */
  last?: string | undefined;
  /** Hears from time to time of the last note that was dealt with. */
  onCopied?(last: string): void;
}

/**
 * Copies each note byte for byte into `folder`, and replaces none; what the notes show or link comes to
 * the same place beside them. The pick is used up with it.
 */
export async function importNotes(
  registry: WriteRegistry,
  { path, folder }: { path: string; folder: string },
  context: WriteContext,
  { isResumed = false, last, onCopied }: ImportOptions = {},
): Promise<Imported> {
  const { files, truncated } = await walker.ask(INVENTORY, 'listMarkdownFiles', [path]);
  const linkedIn = createFileFinder(await walker.ask(INVENTORY, 'listOtherFiles', [path]));
  const linked = new Set<string>();
  const left: string[] = [];
  const leave = (file: string, error: unknown) => {
    console.warn('[import] a file was not copied:', error);
    left.push(file);
  };
  const came = new Set(last === undefined ? [] : files.slice(0, files.indexOf(last) + 1));
  async function copy(wanted: readonly string[], tries: number, onRead?: (file: Read) => void) {
    for await (const all of readInBatches(path, wanted, leave)) {
      const batch: Read[] = [];
      for (const one of all) {
        const isThere =
          came.has(one.file) ||
          (isResumed && (await isCopied(`${registry.root}/${folder}/${one.file}`, one, tries)));
        if (isThere) onRead?.(one);
        else batch.push(one);
      }
      if (batch.length === 0) continue;
      const copies = batch.map(({ file, content }) => ({ path: `${folder}/${file}`, content }));
      const results = await registry
        .createAll(copies, context, { raw: true, tries })
        .catch((reason) => copies.map(() => ({ status: 'rejected' as const, reason })));
      for (const [at, result] of results.entries()) {
        if (result.status === 'fulfilled') onRead?.(batch[at]!);
        else leave(batch[at]!.file, result.reason);
      }
      // What failed is tried once more, should this be cut off.
      if (onRead && left.length === 0) onCopied?.(batch.at(-1)!.file);
    }
  }
  let done = 0;
  await copy(files, MAX_NAMES, ({ file, content }) => {
    for (const one of linkedIn(file, content.toString())) linked.add(one);
    if (++done % BATCH === 0) {
      pushToAll('universe:importProgress', { done, total: files.length });
    }
  });
  const importErrors = left.length;
  await copy([...linked], 1);
  picked.delete(canonicalVaultKey(path));
  return {
    imported: files.length - importErrors,
    importErrors,
    importTruncated: truncated,
    importedFiles: linked.size - (left.length - importErrors),
    importLeft: left,
  };
}

/** Under its own name or a numbered one. */
async function isCopied(path: string, { content }: Read, tries: number): Promise<boolean> {
  const { dir, name, ext } = parse(path);
  for (let number = 1; number <= tries; number++) {
    const numbered = number === 1 ? path : join(dir, `${name} (${number})${ext}`);
    const found = await readFile(numbered).catch(() => undefined);
    if (!found) return false;
    if (found.equals(content)) return true;
  }
  return false;
}

interface Read {
  file: string;
  content: Buffer;
}

/** As many at a time as memory holds with ease. */
async function* readInBatches(
  folder: string,
  files: readonly string[],
  onFailure: (file: string, error: unknown) => void,
): AsyncGenerator<Read[]> {
  let batch: Read[] = [];
  let bytes = 0;
  for (const file of files) {
    try {
      if ((await stat(join(folder, file))).size > MOST_BYTES) throw new Error('too large');
      const content = await readFile(join(folder, file));
      batch.push({ file, content });
      bytes += content.length;
    } catch (error) {
      onFailure(file, error);
    }
    if (batch.length < BATCH && bytes < BATCH_BYTES) continue;
    yield batch;
    batch = [];
    bytes = 0;
  }
  yield batch;
}
