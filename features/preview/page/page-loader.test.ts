/*
 * Checks what the page loader answers when a page has little or no text of its own and recognition
 * fails.
 */
import { afterEach, expect, test } from 'vitest';
import { createPageTextLoader } from './page-loader.ts';

afterEach(() => {
  globalThis.orvane = undefined;
});

test('a page of few words keeps them where nothing can read its picture', async () => {
  const prepare = () => Promise.reject(new Error('no network'));
  const bridge = {
    vault: { parsePDF: async () => ({ pageTexts: ['Annexe : 1 240 €.', ''] }) },
    ocr: { prepare, recognize: prepare, cancel: prepare },
  };
  globalThis.orvane = bridge as unknown as typeof globalThis.orvane;
  const readPage = createPageTextLoader('a.pdf', 'pdf')!;
  // Its six letters are under OCR_MIN_LETTERS, so recognition is tried first; only its failure
  // brings the page's own words back.
  expect(await readPage(1)).toEqual({ page: 1, status: 'native', text: 'Annexe : 1 240 €.' });
  await expect(readPage(2)).rejects.toThrow();
});
