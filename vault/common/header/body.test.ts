import { expect, test } from 'vitest';
import { textFingerprint } from '#base/common/prose/fingerprint.ts';
import { normalizedNoteBody, noteExcerpt } from './body.ts';

test('a note keeps its fingerprint when only its header or its encoding of accents changes', () => {
  const mark = (text: string) => textFingerprint(normalizedNoteBody(text));
  expect(mark('abc')).toBe('7aigaz3');
  expect(mark('---\na: 1\n---\nété')).toBe(mark('---\na: 2\nb: 3\n---\ne\u0301te\u0301'));
  expect(mark('été')).not.toBe(mark('étés'));
});

test.each([
  ['its own words', '---\na: 1\n---\n# Titre\n\nUn début… puis\nla suite.', 'Un début puis la'],
  ["none of Orvane's signs", '<!-- orvane-autogen:moc -->\n\n# Titre\n\nUn début.', 'Un début.'],
  ['nothing behind a header without end', '---\na: 1\nb: 2', ''],
])('an excerpt shows %s', (_case, text, excerpt) => {
  expect(noteExcerpt(text, 18)).toBe(excerpt);
});
