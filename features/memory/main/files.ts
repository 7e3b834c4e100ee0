// Small files of the assistant's memory: read as they lie in the vault, written on its one road.

import { readdir, readFile } from 'node:fs/promises';
import { parseRecord } from '#base/common/parse-json.ts';
import { reportDamaged } from '#base/main/damaged-files.ts';
import { isMissingPath, isPathDenied } from '#base/main/ipc/errors.ts';
import { systemWriteContext } from '#vault/common/registry/write-context.ts';
import { currentWriteContext } from '#vault/main/registry/call-context.ts';
import { getWriteRegistry } from '#vault/main/registry/index.ts';
import { safeVaultPath } from '#vault/main/safe-path.ts';
import { textsOf } from '../common/stored-values.ts';

/** Undefined when there is none. Any other failure is thrown: it must not pass for an empty file. */
export async function readText(root: string, path: string): Promise<string | undefined> {
  try {
    const text = await readFile(safeVaultPath(root, path), 'utf8');
    if (isDamagedJson(path, text)) reportDamaged(path);
    return text;
  } catch (error) {
    if (!isMissingPath(error)) throw error;
    return undefined;
  }
}

/** What `parse` makes of the JSON files of a folder, by name; those of no use are passed over. */
export async function readFolder<File>(
  root: string,
  folder: string,
  parse: (raw: string) => File | null,
): Promise<File[]> {
  const list = async () => readdir(safeVaultPath(root, folder));
  const names = await list().catch(unlessDenied<string[]>([]));
  const files = names
    .filter((name) => name.endsWith('.json'))
    .sort()
    .map(async (name) => parse((await readText(root, `${folder}/${name}`)) ?? ''));
  const read = await Promise.allSettled(files);
  return read.flatMap((file) => (file.status === 'fulfilled' && file.value ? [file.value] : []));
}

/** The last `most` texts of a file that lists what the user refused. */
export async function readRejected(root: string, path: string, most: number): Promise<string[]> {
  const stored = parseRecord((await readText(root, path)) ?? '');
  return textsOf(stored?.rejected).slice(-most);
}

/** For readers to whom a file that cannot be read is an empty one. Never for those who write it. */
export function unlessDenied<Value>(otherwise: Value) {
  return (error: unknown): Value => {
    if (isPathDenied(error)) throw error;
    return otherwise;
  };
}

/** In the name of the call that is being served. */
export async function writeText(root: string, path: string, text: string): Promise<void> {
  await getWriteRegistry(root).write(path, text, currentWriteContext());
}

/** For what people write in, too: read and written in one turn. `change` gets an empty text for no file. */
export async function changeText(
  root: string,
  path: string,
  change: (text: string) => string,
): Promise<void> {
  await getWriteRegistry(root).update(path, change, currentWriteContext(), { create: true });
}

/** A damaged file that stands there is kept beside it. */
export async function writeJson(root: string, path: string, value: object): Promise<void> {
  if (isDamagedJson(path, (await readText(root, path)) ?? '')) await setAside(root, path);
  await writeText(root, path, jsonText(value));
}

/** The only copy of what it holds: it is kept for good. */
async function setAside(root: string, path: string): Promise<void> {
  const isTaken = (await readText(root, `${path}.bad`)) !== undefined;
  const place = isTaken ? `${path}.bad-${Date.now()}` : `${path}.bad`;
  const context = systemWriteContext('memory-recovery', [path, place]);
  await getWriteRegistry(root).rename(path, place, context);
}

function isDamagedJson(path: string, text: string): boolean {
  return path.endsWith('.json') && text.trim() !== '' && !parseRecord(text);
}

export function jsonText(value: object): string {
  return `${JSON.stringify(value, null, 2)}\n`;
}
