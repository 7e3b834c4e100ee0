// Files that people pick or drop may lie in the vault already: what is made of them is as private as there.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import { baseName } from '../common/paths/entries.ts';
import { getNoteIndexManifest } from './note-index/slot.ts';
import { findPrivateSource } from './private-sources.ts';

/** The path of the file that has this name and size. */
export async function findInVault(name: string, size: number): Promise<string | undefined> {
  for await (const path of sameFiles(name, size)) return path;
  return undefined;
}

/** The same, if it is private. */
export async function findPrivateFile({
  name,
  size,
}: Pick<File, 'name' | 'size'>): Promise<string | undefined> {
  for await (const path of sameFiles(name, size)) {
    if ((await findPrivateSource([path])) !== undefined) return path;
  }
  return undefined;
}

async function* sameFiles(name: string, size: number): AsyncGenerator<string> {
  const { vault } = getOrvane() ?? {};
  const { assets = [] } = (await vault?.assets?.().catch(() => undefined)) ?? {};
  const notes = Object.keys(getNoteIndexManifest()?.entries ?? {});
  const wanted = name.normalize('NFC');
  for (const path of [...notes, ...assets]) {
    if (baseName(path).normalize('NFC') !== wanted) continue;
    const file = await vault?.readBinary?.(path, 1).catch(() => undefined); // its size is enough
    if (file?.size === size) yield path;
  }
}
