import { expect, test } from 'vitest';
import { readerUrl, slugFromUrl } from './routing.ts';

const BASE = 'https://noon.example/site/';

test.each([
  ['the page of a note', 'n/gares/midi/', 'gares/midi'],
  ['the same page by its file', 'n/midi/index.html', 'midi'],
  ['the page with a search and an anchor', 'n/midi/?a=1#b', 'midi'],
  ['the front page', '', null],
  ['a page without its last slash', 'n/midi', null],
  ['a capital letter', 'n/Midi/', null],
  ['a broken escape', 'n/%E0%A4%A/', null],
  ['a page beside the site', '../n/midi/', null],
])('%s names its slug', (_case, path, slug) => {
  expect(slugFromUrl(BASE, new URL(path, BASE).href)).toBe(slug);
});

test('the home note has the address of the site only while it is the front page', () => {
  const shown = { openId: 'a.md', homeId: 'a.md', slugOf: () => 'a' };
  expect(readerUrl(BASE, { ...shown, isHomeOpen: true })).toBe(BASE);
  expect(readerUrl(BASE, { ...shown, isHomeOpen: false })).toBe(`${BASE}n/a/`);
  expect(readerUrl(BASE, { ...shown, isHomeOpen: false, openId: null })).toBeNull();
});
