// A PDF, one page at a time, drawn by the main process.

import { translate } from '#base/page/i18n.ts';
import { createElement } from '#base/ui/markup.ts';
import type { PreviewContext } from './context.ts';
import { attachOcrToggle } from './ocr-toggle.ts';
import { previewStateBlock } from './state-block.ts';

const SCALE = 2;
/** Beside the text a smaller picture does. */
const REVIEW_SCALE = 1.5;

/**
 * Resolves once the first page has been drawn or has failed. A rejection of that first drawing
 * reaches the caller, while those of later turns are caught in turnTo().
 */
export async function pdfView(stage: HTMLElement, context: PreviewContext): Promise<void> {
  const matte = createElement('<div class="fpv-matte"><div class="fpv-blank ui-skel"></div></div>');
  const image = document.createElement('img');
  image.className = 'fpv-media';
  image.alt = context.name;
  const pager = createElement(`<div class="fpv-pager">
    <button type="button" class="fpv-pager-btn btn-icon btn-sm" data-i18n-title="preview.pdf.prev" data-i18n-aria-label="preview.pdf.prev">‹</button>
    <span class="fpv-pager-label"></span>
    <button type="button" class="fpv-pager-btn btn-icon btn-sm" data-i18n-title="preview.pdf.next" data-i18n-aria-label="preview.pdf.next">›</button>
  </div>`);
  const label = pager.querySelector('.fpv-pager-label')!;
  const [previous, next] = pager.querySelectorAll('button');
  let shownUrl: string | undefined;
  let total = 0;
  let current = 1;
  /** The page asked for last: it counts from there, however fast one clicks. */
  let wanted = 1;

  // One object URL at most is held for the shown page. It is revoked when another page replaces it
  // and when the preview is disposed of.
  const release = () => {
    if (shownUrl) URL.revokeObjectURL(shownUrl);
    shownUrl = undefined;
  };
  context.onDispose(release);

  async function show(page: number): Promise<void> {
    wanted = page;
    const answer = await context.renderPdfPage(
      page,
      SCALE,
      () => page === wanted && context.alive(),
    );
    // Drawings may finish out of order. With pages 2 and 3 asked for in quick succession, a late
    // answer for 2 is dropped here, before it can replace 3 or create a URL.
    if (page !== wanted || !context.alive()) return;
    if (!answer) {
      matte.replaceChildren(
        previewStateBlock('warn', translate('preview.pdf.failed'), context.name),
      );
      pager.hidden = true;
      return;
    }
    // An answer that gives 0 pages leaves the count known so far.
    total = answer.total || total;
    current = page;
    release();
    shownUrl = pngUrl(answer.data);
    image.src = shownUrl;
    matte.replaceChildren(image);
    label.textContent = translate('preview.pdf.page', { page, total });
    previous!.disabled = page === 1;
    next!.disabled = total > 0 && page >= total;
    context.setDetail(() => translate('preview.pdf.pages', { n: total }));
  }

  function turnTo(page: number): void {
    // Keeps the page within the document: on page 10 of 10, next asks for min(11, 10) = 10. While
    // the total is still 0 there is no upper limit.
    const target = Math.min(Math.max(1, page), total || page);
    show(target).catch(() => {
      // If 4 fails while 3 is shown, the next click asks for 4 again and not for 5. A newer
      // request has already changed `wanted` and is left alone.
      if (wanted === target) wanted = current; // the page that is shown stays
    });
  }

  previous!.addEventListener('click', () => turnTo(wanted - 1));
  next!.addEventListener('click', () => turnTo(wanted + 1));
  stage.replaceChildren(matte, pager);
  await show(1);

  // The total is still 0 when the first page could not be drawn, and then there are no pages to
  // show text for.
  if (total === 0 || !context.alive()) return;
  attachOcrToggle(stage, context, {
    total: () => total,
    current: () => current,
    hidden: [matte, pager],
    async loadImage(page) {
      // The shown picture is lent without a `release`, because its URL still belongs to this view.
      // A page drawn for the review gets its own URL and hands over the means to revoke it.
      if (page === current && shownUrl) return { url: shownUrl };
      const answer = await context.renderPdfPage(page, REVIEW_SCALE);
      if (!answer) return null;
      const url = pngUrl(answer.data);
      return { url, release: () => URL.revokeObjectURL(url) };
    },
    onLeave(page) {
      // The pager catches up with the page the review ended on; if it is the same one, the picture
      // is still in place.
      if (page !== current) turnTo(page);
    },
  });
}

function pngUrl(data: Uint8Array): string {
  return URL.createObjectURL(new Blob([data as Uint8Array<ArrayBuffer>], { type: 'image/png' }));
}
