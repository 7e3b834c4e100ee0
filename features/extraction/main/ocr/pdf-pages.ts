// Draws the pages of a PDF to be read. The document stays open until another is asked for or it
// changes: a scan of two hundred pages is parsed once.

import { stat } from 'node:fs/promises';
import { getDocument, type PDFDocumentProxy } from 'pdfjs-dist/legacy/build/pdf.mjs';
import { MAX_PDF_PAGES, MAX_PDF_PIXELS } from '../pdf/limits.ts';
import { type PngImage, pngOfPage } from '../pdf/png.ts';
import { pdfParserOptions, readPdfBytes } from '../pdf/read.ts';

const SMALLEST_SCALE = 0.5;

export function createPdfPages() {
  let open: { path: string; version: string; pdf: PDFDocumentProxy } | undefined;

  async function documentAt(path: string): Promise<PDFDocumentProxy> {
    const { mtimeMs, size } = await stat(path);
    const version = `${mtimeMs} ${size}`;
    if (open?.path === path && open.version === version) return open.pdf;
    const former = open;
    open = undefined;
    await former?.pdf.loadingTask.destroy().catch(() => {}); // nobody needs it any more
    const loading = getDocument(pdfParserOptions(await readPdfBytes(path)));
    const pdf = await loading.promise;
    if (pdf.numPages < 1 || pdf.numPages > MAX_PDF_PAGES) {
      await loading.destroy();
      throw new Error('PDF trop complexe (maximum 1 000 pages)');
    }
    open = { path, version, pdf };
    return pdf;
  }

  return {
    /** A huge page is drawn less finely instead of being refused. */
    async draw(path: string, number: number, scale: number): Promise<PngImage & { pages: number }> {
      const pdf = await documentAt(path);
      const pages = pdf.numPages;
      if (number > pages) throw new Error(`Page ${number} hors du document (${pages} pages)`);
      const page = await pdf.getPage(number);
      const { width, height } = page.getViewport({ scale: 1 });
      if (!(width > 0 && height > 0)) throw new Error('Dimensions de page illisibles');
      const fitting = Math.sqrt(MAX_PDF_PIXELS / (width * height));
      const image = await pngOfPage(page, Math.max(SMALLEST_SCALE, Math.min(scale, fitting)));
      page.cleanup();
      return { ...image, pages };
    },
  };
}
