// Answers as pages get them: ranges and files are read only as far as they are asked for.

import { open } from 'node:fs/promises';
import { whenFree } from '../held-files.ts';
import type { PageResponse } from '../types.ts';

/** Most that one ranged answer carries; a player asks for the next piece when it needs it. */
const PIECE = 2_000_000;
/** Beyond this the browser loses the answer. */
const MOST = 64_000_000;

export interface WholeResponse {
  status: number;
  headers: Record<string, string>;
  body: Buffer;
}

export async function readBody(response: PageResponse, range?: string): Promise<WholeResponse> {
  const { status, headers = {}, body = '' } = response;
  if (typeof body === 'string') return { status, headers, body: Buffer.from(body) };
  if (body instanceof Uint8Array) {
    return { status, headers, body: Buffer.from(body.buffer, body.byteOffset, body.length) };
  }
  const file = await whenFree(() => open(body.file));
  try {
    const { size } = await file.stat();
    const span = status === 200 && range ? parseRange(range, size) : undefined;
    if (range && status === 200 && !span) {
      const unmet = { ...headers, 'content-range': `bytes */${size}` };
      return { status: 416, headers: unmet, body: Buffer.alloc(0) };
    }
    const { start, end } = span ?? { start: 0, end: size };
    if (!span && size > MOST) return { status: 413, headers, body: Buffer.alloc(0) };
    const bytes = Buffer.alloc(end - start);
    const { bytesRead } = await file.read(bytes, 0, bytes.length, start);
    const read = bytes.subarray(0, bytesRead);
    const ranged = { ...headers, 'accept-ranges': 'bytes', 'content-length': String(bytesRead) };
    if (!span) return { status, headers: ranged, body: read };
    const shown = `bytes ${start}-${start + bytesRead - 1}/${size}`;
    return { status: 206, headers: { ...ranged, 'content-range': shown }, body: read };
  } finally {
    await file.close();
  }
}

/** The piece to answer for a range header; undefined when the file has no such piece. */
export function parseRange(
  range: string,
  size: number,
): { start: number; end: number } | undefined {
  const [, first = '', last = ''] = /^bytes=(\d*)-(\d*)/.exec(range) ?? [];
  if (!first && !last) return undefined;
  const start = first ? Number(first) : Math.max(0, size - Number(last));
  const wanted = first && last ? Number(last) + 1 : size;
  const end = Math.min(wanted, size, start + PIECE);
  return start < end ? { start, end } : undefined;
}

/**
 * Lets images, media and requests of a document use the application's own schemes, where they may
 * come from the application at all: a page of somebody else's gets nothing.
 */
export function allowSchemes(
  headers: Record<string, string>,
  schemes: readonly string[],
): Record<string, string> {
  const sources = schemes.flatMap((name) => [`${name}:`, `https://${name}.invalid`]).join(' ');
  return Object.fromEntries(
    Object.entries(headers).map(([name, value]) => {
      if (!sources || name.toLowerCase() !== 'content-security-policy') return [name, value];
      const open = /(^|;)(\s*(?:img|media|connect)-src\b[^;]*'self'[^;]*)/g;
      return [name, value.replace(open, (_all, before, rule) => `${before}${rule} ${sources}`)];
    }),
  );
}
