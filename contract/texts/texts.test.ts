import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { COMMON_TEXTS } from '#base/texts/common.ts';
import { TEXT_AREAS } from './dictionary.ts';
import { LANGUAGES } from './languages.ts';
import { textIn } from './lookup.ts';

const root = join(import.meta.dirname, '../..');
const PARTS = ['app', 'base', 'features', 'site', 'vault'];
const texts = TEXT_AREAS.flatMap((area) => Object.entries(area));
const keys = new Set(texts.map(([key]) => key));

test('every text says something, with the same places in each language', () => {
  const places = (text: string) => [...new Set(text.match(/\{\{\w+\}\}/g))].sort().join();
  const faulty = texts.filter(([, text]) =>
    LANGUAGES.some(
      (language) => text[language].trim() === '' || places(text[language]) !== places(text.fr),
    ),
  );
  expect(faulty.map(([key]) => key)).toEqual([]);
});

test('no two areas hold the same key', () => {
  const seen = new Set<string>();
  expect(texts.map(([key]) => key).filter((key) => seen.size === seen.add(key).size)).toEqual([]);
});

test('every key written out in the code has its text', () => {
  const uses = [
    /\btranslate(?:In|Markup)?\(\s*(?:[\w.]+,\s*)?'([^']+)'/g,
    /\bdata-i18n(?:-[\w-]+)?="([^"${]+)"/g,
    /\b(?:label|title|hint)Key: '([^']+)'/g,
  ];
  const missing = PARTS.flatMap(sourceFiles).flatMap((file) => {
    const source = readFileSync(join(root, file), 'utf8');
    return uses
      .flatMap((use) => [...source.matchAll(use)].map((match) => match[1] as string))
      .filter((key) => !keys.has(key))
      .map((key) => `${file}: ${key}`);
  });
  expect(missing).toEqual([]);
});

test.each([
  ['a value', 'time.min', { n: 5 }, 'il y a 5 min'],
  ['a missing value, which stays visible', 'time.min', {}, 'il y a {{n}} min'],
  ['a value that looks like a place', 'common.closeNamed', { name: '{{n}}' }, 'Fermer {{n}}'],
  [
    'French signs that hold on to their word',
    'ui.trashed',
    { name: 'a' },
    '«\u00a0a\u00a0» mise à la corbeille',
  ],
] as const)('a text with %s', (_case, key, values, text) => {
  expect(textIn('fr', COMMON_TEXTS, key, values)).toBe(text);
});

function sourceFiles(folder: string): string[] {
  try {
    return readdirSync(join(root, folder), { recursive: true, encoding: 'utf8' })
      .filter((name) => /\.(ts|html)$/.test(name) && !name.endsWith('.test.ts'))
      .map((name) => join(folder, name));
  } catch {
    return []; // not built yet
  }
}
