// The catalogue between two starts: a file in the user data folder.

import { readFileSync } from 'node:fs';
import { mkdir, open } from 'node:fs/promises';
import { dirname } from 'node:path';
import { crc32 } from 'node:zlib';
import { atomicWriteText } from '#base/main/atomic-write.ts';
import { createPacer } from '#base/main/slices.ts';
import { userDataPath } from '#base/main/user-data.ts';
import { privatePlace } from '../private-place.ts';
import { bytesIn, type CataloguedNote } from './catalogued-note.ts';
import { joinPaths, splitPaths } from './paths-list.ts';

/** Raised whenever the same text gives other facts. */
const VERSION = 5;
const NUMBER = Float64Array.BYTES_PER_ELEMENT;
/** At the start: version, number of notes, bytes of their paths. At the end: a checksum. */
const HEAD = 3 * NUMBER;
/** Time, size, whether it is a link, bytes of its facts. */
const ROW = 4;
/** Notes written, or bytes checked, in one piece: a moment's work. */
const PIECE_SIZE = 500;
const CHECKED_BYTES = 500_000;

/** None when there is no file yet, or none that can be used: the notes are read again. */
export async function readCatalogueStore(root: string): Promise<CataloguedNote[]> {
  const pacer = createPacer();
  const bytes = await readShared(storePath(root)).catch(() => undefined);
  if (!bytes || bytes.byteLength < HEAD + NUMBER) return [];
  const content = Buffer.from(bytes);
  const rest = content.subarray(0, -NUMBER);
  const [version, count = 0, pathBytes = 0] = numbersIn(rest, 0, HEAD);
  const [check] = numbersIn(content, rest.length, content.length);
  if (version !== VERSION || check !== (await checksum(rest, pacer))) return [];

  const pathsFrom = HEAD + count * ROW * NUMBER;
  const rows = numbersIn(rest, HEAD, pathsFrom);
  const paths = splitPaths(rest.toString('utf8', pathsFrom, pathsFrom + pathBytes));
  const notes: CataloguedNote[] = [];
  let to = pathsFrom + pathBytes;
  for (const [index, path] of paths.entries()) {
    if (pacer.isDue()) await pacer.rest();
    const row = ROW * index;
    const [mtime, size, isLink] = [rows[row]!, rows[row + 1]!, rows[row + 2] === 1];
    const from = to;
    to += rows[row + 3]!;
    notes.push({ path, mtime, size, isLink, facts: { bytes, from, to } });
  }
  return notes;
}

/** True when the vault held notes when Orvane last closed it. Reads the whole file: not for every start. */
export function hadNotes(root: string): boolean {
  try {
    const [, count = 0] = numbersIn(readFileSync(storePath(root)), 0, HEAD);
    return count > 0;
  } catch {
    return false;
  }
}

async function readShared(path: string): Promise<SharedArrayBuffer> {
  const file = await open(path);
  try {
    const bytes = new SharedArrayBuffer((await file.stat()).size);
    const { bytesRead } = await file.read(Buffer.from(bytes), 0, bytes.byteLength, 0);
    if (bytesRead < bytes.byteLength) throw new Error('incomplete');
    return bytes;
  } finally {
    await file.close();
  }
}

async function checksum(bytes: Buffer, pacer: ReturnType<typeof createPacer>): Promise<number> {
  let check = 0;
  for (let from = 0; from < bytes.length; from += CHECKED_BYTES) {
    check = crc32(bytes.subarray(from, from + CHECKED_BYTES), check);
    if (pacer.isDue()) await pacer.rest();
  }
  return check;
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
  const rows = notes.map(({ mtime, size, isLink, facts: { from, to } }) => {
    return [mtime, size, Number(isLink), to - from];
  });
  yield checked(bytesOf(rows.flat()));
  yield checked(paths);
  for (let from = 0; from < notes.length; from += PIECE_SIZE) {
    const piece = notes.slice(from, from + PIECE_SIZE).map(({ facts }) => bytesIn(facts));
    yield checked(Buffer.concat(piece));
  }
  yield bytesOf([check]);
}

function bytesOf(numbers: readonly number[]): Uint8Array {
  return new Uint8Array(Float64Array.from(numbers).buffer);
}

function numbersIn(bytes: Buffer, from: number, to: number): Float64Array {
  return new Float64Array(new Uint8Array(bytes.subarray(from, to)).buffer); // copied: aligned
}

function storePath(root: string): string {
  return privatePlace(root, 'sha1', (key) => userDataPath('catalogues', key));
}
