/*
 * Pins which marker lines are dropped before letters are counted, where a text page ends and a
 * scan begins, and how recognised text is merged back.
 */
import { expect, test } from 'vitest';
import { classifyPdfPages, letterCount, mergeOcrPages, stripPageMarkers } from './page-text.ts';

test('a page with only its marker has no letters, and is a scan like one with few', () => {
  expect(letterCount('\n-- 3 of 10 --\n')).toBe(0);
  // Only a marker alone on its line goes, with the blank lines around it.
  expect(stripPageMarkers('Un\n\n-- 3 of 10 --\n\nDeux -- 1 of 2 -- x')).toBe(
    'Un\nDeux -- 1 of 2 -- x',
  );
  // 25 letters just make a text page and 24 do not, so page 2 alone is listed.
  const pages = ['é'.repeat(25), 'x'.repeat(24), 'y'.repeat(30)];
  expect(classifyPdfPages(pages)).toEqual({ ocrPages: [2], total: 3, kind: 'mixed' });
  expect([classifyPdfPages([]).kind, classifyPdfPages(['', '']).kind]).toEqual(['text', 'scan']);
});

test('recognised text takes the place of its page and keeps its marker', () => {
  const { text, pageTexts } = mergeOcrPages(
    ['one', '-- 2 of 3 --', ''],
    new Map([
      [2, ' two '],
      [3, 'three'],
    ]),
  );
  expect(pageTexts).toEqual(['one', 'two\n\n-- 2 of 3 --\n\n', 'three\n\n']);
  expect(text).toBe(pageTexts.join('\n'));
});
