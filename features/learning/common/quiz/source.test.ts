import { expect, test } from 'vitest';
import { parseQuizSource, quizBlock } from './source.ts';

test('a quiz has questions, options and reasons', () => {
  const source =
    'Q: Combien\nd’heures ?\n- [x] sept\n- [ ] neuf\n> Souvent.\n\nq2 : Où ?\n* [X] ici\n+ [x] là';
  expect(parseQuizSource(source)).toEqual({
    ok: true,
    format: 'markdown',
    questions: [
      {
        question: 'Combien d’heures ?',
        options: ['sept', 'neuf'],
        correct: [0],
        line: 1,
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

test.each([
  ['{"items":[{"prompt":"2+2?","choices":["3","4"],"answer":"4"}]}', [1]],
  ['[{"q":"a","options":[{"text":"b","isCorrect":true},{"label":5}],"correct":1}]', [0, 1]],
  ['{"questions":[{"q":"a","options":["b","c"],"answer":5}]}', 'no-correct-option'],
  ['[{"q":"a",\n"options":["b"\n"c"]}]', 'json-invalid'],
  ['{"a":1}', 'json-shape'],
  ['[]', 'empty'],
])('%s gives %j', (source, expected) => {
  const parsed = parseQuizSource(`\uFEFF ${source}`);
  expect(parsed.ok ? parsed.questions[0]?.correct : parsed.error.code).toEqual(expected);
});

test('the title of a quiz cannot end its own quotation', () => {
  expect(quizBlock('Q: a\n', 'Un "test"\n```')).toBe('```quiz title="Un \'test\'"\nQ: a\n```');
});
