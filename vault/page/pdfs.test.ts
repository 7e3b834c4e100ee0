/*
 * Checks with a fake renderer at which scales `drawPdfPage` asks again once it is refused.
 */
import { expect, test } from 'vitest';
import { translate } from '#base/page/i18n.ts';
import { drawPdfPage } from './pdfs.ts';

test('a page waits for its turn, and one too large to be drawn finely is drawn less so', async () => {
  const asked: number[] = [];
  const renderPdfPage = async (_path: string, _page = 1, scale = 2) => {
    asked.push(scale);
    if (asked.length === 1) throw new Error(`Remote: ${translate('pdf.error.busy')}`);
    if (scale > 1) throw new Error(`Remote: ${translate('pdf.error.unreadable')}`);
    return { data: new Uint8Array(), width: 1, height: 1, total: 1 };
  };
  expect(await drawPdfPage({ renderPdfPage }, 'a.pdf', 1, 2)).toMatchObject({ total: 1 });
  // Busy repeats scale 2 after a wait; unreadable moves on to 1, which succeeds, so 0.5 is not
  // tried.
  expect(asked).toEqual([2, 2, 1]);
});
