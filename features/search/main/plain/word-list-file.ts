// The word list between two runs: a file in the user data folder.

import { mkdir, readFile } from 'node:fs/promises';
import { dirname } from 'node:path';
import { deserialize, serialize } from 'node:v8';
import { crc32 } from 'node:zlib';
import { atomicWriteText } from '#base/main/atomic-write.ts';
import type { SavedWordList } from './word-list.ts';

/** Raised whenever the same text gives other words. */
const VERSION = 7;
const CHECK = Uint32Array.BYTES_PER_ELEMENT;

/** Undefined when there is no file yet, or none that can be used: the notes are read again. */
export async function readWordList(file: string): Promise<SavedWordList | undefined> {
  try {
    const bytes = await readFile(file);
    const content = bytes.subarray(CHECK);
    if (crc32(content) !== bytes.readUInt32LE()) return undefined;
    const { version, list } = deserialize(content) as { version: number; list: SavedWordList };
    return version === VERSION ? list : undefined;
  } catch {
    return undefined;
  }
}

export async function writeWordList(file: string, list: SavedWordList): Promise<void> {
  const content = serialize({ version: VERSION, list });
  const check = Buffer.alloc(CHECK);
  check.writeUInt32LE(crc32(content));
  await mkdir(dirname(file), { recursive: true });
  await atomicWriteText(file, piecesOf(check, content));
}

async function* piecesOf(...pieces: Uint8Array[]): AsyncGenerator<Uint8Array> {
  yield* pieces;
}
