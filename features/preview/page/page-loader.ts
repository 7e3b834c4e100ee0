// The text of one page of a file: its own where it has some, else what this machine reads in it.

import { ocrLanguageCode } from '#base/common/prose/language.ts';
import { ipcErrorMessage, isNotBuilt } from '#base/page/ipc-errors.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { whenPdfsAllow } from '#vault/page/pdfs.ts';
import { readProfilePreferences } from '#vault/page/profile.ts';
import { letterCount, OCR_MIN_LETTERS, stripPageMarkers } from './page-text.ts';
import { type OcrIo, type OcrPageResult, recognizePage } from './text-extraction.ts';

/** Rejects with words for people. */
export type PageTextLoader = (page: number) => Promise<OcrPageResult>;

const OCR_PREVIEW_EXTENSIONS = ['pdf', 'png', 'jpg', 'jpeg'];

/** Whether this machine can read pictures. */
export async function readsPictures(): Promise<boolean> {
  try {
    await getOrvane()?.ocr?.langs?.();
    return true;
  } catch (error) {
    return !isNotBuilt(error);
  }
}

/** Undefined for files of other kinds, and where nothing reads. */
export function createPageTextLoader(path: string, ext: string): PageTextLoader | undefined {
  const { ocr, vault } = getOrvane() ?? {};
  if (!ocr?.recognize || !OCR_PREVIEW_EXTENSIONS.includes(ext)) return undefined;
  const io = ocr as OcrIo;
  const isPdf = ext === 'pdf';
  let facts: Promise<{ version: string; pageTexts: readonly string[] }> | undefined;

  async function learn() {
    const [stat, pdf] = await Promise.all([
      vault?.stat?.(path).catch(() => null),
      isPdf ? whenPdfsAllow(async () => vault?.parsePDF?.(path)).catch(() => null) : null,
    ]);
    return { version: String(stat?.mtime ?? ''), pageTexts: pdf?.pageTexts ?? [] };
  }

  return async (page) => {
    facts ??= learn();
    const { version, pageTexts } = await facts;
    const native = pageTexts[page - 1];
    const own = (text = '') => ({ page, status: 'native' as const, text: stripPageMarkers(text) });
    if (letterCount(native) >= OCR_MIN_LETTERS) return own(native);
    const lang = ocrLanguageCode(readProfilePreferences().outputLanguage);
    const source = isPdf
      ? ({ kind: 'pdf', rel: path, page } as const)
      : ({ kind: 'image', rel: path } as const);
    try {
      return await recognizePage({ source, lang, io, version });
    } catch (error) {
      if (letterCount(native) > 0) return own(native); // the few words of a last page, without a network
      throw new Error(ipcErrorMessage(error, 'ocr failed'), { cause: error });
    }
  };
}
