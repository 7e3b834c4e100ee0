import { expect, test } from 'vitest';
import { parseQuizSource, quizBlock } from './quiz-source.ts';

test('a quiz has questions, options and reasons', () => {
  const source =
    'Q: Combien\nd’heures ?\n- [x] sept\n- [ ] neuf\n> Souvent.\n\nq2 : Où ?\n* [X] ici\n+ [x] là';
  expect(parseQuizSource(source)).toEqual({
    ok: true,
    questions: [
      {
        ...{ question: 'Combien d’heures ?', options: ['sept', 'neuf'], correct: [0], line: 1 },
        explanation: 'Souvent.',
      },
      { question: 'Où ?', options: ['ici', 'là'], correct: [0, 1], line: 7 },
    ],
  });
});

test.each([
  ['', 'empty', 1],
  ['- [ ] a', 'option-before-question', 1],
  ['> a', 'explanation-before-question', 1],
  ['Q:', 'empty-question', 1],
  ['Q: a\n- [ ]', 'empty-option', 2],
  ['Q: a\n- [x] b', 'too-few-options', 1],
  ['Q: a\n- [ ] b\n- [ ] c', 'no-correct-option', 1],
  ['Q: a\n- [x] b\n> c\n- [ ] d', 'option-after-explanation', 4],
  ['Q: a\n- [x] b\nc', 'unexpected-line', 3],
  [`Q: a${'\n- [x] b'.repeat(11)}`, 'too-many-options', 12],
])('%j is refused: %s', (source, code, line) => {
  expect(parseQuizSource(source)).toEqual({ ok: false, error: { code, line } });
});

test('the title of a quiz cannot end its own quotation', () => {
  expect(quizBlock('Q: a\n', 'Un "test"')).toBe('```quiz title="Un \'test\'"\nQ: a\n```');
});
