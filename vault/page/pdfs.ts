// PDFs as pages ask for them. The main process reads two at a time and refuses all others: here they wait
// for their turn.

import { messageOf } from '#base/common/message-of.ts';
import { translate } from '#base/page/i18n.ts';
import type { PageBridge } from '#base/page/orvane-bridge.ts';
import type { PdfPage } from '#contract/channels/vault-files.ts';

const RETRY_MS = 150;
/** Longer than two that come before may take. */
const PATIENCE_MS = 60_000;
/** For posters and plans, which are too large to be drawn finely. */
const COARSE_SCALES = [1, 0.5];

/** Asks again as long as other PDFs are being read. */
export async function whenPdfsAllow<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  const end = Date.now() + PATIENCE_MS;
  for (;;) {
    try {
      return await ask();
    } catch (error) {
      if (!isRefusal(error, 'busy') || Date.now() > end) throw error;
    }
    await new Promise((resolve) => setTimeout(resolve, RETRY_MS));
  }
}

/** Null beyond the last page, and when nobody wants the page any more. */
export async function drawPdfPage(
  vault: PageBridge['vault'],
  path: string,
  page: number,
  scale: number,
  isWanted = () => true,
): Promise<PdfPage | null> {
  let at = scale;
  const draw = (at: number) =>
    whenPdfsAllow(async () =>
      isWanted() ? ((await vault?.renderPdfPage?.(path, page, at)) ?? null) : null,
    );
  for (const coarse of COARSE_SCALES.filter((coarse) => coarse < scale)) {
    try {
      return await draw(at);
    } catch (error) {
      if (!isRefusal(error, 'unreadable')) throw error;
      at = coarse;
    }
  }
  return draw(at);
}

function isRefusal(error: unknown, reason: 'busy' | 'unreadable'): boolean {
  return messageOf(error).includes(translate(`pdf.error.${reason}`));
}
