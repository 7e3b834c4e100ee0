import { expect, test } from 'vitest';
import { readText } from './text-of-file.ts';

test.each([
  ['Unicode', 'utf8', 'Carnet d’été'],
  ['Unicode after others were lost', 'utf8', 'Carnet d\ufffd\ufffdt\ufffd, été'],
  ['an older encoding', 'latin1', "Carnet d'été"],
  ['Unicode in pairs of bytes', 'utf16le', '\ufeffCarnet d’été'],
] as const)('accents stay when a file is written in %s', (_case, encoding, text) => {
  const bytes = Uint8Array.from(Buffer.from(text, encoding)).buffer;
  expect(readText(bytes)).toBe(text.replace('\ufeff', ''));
});

test.each([
  ['is believed', '<meta charset="windows-1251"><p>\xe4\xe0', 'да'],
  ['is not when it is wrong', '<meta charset="utf-8"><p>\xe9t\xe9', 'été'],
  ['is not in a text that is Unicode', '<meta charset="latin1"><p>\xc3\xa9t\xc3\xa9', 'été'],
])('the encoding that a page names %s', (_case, page, text) => {
  expect(readText(Buffer.from(page, 'latin1')).split('<p>')[1]).toBe(text);
});
