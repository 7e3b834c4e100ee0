// Reads PDFs in processes of their own, so that a damaged one harms nothing.

import { NOT_BUILT } from '../../../common/channels/error-codes.ts';
import type { PdfImages, PdfPage, PdfText } from '../../../common/channels/vault.ts';

/** The largest PDF that is stored, read or shown. */
export const MAX_PDF_BYTES = 50 * 1024 * 1024;

export interface PdfResults {
  text: PdfText;
  images: PdfImages;
  /** Null beyond the last page. */
  page: PdfPage | null;
}

export interface PdfTask<Kind extends keyof PdfResults> {
  /** On the disk. */
  path: string;
  kind: Kind;
  /** From 1. */
  page?: number;
  /** From 0.5 to 3. */
  scale?: number;
}

export async function runPdfTask<Kind extends keyof PdfResults>(
  task: PdfTask<Kind>,
): Promise<PdfResults[Kind]> {
  throw new Error(`${NOT_BUILT}: the ${task.kind} of a PDF cannot be read yet`);
}
