import { expect, test } from 'vitest';
import { noteBlockMap } from './block-map.ts';

const blocksOf = (text: string) => {
  const map = noteBlockMap(text);
  return text.split('\n').map((_line, index) => map.blockOf(index + 1));
};

test.each([
  ['no text', '', [-1]],
  ['only a header', '---\na: b\n---\n', [-1, -1, -1, -1]],
  ['a blank line belongs to what follows', 'a\n\nb\n\n', [0, 1, 1, 1, 1]],
  ['the header and the lines behind it', '---\na: b\n---\n\n# c\nd', [-1, -1, -1, -1, 0, 1]],
  ['code with blank lines in it', 'a\n```js\n\nb\n```\nc', [0, 1, 1, 1, 1, 2]],
  [
    'code on one line, and code that ends behind text',
    '```a```\nb\nc ```\nd\n``` e\nf\n\ng',
    [0, 1, 1, 1, 1, 1, 2, 2],
  ],
  [
    'tabs of one group',
    '```js group=a\n1\n```\n\n```ts group=a\n2\n```\nb',
    [0, 0, 0, 0, 0, 0, 0, 1],
  ],
  ['a formula on its own lines', 'a\n$$\nb\n$$\nc', [0, 1, 1, 1, 2]],
  ['a table', 'a\n|b|\n|-|\n|c|\nd', [0, 1, 1, 1, 2]],
  ['a quote with text under it', '> a\n> b\nc', [0, 0, 1]],
  ['another kind of list', '- a\n  1. b\n\tc\n1. d', [0, 0, 0, 1]],
])('%s', (_case, text, blocks) => {
  expect(blocksOf(text)).toEqual(blocks);
  expect(blocksOf(text.replaceAll('\n', '\r\n'))).toEqual(blocks);
});
