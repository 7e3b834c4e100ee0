// The title of a page, found without reading the whole file: pages often hold their pictures.

import { open } from 'node:fs/promises';
import { extractHtmlTitle } from '#features/rendering/common/preview-policy.ts';

const SCANNED_BYTES = 4096;

/** '' when there is none near the beginning, or no file. */
export async function readPageTitle(path: string): Promise<string> {
  try {
    return extractHtmlTitle(await readStart(path));
  } catch {
    return '';
  }
}

async function readStart(path: string): Promise<string> {
  const file = await open(path);
  try {
    const { buffer, bytesRead } = await file.read(Buffer.alloc(SCANNED_BYTES), 0, SCANNED_BYTES, 0);
    return buffer.toString('utf8', 0, bytesRead);
  } finally {
    await file.close();
  }
}
