// A note of what a document says, so that its words are found as those of any note.

import { translate } from '#base/page/i18n.ts';
import { mediaKindOf } from '#vault/common/links/media-paths.ts';
import { baseName, parentPath } from '#vault/common/paths/entries.ts';
import { fileExtensionOf } from '#vault/page/file-kinds.ts';
import type { PageTextLoader } from './page-loader.ts';

export interface TextNote {
  title: string;
  folder: string;
  body: string;
}

/** Undefined when there is nothing to read on any page. `tellPage` hears which one is read. */
export async function textNoteOf(
  path: string,
  total: number,
  pageText: PageTextLoader,
  tellPage: (page: number) => void,
): Promise<TextNote | undefined> {
  const name = baseName(path);
  const parts = [`${mediaKindOf(path) ? '!' : ''}[[${name}]]`];
  let isEmpty = true;
  for (let page = 1; page <= total; page++) {
    tellPage(page);
    const result = await pageText(page);
    if (total > 1) parts.push(`## ${translate('ocr.review.page', { page, total })}`);
    const text = result.text.trim();
    if (text !== '') isEmpty = false;
    parts.push(text || `*${translate('ocr.review.empty')}*`);
  }
  if (isEmpty) return undefined;
  const title = name.slice(0, -fileExtensionOf(path).length - 1);
  return { title, folder: parentPath(path), body: `${parts.join('\n\n')}\n` };
}
