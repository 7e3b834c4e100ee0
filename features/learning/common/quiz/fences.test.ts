import { expect, test } from 'vitest';
import { quizDeckState, quizDecksOf, quizFromBlock } from './deck.ts';
import { appendToLastQuizBlock, scanQuizFences } from './fences.ts';

const QUESTION = 'Q: 2+2?\n- [ ] 3\n- [x] 4';
const quiz = (body: string) => `\`\`\`quiz\n${body}\n\`\`\``;

test('only closed blocks of the note itself are quizzes', () => {
  const text = `\`\`\`\`\n${quiz('inside')}\n\`\`\`\`\n${quiz('a')}\n\`\`\`quiz group="g"\nb\n\`\`\`\n\`\`\`js\n${quiz('c')}`;
  expect(scanQuizFences(text).map(({ body, openLine }) => [body, openLine])).toEqual([['a', 5]]);
});

test.each([
  ['no quiz', 'Note\n\n', `Note\n\n${quiz(QUESTION)}\n`, 0],
  ['a quiz', `${quiz(`${QUESTION}\n\n`)}\nfin`, `${quiz(`${QUESTION}\n\n${QUESTION}`)}\nfin`, 0],
  ['a quiz with a fault', quiz('oops'), `${quiz('oops')}\n\n${quiz(QUESTION)}\n`, 1],
  [
    'a quiz in JSON',
    quiz('[{"q":"a","options":["b","c"],"answer":0}]'),
    `${quiz('[{"q":"a","options":["b","c"],"answer":0}]')}\n\n${quiz(QUESTION)}\n`,
    1,
  ],
])('a question joins a note with %s', (_case, text, next, ordinal) => {
  expect(appendToLastQuizBlock(text, QUESTION)).toEqual({ next, ordinal });
  const other = appendToLastQuizBlock(text.replaceAll('\n', '\r\n'), QUESTION).next;
  expect(other.replaceAll('\r\n', '\n')).toBe(next);
});

test('a question is known by its words, a quiz by its place', () => {
  const text = `---\ntitle: Biologie\n---\n${quiz(`${QUESTION}\n\n${QUESTION}`)}\n\n${quiz('Q: Capital  of FRANCE?\n- [x] Paris\n- [ ] Lyon')}`;
  const [first, second] = quizDecksOf(text, 'Bio.md');
  expect([first!.deckId, first!.deckTitle, second!.deckTitle]).toEqual([
    ...['quiz:7v1gr0:0', 'Biologie', 'Biologie · 2'],
  ]);
  const ids = [...first!.cards, ...second!.cards].map(({ id }) => id);
  expect(ids).toEqual(['quiz:1t0ghs5', 'quiz:1t0ghs5~2', 'quiz:6umur4']);
});

test('an edited option makes the cards that are reviewed out of date', () => {
  const place = { source: 'a.md', ordinal: 0, title: 'T', noteTitle: null };
  const deck = quizFromBlock({ ...place, body: QUESTION }).deck!;
  const cards = deck.cards.map(({ id, question, mcq }) => ({ id, front: question, mcq }));
  const stored = { notebookTitle: 'T', cards };
  const edited = quizFromBlock({ ...place, body: QUESTION.replace('3', '5') }).deck!;
  expect([null, stored].map((known) => quizDeckState(known, deck))).toEqual(['absent', 'synced']);
  expect(quizDeckState(stored, edited)).toBe('outdated');
});
