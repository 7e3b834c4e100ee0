import { expect, test } from 'vitest';
import { mergeTexts, textChanges } from './merge.ts';
import type { TextChange } from './text-change.ts';

test.each([
  [
    'other paragraphs',
    'one\n\ntwo\n\nthree',
    'ONE\n\ntwo\n\nthree',
    'one\n\ntwo\n\nTHREE',
    'ONE\n\ntwo\n\nTHREE',
  ],
  [
    'neighbouring lines',
    '- [ ] a\n- [ ] b',
    '- [x] a\n- [ ] b',
    '- [ ] a\n- [x] b',
    '- [x] a\n- [x] b',
  ],
  ['the end, which both wrote on', 'a\n', 'a\nmine', 'a\ntheirs\n', 'a\ntheirs\nmine'],
  ['the end, a line each', 'a\n', 'a\nmine\n', 'a\ntheirs\n', 'a\ntheirs\nmine\n'],
  ['the end, without a line feed', 'a\n', 'a\nmine', 'a\ntheirs', 'a\ntheirs\nmine'],
  ['an empty note', '', 'mine', 'theirs\n', 'theirs\nmine'],
  [
    'the last line, and lines behind it',
    'a\nlast',
    'a\nlast, mine',
    'a\nlasttheirs\nmore\n',
    'a\nlast, mine\ntheirs\nmore\n',
  ],
  ['one empty line', 'a\n\nb', 'a\nmine\nb', 'a\ntheirs\nb', 'a\ntheirs\nmine\nb'],
  ['new lines in one place', 'a\nb', 'a\nmine\nb', 'a\ntheirs\nb', 'a\ntheirs\nmine\nb'],
  [
    'a line that I wrote anew, and one after it',
    'a\nb\nc',
    'A\nB\nB\nc',
    'a\nx\nb\nc',
    'x\nA\nB\nB\nc',
  ],
  ['a line that the other took out', 'a\nb\nc', 'a\nb\nc!', 'b\nc', 'b\nc!'],
  ['the same, twice', 'a\nb', 'a\nB\nc', 'a\nB\nc', 'a\nB\nc'],
  ['the same and more', 'a\nb\nc\nd', 'A\nb\nc\nd', 'A\nb\nc\nD', 'A\nb\nc\nD'],
])('changes of %s come together', (_case, base, mine, theirs, text) => {
  expect(mergeTexts(base, mine, theirs)).toEqual({ text, isComplete: true });
});

test.each([
  ['the last line', 'a\nb', 'a\nmine', 'a\ntheirs\nmore\n', 'a\nmine\nmore\n'],
  ['the same line', 'a\nb\nc', 'a\nmine\nc', 'A\ntheirs\nc', 'A\nmine\nc'],
  ['a line that the other took out', 'a\nb\nc', 'a\nb, mine\nc', 'a\nc', 'a\nb, mine\nc'],
])('where both changed %s, mine stays', (_case, base, mine, theirs, text) => {
  expect(mergeTexts(base, mine, theirs)).toEqual({ text, isComplete: false });
});

test('any text is reached line by line, the lines that stay untouched', () => {
  let seed = 7;
  const random = (limit: number) => (seed = (seed * 48_271) % 2_147_483_647) % limit;
  const text = () => Array.from({ length: random(12) }, () => 'abc '[random(4)]).join('\n');
  for (let round = 0; round < 3000; round++) {
    const [before, after] = [text(), text()];
    expect(applied(before, textChanges(before, after)), JSON.stringify([before, after])).toBe(
      after,
    );
  }
  expect(textChanges('a\nb\nc', 'a!\nb\nc!')).toEqual([
    { from: 1, to: 1, insert: '!' },
    { from: 5, to: 5, insert: '!' },
  ]);
});

test('two long texts without a common line cost no more than a moment', () => {
  const lines = (name: string) => Array.from({ length: 40_000 }, (_, at) => `${name} ${at}`);
  const start = performance.now();
  expect(mergeTexts(lines('a').join('\n'), lines('b').join('\n'), 'c').isComplete).toBe(false);
  expect(performance.now() - start).toBeLessThan(10_000);
});

function applied(text: string, changes: readonly TextChange[]): string {
  return changes.reduceRight(
    (result, { from, to, insert }) => result.slice(0, from) + insert + result.slice(to),
    text,
  );
}
