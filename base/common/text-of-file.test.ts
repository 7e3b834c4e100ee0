import { expect, test } from 'vitest';
import { readText } from './text-of-file.ts';

test.each([
  ['Unicode', 'utf8', 'Carnet d’été'],
  ['an older encoding', 'latin1', "Carnet d'été"],
  ['Unicode in pairs of bytes', 'utf16le', '\ufeffCarnet d’été'],
] as const)('accents stay when a file is written in %s', (_case, encoding, text) => {
  const bytes = Uint8Array.from(Buffer.from(text, encoding)).buffer;
  expect(readText(bytes)).toBe(text.replace('\ufeff', ''));
});
