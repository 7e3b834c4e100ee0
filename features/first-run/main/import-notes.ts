// Brings the notes of another folder into a new universe. Only a folder that the user picked during
// this run is ever looked at, whatever path a page sends.

import { readFile, stat, utimes } from 'node:fs/promises';
import { basename, isAbsolute, join, parse, resolve } from 'node:path';
import { toIpcError } from '#base/main/ipc/errors.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { pushToAll } from '#base/main/ipc/main-window.ts';
import { createThread, type ThreadModule } from '#base/main/thread.ts';
import type { InterviewResult } from '#contract/channels/universe.ts';
import { pickerLabels } from '#features/universes/main/picker-labels.ts';
import type { Shell } from '#shell/types.ts';
import { isMd } from '#vault/common/paths/entries.ts';
import type { WriteContext } from '#vault/common/registry/write-context.ts';
import type { WriteRegistry } from '#vault/main/registry/index.ts';
import { safeVaultPath } from '#vault/main/safe-path.ts';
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

/** How far an import came: to `last`, without what is `left` before it. The notes come first. */
export interface ImportProgress {
  last?: string | undefined;
  left?: readonly string[] | undefined;
}

interface ImportOptions extends ImportProgress {
  /** Some of it came already, and stays as it is by now. */
  isResumed?: boolean;
  onProgress?(progress: ImportProgress): void;
}

/**
 * Copies each note byte for byte and as old as it is into `folder`, and replaces none; what the notes show
 * or link comes to the same place beside them. A full disk ends it. The pick is used up with it.
 */
export async function importNotes(
  registry: WriteRegistry,
  { path, folder }: { path: string; folder: string },
  context: WriteContext,
  { isResumed = false, last, left: leftBefore = [], onProgress }: ImportOptions = {},
): Promise<Imported & { isDiskFull: boolean }> {
  const { files, truncated } = await walker.ask(INVENTORY, 'listMarkdownFiles', [path]);
  const linkedIn = createFileFinder(await walker.ask(INVENTORY, 'listOtherFiles', [path]));
  const linked = new Set<string>();
  const left: string[] = [];
  let isDiskFull = false;
  const leave = (file: string, error: unknown) => {
    console.warn('[import] a file was not copied:', error);
    left.push(file);
    isDiskFull ||= toIpcError(error).code === 'DISK_FULL';
  };
  /** Those of the list that an earlier try has been through. */
  const passedOf = (wanted: readonly string[]) =>
    new Set(last === undefined ? [] : wanted.slice(0, wanted.indexOf(last) + 1));

  async function copy(
    wanted: readonly string[],
    passed: ReadonlySet<string>,
    tries: number,
    onThere: (file: Read) => void,
  ): Promise<void> {
    const came = passed.difference(new Set(leftBefore));
    for await (const all of readInBatches(path, wanted, leave)) {
      const batch: Read[] = [];
      for (const one of all) {
        const target = `${registry.root}/${folder}/${one.file}`;
        const isKnown = came.has(one.file);
        const copied = isResumed && !isKnown ? await findCopy(target, one, tries) : undefined;
        if (copied !== undefined) await keepTime(copied, one);
        if (isKnown || copied !== undefined) onThere(one);
        else batch.push(one);
      }
      const copies = batch.map(({ file, content }) => ({ path: `${folder}/${file}`, content }));
      const results = await registry
        .createAll(copies, context, { raw: true, tries })
        .catch((reason) => copies.map(() => ({ status: 'rejected' as const, reason })));
      for (const [at, result] of results.entries()) {
        const one = batch[at]!;
        if (result.status === 'fulfilled') {
          await keepTime(safeVaultPath(registry.root, result.value.path), one);
          onThere(one);
        } else leave(one.file, result.reason);
      }
      const reached = all.at(-1)?.file;
      if (reached !== undefined && !passed.has(reached)) onProgress?.({ last: reached, left });
      if (isDiskFull) return;
    }
  }
  let done = 0;
  const areNotesPassed = last !== undefined && !isMd(last);
  await copy(
    files,
    areNotesPassed ? new Set(files) : passedOf(files),
    MAX_NAMES,
    ({ file, content }) => {
      for (const one of linkedIn(file, content.toString())) linked.add(one);
      if (++done % BATCH === 0) {
        pushToAll('universe:importProgress', { done, total: files.length });
      }
    },
  );
  let importedFiles = 0;
  if (!isDiskFull) await copy([...linked], passedOf([...linked]), 1, () => importedFiles++);
  picked.delete(canonicalVaultKey(path));
  return {
    imported: done,
    importErrors: files.length - done,
    importTruncated: truncated,
    importedFiles,
    importLeft: left,
    isDiskFull,
  };
}

/** Under its own name or a numbered one. */
async function findCopy(
  path: string,
  { content }: Read,
  tries: number,
): Promise<string | undefined> {
  const { dir, name, ext } = parse(path);
  for (let number = 1; number <= tries; number++) {
    const numbered = number === 1 ? path : join(dir, `${name} (${number})${ext}`);
    const found = await readFile(numbered).catch(() => undefined);
    if (!found) return undefined;
    if (found.equals(content)) return numbered;
  }
  return undefined;
}

/** What lately happened in a vault is told by the times of its files. Some disks take none. */
async function keepTime(copy: string, { changedAt }: Read): Promise<void> {
  await utimes(copy, changedAt, changedAt).catch(() => {});
}

interface Read {
  file: string;
  content: Buffer;
  changedAt: Date;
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
      const { size, mtime: changedAt } = await stat(join(folder, file));
      if (size > MOST_BYTES) throw new Error('too large');
      const content = await readFile(join(folder, file));
      batch.push({ file, content, changedAt });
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
