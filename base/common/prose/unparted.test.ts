import { expect, test } from 'vitest';
import { joinWords, partWords } from './unparted.ts';

test.each([
  ['Japanese', '庭の木。', '庭 の 木。'],
  ['Chinese', '我喜欢绿茶', '我 喜欢 绿茶'],
  ['two scripts', 'Orvaneの木2本, oui', 'Orvane の 木 2 本, oui'],
  ['a script with blanks', 'Le thé  vert, чай', 'Le thé  vert, чай'],
])('words of %s stand apart', (_case, text, parted) => {
  expect(partWords(text)).toBe(parted);
});

test('words are shown as their text has them', () => {
  expect(joinWords('gnome の 木 a b')).toBe('gnome の木 a b');
});
