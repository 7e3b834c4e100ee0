// The title of a page, found without reading the whole file: pages often hold their pictures.

import { open } from 'node:fs/promises';
import { oneLine } from '#base/common/prose/cuts.ts';

const SCANNED_BYTES = 4096;
const TITLE_MAX_CHARS = 200;

/** `&amp;` comes last: a title that shows an entity keeps it. */
const ENTITIES = [
  [/&lt;/g, '<'],
  [/&gt;/g, '>'],
  [/&quot;/g, '"'],
  [/&#0*39;|&apos;/g, "'"],
  [/&nbsp;/g, ' '],
  [/&amp;/g, '&'],
] as const;

/** '' when there is none near the beginning, or no file. */
export async function readPageTitle(path: string): Promise<string> {
  try {
    return titleOf(await readStart(path));
  } catch {
    return '';
  }
}

function titleOf(html: string): string {
  let title = /<title[^>]*>(.*?)<\/title>/is.exec(html)?.[1] ?? '';
  for (const [entity, character] of ENTITIES) title = title.replace(entity, character);
  return oneLine(title).slice(0, TITLE_MAX_CHARS);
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
