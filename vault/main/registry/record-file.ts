// Undo records on the disk: JSON that may hold whole films in base64, read and written in pieces.

import { disk } from './disk.ts';
import { jsonPieces, type RegistrySnapshot, type SnapshotEntry, withoutData } from './snapshot.ts';

export interface Snapshots {
  before: RegistrySnapshot[];
  intended: RegistrySnapshot[];
}

/** Longer texts are far dearer to make. */
const CHUNK_CHARACTERS = 64 * 1024;
const BLOCK_BYTES = 64 * 1024;
const DATA_START = Buffer.from('"kind":"file","data":"');
const QUOTE = 0x22;

export function* recordChunks(record: Snapshots): Generator<string> {
  const pieces = jsonPieces((bytes) => {
    const described = mapEntries(record, ({ data, ...entry }) => {
      const { path, kind, ...rest } = entry;
      return data ? { path, kind, data: bytes(data), ...rest } : entry;
    });
    return { ...record, ...described };
  });
  let chunk = '';
  for (const piece of pieces) {
    if (chunk.length + piece.length > CHUNK_CHARACTERS) {
      yield chunk;
      chunk = '';
    }
    chunk += piece;
  }
  yield chunk;
}

/** The JSON of a file, each file's bytes put aside in `files` and `#` with its number in its place. */
export async function readRecordText(path: string, keepData: boolean) {
  const text: Buffer[] = [];
  const files: Uint8Array[] = [];
  let decoder: ReturnType<typeof base64Decoder> | undefined; // set inside a file's bytes
  let rest = Buffer.alloc(0);
  let size = 0;

  const file = await disk.open(path, 'r');
  try {
    for (;;) {
      const { buffer, bytesRead } = await file.read(Buffer.allocUnsafe(BLOCK_BYTES), 0);
      if (bytesRead === 0) break;
      size += bytesRead;
      const block = Buffer.concat([rest, buffer.subarray(0, bytesRead)]);
      let at = 0;
      for (;;) {
        if (decoder) {
          const end = block.indexOf(QUOTE, at);
          if (keepData) decoder.add(block.subarray(at, end < 0 ? block.length : end));
          at = end < 0 ? block.length : end;
          if (end < 0) break;
          files.push(decoder.bytes());
          decoder = undefined;
        }
        const start = block.indexOf(DATA_START, at);
        if (start < 0) break;
        const end = start + DATA_START.length;
        text.push(block.subarray(at, end), Buffer.from(`#${files.length}`));
        at = end;
        decoder = base64Decoder();
      }
      // The block may end inside the mark that announces a file's bytes.
      const safe = decoder ? at : Math.max(at, block.length - DATA_START.length);
      if (safe > at) text.push(block.subarray(at, safe)); // an empty part would hold the block
      rest = block.subarray(safe);
    }
  } finally {
    await file.close();
  }
  return { text: Buffer.concat([...text, rest]).toString('utf8'), files, size };
}

/** Gives the entries of a parsed record their bytes back, or none of them. */
export function attachFiles<Record extends Snapshots>(
  record: Record,
  files: readonly Uint8Array[] | undefined,
): Record {
  const attached = mapEntries(record, (entry) => {
    if (!files) return withoutData(entry);
    const text = entry.data as unknown; // what JSON holds
    if (typeof text !== 'string') return entry;
    const data = text.startsWith('#') ? files[Number(text.slice(1))] : Buffer.from(text, 'base64');
    return { ...entry, data: data ?? new Uint8Array() };
  });
  return { ...record, ...attached };
}

/** The same snapshots with other entries. */
function mapEntries<Entry>(
  { before, intended }: Snapshots,
  change: (entry: SnapshotEntry) => Entry,
) {
  const all = (snapshots: readonly RegistrySnapshot[]) =>
    snapshots.map(({ entries, hash }) => ({ entries: entries.map(change), hash }));
  return { before: all(before), intended: all(intended) };
}

/** Decodes base64 that comes in pieces of any length. */
function base64Decoder() {
  const decoded: Buffer[] = [];
  let rest = '';
  return {
    add(piece: Buffer): void {
      const text = rest + piece.toString('latin1');
      const whole = text.length - (text.length % 4);
      decoded.push(Buffer.from(text.slice(0, whole), 'base64'));
      rest = text.slice(whole);
    },
    bytes: (): Uint8Array => Buffer.concat([...decoded, Buffer.from(rest, 'base64')]),
  };
}
