/*
 * Runs whole extractions and single-page reads against a fake reader that records each request.
 * The order of those requests shows when the language changes and when the cache answers. Results
 * are cached for the whole module, so each test uses a file name of its own; with a shared name,
 * one test could be served the pages of another.
 */
import { expect, test, vi } from 'vitest';
import {
  type OcrIo,
  type OcrPageResult,
  recognizePage,
  runTextExtraction,
} from './text-extraction.ts';

const ENGLISH = 'It is what you have to be in for the world that was not';
/**
 * Has more than the 25 letters that make a page count as text, so it is never sent to the reader.
 */
const NATIVE = 'Cette page a déjà tout le texte qu’il lui faut.';

/** Reads English pages, and says in which language it was asked to. */
function fakeReader(change: Partial<OcrIo> = {}) {
  const asked: string[] = [];
  const io: OcrIo = {
    prepare: async () => {},
    recognize: async ({ source, langs }) => {
      asked.push(`${source.kind === 'pdf' ? source.page : 'image'} ${langs}`);
      return { text: ENGLISH, confidence: 90 };
    },
    cancel: async () => {},
    ...change,
  };
  return { io, asked };
}

const pdf = (rel: string, ...pageTexts: string[]) => ({ kind: 'pdf', rel, pageTexts }) as const;
const run = (source: ReturnType<typeof pdf>, io: OcrIo, more = {}) =>
  runTextExtraction({ source, lang: 'fra', engine: 'local', io, ...more });

test('the first page read tells the language of all, and only empty pages are read', async () => {
  const { io, asked } = fakeReader();
  const result = await run(pdf('a.pdf', '', NATIVE, '-- 3 of 3 --'), io).promise;
  // Page 1 is read in French, found to be English and read again. That settles the language, so
  // page 3 is read once, in English.
  expect(asked).toEqual(['1 fra', '1 eng', '3 eng']);
  expect(result).toMatchObject({ lang: 'eng', ocrPages: [1, 3], failed: [], cancelled: false });
  // Three line breaks follow page 1: two end a recognised page and one joins it to the next.
  expect(result.text).toBe(`${ENGLISH}\n\n\n${NATIVE}\n${ENGLISH}\n\n-- 3 of 3 --\n\n`);
  // Same file, page, language and engine, and no version in either call, so the cache key matches.
  await recognizePage({ source: { kind: 'pdf', rel: 'a.pdf', page: 3 }, lang: 'eng', io });
  expect(asked, 'what was read is not read again').toHaveLength(3);
});

test('a page that cannot be read does not stop the others', async () => {
  const { io } = fakeReader({
    recognize: async ({ source }) => {
      if (source.kind === 'pdf' && source.page === 1) throw new Error('torn');
      return { text: 'x', confidence: 9 };
    },
  });
  const { pages, failed } = await run(pdf('b.pdf', '', ''), io).promise;
  expect(failed).toEqual([1]);
  expect(pages.map(({ status, error }) => error ?? status)).toEqual(['torn', 'ocr']);
});

test('cancelling ends the wait at once and keeps what is there', async () => {
  // Never settles, so only the abort can end the wait for the language.
  const never = new Promise<never>(() => {});
  const cancel = vi.fn(async () => {});
  const { io } = fakeReader({ prepare: () => never, cancel });
  const seen: OcrPageResult[] = [];
  const extraction = run(pdf('c.pdf', NATIVE, ''), io, { onPage: seen.push.bind(seen) });
  extraction.cancel();
  // The second call finds the signal already aborted and does not reach the reader.
  extraction.cancel();
  const result = await extraction.promise;
  expect(cancel).toHaveBeenCalledTimes(1);
  expect(result).toMatchObject({ cancelled: true, text: `${NATIVE}\n` });
  // Page 1 is not reported, since `onPage` hears only of pages that had to be read.
  expect(seen).toEqual([{ page: 2, status: 'cancelled', text: '' }]);
});

test('without its language nothing can be read', async () => {
  const { io } = fakeReader({ prepare: async () => Promise.reject(new Error('offline')) });
  // Failing to get the first language rejects the whole run before any page is tried, unlike a
  // page that fails by itself.
  await expect(run(pdf('d.pdf', ''), io).promise).rejects.toThrow('offline');
});
