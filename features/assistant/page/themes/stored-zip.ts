// ZIP archives whose files are stored as they are: enough for what is already compressed.

export interface ZipEntry {
  name: string;
  data: Uint8Array;
}

export type ZipFault = 'zip_truncated' | 'zip_entries' | 'zip_method' | 'zip_name' | 'zip_crc';

/**
 * Each length covers only the fixed part of a record; names, extra fields and comments come on
 * top. It must match what the writer puts out: 4 bytes of signature and 26 of shared facts make
 * the 30 of a local header, and 2 + 14 more make the 46 of a directory record.
 */
const LOCAL = { signature: 0x04034b50, length: 30 };
const CENTRAL = { signature: 0x02014b50, length: 46 };
const END = { signature: 0x06054b50, length: 22 };
const LONGEST_COMMENT = 0xffff;
const VERSION = 20;
const NAME_IS_UTF8 = 0x0800;
const STORED = 0;

/** The caller keeps to what the format can count. */
export function writeStoredZip(entries: readonly ZipEntry[]): Uint8Array {
  const files: Uint8Array[] = [];
  const directory: Uint8Array[] = [];
  let offset = 0;
  for (const { name, data } of entries) {
    const nameBytes = new TextEncoder().encode(name);
    // Both headers have them. There is no time, no date and no extra field.
    const facts = [
      ...shorts(VERSION, NAME_IS_UTF8, STORED, 0, 0),
      ...longs(crc32(data), data.length, data.length),
      ...shorts(nameBytes.length, 0),
    ];
    files.push(Uint8Array.of(...longs(LOCAL.signature), ...facts), nameBytes, data);
    const place = [...shorts(0, 0, 0), ...longs(0, offset)];
    directory.push(
      Uint8Array.of(...longs(CENTRAL.signature), ...shorts(VERSION), ...facts, ...place),
      nameBytes,
    );
    // The next local header starts here, and after the last file this is where the directory
    // begins. One file `a.txt` of 10 bytes gives 30 + 5 + 10 = 45.
    offset += LOCAL.length + nameBytes.length + data.length;
  }
  const end = Uint8Array.of(
    ...longs(END.signature),
    ...shorts(0, 0, entries.length, entries.length),
    ...longs(lengthOf(directory), offset),
    ...shorts(0),
  );
  return joinBytes([...files, ...directory, end]);
}

/** The entries lie in `bytes` itself. What the directory says of them counts, not their own headers. */
export function readStoredZip(
  bytes: Uint8Array,
  maxEntries = 8,
): { ok: true; entries: ZipEntry[] } | { ok: false; reason: ZipFault } {
  // `bytes` may itself be a window into a larger buffer, so the view has to start at its offset
  // for both to count from the same place.
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  const end = findEnd(view);
  if (end < 0) return refuse('zip_truncated');
  const count = view.getUint16(end + 10, true);
  const directory = view.getUint32(end + 16, true);
  if (count === 0 || count > maxEntries) return refuse('zip_entries');
  // The sum is an ordinary number and cannot wrap at 32 bits, so a huge offset or size fails here.
  if (directory + view.getUint32(end + 12, true) > end) return refuse('zip_truncated');

  const entries: ZipEntry[] = [];
  let at = directory;
  while (entries.length < count) {
    if (!hasRecord(view, at, CENTRAL, end)) return refuse('zip_truncated');
    const size = view.getUint32(at + 20, true);
    const isStored =
      view.getUint16(at + 10, true) === STORED && size === view.getUint32(at + 24, true);
    if (!isStored) return refuse('zip_method');

    const nameStart = at + CENTRAL.length;
    const nameEnd = nameStart + view.getUint16(at + 28, true);
    if (nameEnd > end) return refuse('zip_truncated');
    const name = decodeUtf8(bytes.subarray(nameStart, nameEnd));
    if (name === undefined) return refuse('zip_name');

    const local = view.getUint32(at + 42, true);
    if (!hasRecord(view, local, LOCAL, bytes.length)) return refuse('zip_truncated');
    // The local header has name and extra lengths of its own, which may differ from those in the
    // directory, so the start of the data is worked out from them.
    const start =
      local + LOCAL.length + view.getUint16(local + 26, true) + view.getUint16(local + 28, true);
    // File data has to end before the directory starts. Without this check `subarray` would
    // quietly cut short a size that runs past the end.
    if (start + size > directory) return refuse('zip_truncated');
    const data = bytes.subarray(start, start + size);
    if (crc32(data) !== view.getUint32(at + 16, true)) return refuse('zip_crc');

    entries.push({ name, data });
    // Extra field and comment of the record are skipped unread. Where this leads is checked by
    // `hasRecord` on the next round.
    at = nameEnd + view.getUint16(at + 30, true) + view.getUint16(at + 32, true);
  }
  return { ok: true, entries };
}

/** Undefined for bytes that are no UTF-8. */
export function decodeUtf8(bytes: Uint8Array): string | undefined {
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes);
  } catch {
    return undefined;
  }
}

function refuse(reason: ZipFault): { ok: false; reason: ZipFault } {
  return { ok: false, reason };
}

/** The record behind which only a comment may stand; -1 without one. */
function findEnd(view: DataView): number {
  const last = view.byteLength - END.length;
  // Runs from the back, so the signature nearest the end wins. Fewer than 22 bytes make `last`
  // negative, and the loop never runs.
  for (let at = last; at >= Math.max(0, last - LONGEST_COMMENT); at--) {
    if (view.getUint32(at, true) === END.signature) return at;
  }
  return -1;
}

function hasRecord(view: DataView, at: number, kind: typeof LOCAL, limit: number): boolean {
  // The length is tested first because `getUint32` throws when it reads outside the view.
  return at + kind.length <= limit && view.getUint32(at, true) === kind.signature;
}

function shorts(...numbers: number[]): number[] {
  // Low byte first. The values are not cut to eight bits here: `Uint8Array.of` keeps just the
  // lowest eight, so 0x0800 ends up as 0x00, 0x08.
  return numbers.flatMap((number) => [number, number >>> 8]);
}

function longs(...numbers: number[]): number[] {
  return numbers.flatMap((number) => shorts(number, number >>> 16));
}

function joinBytes(parts: readonly Uint8Array[]): Uint8Array {
  const joined = new Uint8Array(lengthOf(parts));
  let at = 0;
  for (const part of parts) {
    joined.set(part, at);
    at += part.length;
  }
  return joined;
}

function lengthOf(parts: readonly Uint8Array[]): number {
  return parts.reduce((sum, { length }) => sum + length, 0);
}

let crcTable: Uint32Array | undefined;

function crc32(bytes: Uint8Array): number {
  crcTable ??= Uint32Array.from({ length: 256 }, (_, byte) => {
    let rest = byte;
    for (let bit = 0; bit < 8; bit++) rest = (rest >>> 1) ^ (rest & 1 ? 0xedb88320 : 0);
    return rest;
  });
  // Starts with all bits set and is flipped at the end, so no bytes at all give 0.
  let sum = -1;
  for (const byte of bytes) sum = (sum >>> 8) ^ crcTable[(sum ^ byte) & 0xff]!;
  // Bitwise operators give signed numbers; the shift by 0 makes the sum unsigned, as `getUint32`
  // reads it. Otherwise equal checksums could compare as different.
  return ~sum >>> 0;
}
