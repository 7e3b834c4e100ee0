import { expect, test } from 'vitest';
import { countDiffWords, longWordDiff, wordDiff } from './word-diff.ts';

const SIGNS = { eq: '', del: '-', ins: '+' };

test.each([
  ['', '', ''],
  ['a b', 'a b', 'a b'],
  ['', 'a', '[+a]'],
  ['a b c', 'a x c', 'a [-b][+x] c'],
  ['vois le chat noir ici', 'vois un chien blanc ici', 'vois [-le chat noir][+un chien blanc] ici'],
  ['a b c', 'a c', 'a [-b ]c'],
  ['a b c d', 'a  d', 'a[- b c ][+  ]d'],
  ['a\nb', 'x\ny', '[-a][+x]\n[-b][+y]'],
])('from %j to %j', (before, after, shown) => {
  const segments = wordDiff(before, after);
  const text = segments.map(({ kind, text }) => (kind === 'eq' ? text : `[${SIGNS[kind]}${text}]`));
  expect(text.join('')).toBe(shown);
  const side = (kind: 'ins' | 'del') =>
    segments
      .filter((segment) => segment.kind !== kind)
      .map(({ text }) => text)
      .join('');
  expect([side('ins'), side('del')]).toEqual([before, after]);
});

test('long texts with nothing in common change as a whole', () => {
  const words = (word: string) => `${word} `.repeat(2000);
  const segments = wordDiff(words('a'), words('b'));
  expect(segments.map(({ kind }) => kind)).toEqual(['del', 'ins', 'eq']);
  expect(countDiffWords(segments)).toEqual({ removed: 2000, added: 2000 });
});

test('a long text with a slip in each paragraph shows only these as changes', () => {
  const text = (slip: string) =>
    Array.from({ length: 30 }, (_, at) => `${at} ${'so it goes '.repeat(25)}${slip}`).join('\n\n');
  const segments = longWordDiff(text('teh'), text('the'));
  expect(countDiffWords(segments)).toEqual({ removed: 30, added: 30 });
  const after = segments.filter(({ kind }) => kind !== 'del').map(({ text }) => text);
  expect(after.join('')).toBe(text('the'));
});
