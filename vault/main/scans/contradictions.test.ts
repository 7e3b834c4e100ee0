import { expect, test } from 'vitest';
import { createAnswer } from './contradictions.ts';

test('a contradiction is a link in the lines below the callout that names it', () => {
  const answer = createAnswer();
  answer.add('a.md', '> [!Contradiction] title [[X]]\n> see [[ Y |why]] and ![[Z#part]]\n[[Y]]\n');
  answer.add('b.md', 'text\n> [!contradiction]\n> [[Y]]'); // it has no end yet
  for (let at = 0; at < 9; at++) answer.add(`${at}.md`, '[[Y]] [[]] [[#part]]');
  const { contradictions, linkCounts } = answer.value();
  expect(contradictions).toEqual([
    { a: 'a.md', b: 'Y' },
    { a: 'a.md', b: 'Z' },
  ]);
  expect(Object.keys(linkCounts)).toEqual(['X', 'Y', 'Z']);
  expect(linkCounts.Y).toEqual({
    count: 12,
    citers: ['a.md', 'b.md', '0.md', '1.md', '2.md', '3.md', '4.md', '5.md'],
  });
});
