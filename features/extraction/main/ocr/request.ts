// What a page asks to be read, checked before any file is touched. The errors are words for people.

import { recordOf } from '#base/common/records.ts';
import type { OcrRequest } from '#contract/channels/ocr.ts';
import { MAX_PDF_PAGES } from '../pdf/limits.ts';
import { parseOcrLangs } from './langs.ts';

/** 180 dots per inch: fewer lose words in small type, more only take longer. */
export const DEFAULT_OCR_SCALE = 2.5;

export function parseRecognizeRequest(raw: unknown): OcrRequest {
  const { source: sentSource, langs: sentLangs, scale } = recordOf(raw);
  const source = recordOf(sentSource);
  const rel = typeof source.rel === 'string' ? source.rel.trim() : '';
  if (rel === '') throw new Error('OCR : chemin du document manquant');
  const langs = parseOcrLangs(sentLangs);
  const extension = /[^/](\.[^./]*)$/.exec(rel)?.[1]?.toLowerCase() ?? '';
  if (source.kind === 'image') {
    if (!['.png', '.jpg', '.jpeg'].includes(extension)) {
      throw new Error('OCR : seules les images PNG et JPEG sont lues');
    }
    return { source: { kind: 'image', rel }, langs };
  }
  if (source.kind !== 'pdf') throw new Error('OCR : type de source inconnu');
  if (extension !== '.pdf') throw new Error('OCR : ce document n’est pas un PDF');
  const page = source.page as number;
  if (!Number.isSafeInteger(page) || page < 1 || page > MAX_PDF_PAGES) {
    throw new Error('OCR : numéro de page invalide');
  }
  return {
    source: { kind: 'pdf', rel, page },
    langs,
    ...(Number.isFinite(scale) && { scale: Math.min(4, Math.max(1, scale as number)) }),
  };
}
