import { Text } from '@codemirror/state';
import { expect, test } from 'vitest';
import { mathAtCursor } from './math-at-cursor.ts';

test.each<[string, string, string | null]>([
  ['in an inline formula', 'x $a‸+b$ y', 'a+b'],
  ['before its dollar', 'x ‸$a+b$ y', null],
  ['between two opening dollars', '$‸$x$$', null],
  ['in a display formula on one line', '$$‸x$$', 'x'],
  ['on the lines of a display formula', '$$\na\n‸b\n$$\nc', 'a\nb'],
  ['in an empty one', '$$\n‸\n$$', ''],
  ['below it', '$$\na\n$$\n‸c', null],
  ['in one that nothing closes', 'x\n$$\na‸', 'a'],
  ['in an inline formula being written', 'x $\\alpha‸', '\\alpha'],
  ['between two prices', 'cost $5 and $‸', null],
  ['behind a price with a space', 'price $ 5‸', null],
  ['behind a price', 'for $5.50‸', null],
  ['behind a price and a word', 'max. $100 limit‸', null],
  ['behind a price of so much a month', '$5/month, total‸', null],
  ['behind a price in French', '5$, racine‸', null],
  ['behind a price in a sentence', '$15 a month, over‸', null],
  ['behind a price a month', '$15 a month‸', null],
  ['behind a price in millions', '$3.5M, over‸', null],
  ['behind a price in bold', '**$15** over‸', null],
  ['behind a price from one to another', '$15–20 over‸', null],
  ['behind a price with its sign apart', '15 $, racine‸', null],
  ['in the path of a folder', 'cd $HOME/bin‸', null],
  ['behind the sign of a share', 'bought $TAN‸', null],
  ['in the words of a formula being written', '$\\text{if we are‸', '\\text{if we are'],
  ['in the unit of a number being written', '5$\\mu‸', '\\mu'],
  ['in degrees being written', '20$^\\circ‸', '^\\circ'],
  ['behind a number in a formula being written', 'x $2 \\alpha‸', '2 \\alpha'],
  ['behind a difference', 'x $3-a‸', '3-a'],
  ['behind a number and a letter', 'x $2 a‸', '2 a'],
  ['in inline code', '`$a‸`', null],
  ['between dollars in a fence', '```\n$$\n‸a\n$$\n```', null],
  ['between dollars in a tilde fence', '~~~\n$$\n‸a\n$$\n~~~', 'a'],
])('%s', (_case, marked, tex) => {
  const position = marked.indexOf('‸');
  const text = marked.replace('‸', '');
  const math = mathAtCursor(Text.of(text.split('\n')), position);
  expect(math?.tex ?? null).toBe(tex);
  if (math) expect(text.slice(math.from, math.to)).toBe(tex);
});
