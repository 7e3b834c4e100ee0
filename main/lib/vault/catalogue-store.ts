// The catalogue between two starts: a file in the user data folder.

import { createHash } from 'node:crypto';
import { mkdir, readFile } from 'node:fs/promises';
import { dirname } from 'node:path';
import { crc32 } from 'node:zlib';
import { atomicWriteText } from '../files/atomic-write.ts';
import { userDataPath } from '../user-data.ts';
import type { CataloguedNote } from './catalogue.ts';
import { joinPaths, splitPaths } from './paths-list.ts';

/** Raised whenever the same text gives other facts. */
const VERSION = 1;
const NUMBER = Float64Array.BYTES_PER_ELEMENT;
/** At the start: version, number of notes, bytes of their paths. At the end: a checksum. */
const HEAD = 3 * NUMBER;
/** Time, size, whether it is a link, bytes of its facts. */
const ROW = 4;
/** Notes written in one piece: a moment's work. */
const PIECE_SIZE = 500;

/** None when there is no file yet, or none that can be used: the notes are read again. */
export async function readCatalogueStore(root: string): Promise<CataloguedNote[]> {
  const content = await readFile(storePath(root)).catch(() => Buffer.alloc(0));
  if (content.length < HEAD + NUMBER) return [];
  const rest = content.subarray(0, -NUMBER);
  const [version, count = 0, pathBytes = 0] = numbersIn(rest, 0, HEAD);
  if (version !== VERSION || numbersIn(content, rest.length, content.length)[0] !== crc32(rest)) {
    return [];
  }
  const pathsFrom = HEAD + count * ROW * NUMBER;
  const rows = numbersIn(rest, HEAD, pathsFrom);
  const paths = splitPaths(rest.toString('utf8', pathsFrom, pathsFrom + pathBytes));
  let from = pathsFrom + pathBytes;
  return paths.map((path, index) => {
    const at = ROW * index;
    const facts = rest.subarray(from, (from += rows[at + 3]!));
    return { path, mtime: rows[at]!, size: rows[at + 1]!, isLink: rows[at + 2] === 1, facts };
  });
}

/** Never fails: without the file the next start reads every note. */
export async function writeCatalogueStore(
  root: string,
  notes: readonly CataloguedNote[],
): Promise<void> {
  try {
    const path = storePath(root);
    await mkdir(dirname(path), { recursive: true });
    await atomicWriteText(path, storePieces(notes));
  } catch (error) {
    console.warn('[orvane] the catalogue was not kept:', (error as Error).message);
  }
}

async function* storePieces(notes: readonly CataloguedNote[]): AsyncGenerator<Uint8Array> {
  let check = 0;
  const checked = (piece: Uint8Array) => {
    check = crc32(piece, check);
    return piece;
  };
  const paths = Buffer.from(joinPaths(notes.map(({ path }) => path)));
  yield checked(bytesOf([VERSION, notes.length, paths.length]));
  const rows = notes.map((note) => [note.mtime, note.size, Number(note.isLink), note.facts.length]);
  yield checked(bytesOf(rows.flat()));
  yield checked(paths);
  for (let from = 0; from < notes.length; from += PIECE_SIZE) {
    yield checked(Buffer.concat(notes.slice(from, from + PIECE_SIZE).map(({ facts }) => facts)));
  }
  yield bytesOf([check]);
}

function bytesOf(numbers: readonly number[]): Uint8Array {
  return new Uint8Array(Float64Array.from(numbers).buffer);
}

function numbersIn(bytes: Buffer, from: number, to: number): Float64Array {
  return new Float64Array(new Uint8Array(bytes.subarray(from, to)).buffer);
}

function storePath(root: string): string {
  const key = createHash('sha1').update(root).digest('hex').slice(0, 16);
  return userDataPath('catalogues', key);
}
