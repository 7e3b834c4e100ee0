// A quiz as people write it:
//
//     Q: How long is a night?
//     - [ ] four hours
//     - [x] seven hours
//     > Children need more.

import { QUIZ_LIMITS, QuizFault, type QuizQuestion } from './rules.ts';

interface OpenQuestion {
  line: number;
  text: string[];
  options: { text: string; isRight: boolean; line: number }[];
  explanation: string[];
}

/** Throws a `QuizFault` at the first line that is wrong. */
export function readQuizMarkdown(source: string): QuizQuestion[] {
  const lines = source.split(/\r?\n/);
  const questions: QuizQuestion[] = [];
  let current: OpenQuestion | undefined;
  const close = () => {
    if (current) questions.push(closedQuestion(current));
    if (questions.length > QUIZ_LIMITS.maxQuestions) throw new QuizFault('too-many-questions', 1);
  };
  for (const [index, source] of lines.entries()) {
    const line = index + 1;
    const text = source.trim();
    if (text === '' || /^-{3,}$/.test(text)) continue;
    const question = /^q\d*\s*:(.*)$/i.exec(text)?.[1]?.trim();
    const [isOption, box, option = ''] = /^[-*+]\s+\[([ xX])\](?:\s+(.*))?$/.exec(text) ?? [];
    if (question !== undefined) {
      close();
      if (question === '') throw new QuizFault('empty-question', line);
      current = { line, text: [question], options: [], explanation: [] };
    } else if (isOption) {
      if (!current) throw new QuizFault('option-before-question', line);
      if (current.explanation.length > 0) throw new QuizFault('option-after-explanation', line);
      if (option === '') throw new QuizFault('empty-option', line);
      current.options.push({ text: option, isRight: box !== ' ', line });
    } else if (text.startsWith('>')) {
      if (!current) throw new QuizFault('explanation-before-question', line);
      current.explanation.push(text.slice(1).trim());
    } else {
      if (!current || current.options.length > 0) throw new QuizFault('unexpected-line', line);
      current.text.push(text);
    }
  }
  close();
  return questions;
}

function closedQuestion({ line, text, options, explanation: lines }: OpenQuestion): QuizQuestion {
  const { minOptions, maxOptions, questionChars, optionChars, explanationChars } = QUIZ_LIMITS;
  const question = text.join(' ');
  if (question.length > questionChars) throw new QuizFault('too-long', line);
  if (options.length < minOptions) throw new QuizFault('too-few-options', line);
  const extra = options[maxOptions];
  if (extra) throw new QuizFault('too-many-options', extra.line);
  const long = options.find((option) => option.text.length > optionChars);
  if (long) throw new QuizFault('too-long', long.line);
  const correct = options.flatMap(({ isRight }, index) => (isRight ? [index] : []));
  if (correct.length === 0) throw new QuizFault('no-correct-option', line);
  const explanation = lines.join('\n').trim();
  if (explanation.length > explanationChars) throw new QuizFault('too-long', line);
  return {
    question,
    options: options.map((option) => option.text),
    correct,
    ...(explanation && { explanation }),
    line,
  };
}
