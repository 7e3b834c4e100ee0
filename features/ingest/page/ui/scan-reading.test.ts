import { afterEach, expect, test, vi } from 'vitest';
import { createScanReading } from './scan-reading.ts';

afterEach(() => {
  globalThis.orvane = undefined;
});

const WORDS = 'Cette page a son propre texte, assez long pour des notes.';

test.each([
  ['some pages have text', ['', WORDS, '', '', WORDS], /1, 3–4\. .* Vérifie ta connexion$/, ''],
  ['no page has any', ['', ''], /^Vérifie ta connexion$/, '✗ Vérifie ta connexion'],
])('without the means to read pictures, when %s', async (_case, pageTexts, note, status) => {
  const ocr = {
    prepare: () => Promise.reject(new Error('Vérifie ta connexion')),
    recognize: vi.fn(),
    cancel: async () => {},
  };
  globalThis.orvane = { ocr } as unknown as typeof globalThis.orvane;
  const host = { useText: vi.fn(), showForm: vi.fn(), hideForm() {}, say: vi.fn() };
  const scan = createScanReading({ ...host, author: () => '', onReview() {} });
  scan.start({ kind: 'pdf', rel: 'a.pdf', pageTexts }, 'Ada');
  await vi.waitFor(() => expect(host.say).toHaveBeenCalled());
  expect(host.say.mock.lastCall?.[0]).toBe(status);
  expect(scan.dom.querySelector('.pi-ocr-note')?.textContent).toMatch(note);
  const hasWords = pageTexts.includes(WORDS);
  expect(host.showForm.mock.calls).toEqual(hasWords ? [['Ada', false]] : []);
});
