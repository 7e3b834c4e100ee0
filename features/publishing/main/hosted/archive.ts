// A whole site in one piece, as the hosted service takes it: what is in it, then the files one by one.

import { extname } from 'node:path';
import type { FileContent } from '../scan/types.ts';
import { PublishError } from './publish-error.ts';

const MAGIC = 'OPA1';
const MOST_FILES = 2000;
const MOST_BYTES = 50 * 1024 * 1024;
const LONGEST_HEADER = 1024 * 1024;
const LONGEST_PATH = 200;

/** What the service takes and serves. */
const EXTENSIONS = new Set([
  ...['html', 'js', 'css', 'json', 'txt', 'md', 'woff', 'woff2'],
  ...['png', 'jpg', 'jpeg', 'webp', 'gif', 'svg'],
]);

/** In pieces, which follow one another: to put 50 MB together would hold up the application. */
export interface SiteArchive {
  pieces: readonly Uint8Array[];
  size: number;
}

/** Throws what the service would refuse: nothing of it has been sent by then. */
export function buildSiteArchive(files: ReadonlyMap<string, FileContent>): SiteArchive {
  if (files.size === 0) throw new PublishError('unknown', 'empty');
  if (files.size > MOST_FILES) throw new PublishError('too-large', 'files');
  if (!files.has('index.html')) throw new PublishError('unknown', 'index.html');
  const names = new Set<string>();
  const entries: { path: string; bytes: Uint8Array }[] = [];
  let size = 0;
  for (const [path, content] of files) {
    const problem = archivePathProblem(path);
    if (problem === 'type') throw new PublishError('unsupported-type', path);
    if (problem || names.has(path.toLowerCase())) throw new PublishError('unknown', path);
    names.add(path.toLowerCase());
    const bytes = typeof content === 'string' ? Buffer.from(content) : content;
    size += bytes.length;
    if (size > MOST_BYTES) throw new PublishError('too-large', 'bytes');
    entries.push({ path, bytes });
  }
  entries.sort((a, b) => (a.path < b.path ? -1 : 1));
  const list = entries.map(({ path, bytes }) => ({ path, size: bytes.length }));
  const header = Buffer.from(JSON.stringify({ v: 1, files: list }));
  if (header.length > LONGEST_HEADER) throw new PublishError('too-large', 'files');
  const start = Buffer.from(`${MAGIC}0000`);
  start.writeUInt32BE(header.length, MAGIC.length);
  const pieces = [start, header, ...entries.map(({ bytes }) => bytes)];
  return { pieces, size: start.length + header.length + size };
}

export function archivePathProblem(path: string): 'path' | 'type' | undefined {
  const isPlain = path.split('/').every((segment) => /^[\w-][\w.-]*$/.test(segment));
  if (path.length > LONGEST_PATH || !isPlain) return 'path';
  return EXTENSIONS.has(extname(path).slice(1).toLowerCase()) ? undefined : 'type';
}
