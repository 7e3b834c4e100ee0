import { expect, test } from 'vitest';
import { createThoughtFilter, withoutThoughts } from './thoughts.ts';

test.each([
  ['<think>Hm, <b>seven</b>?</think>\n\nSeven hours.', 'Seven hours.'],
  ['\n<think>a</think> <think>b</think>Seven.', 'Seven.'],
  ['<think>Hm, seven? Or', ''],
  ['<thinking> is a tag.', '<thinking> is a tag.'],
  ['Write <think>x</think> around it.', 'Write <think>x</think> around it.'],
  ['  - indented', '  - indented'],
  ['<thi', '<thi'],
  ['', ''],
])('%j is the answer %j, whole or letter by letter', (reply, answer) => {
  expect(withoutThoughts(reply)).toBe(answer);
  const filter = createThoughtFilter();
  const letters = [...reply].map((letter) => filter.pass(letter));
  expect(letters.join('') + filter.rest()).toBe(answer);
});

test.each([
  ['Hm, {"seven"}?\n</think>\n\nSeven hours.', 'Seven hours.'],
  ['A thought ends with </think>, always.', 'A thought ends with </think>, always.'],
  ['So:\n<think>\nx\n</think>\naround it', 'So:\n<think>\nx\n</think>\naround it'],
])('%j, whose thoughts began before it, is the answer %j', (reply, answer) => {
  expect(withoutThoughts(reply)).toBe(answer);
});
