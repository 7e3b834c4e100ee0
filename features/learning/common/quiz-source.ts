// The text of a quiz block in a note:
//
//     Q: How long is a night?
//     - [ ] four hours
//     - [x] seven hours
//     > Children need more.

const QUIZ_LIMITS = Object.freeze({
  maxQuestions: 100,
  minOptions: 2,
  maxOptions: 10,
  questionChars: 1000,
  optionChars: 500,
  explanationChars: 2000,
  sourceChars: 200_000,
});

export interface QuizQuestion {
  question: string;
  options: string[];
  /** Indexes of the right options. */
  correct: number[];
  explanation?: string;
  /** In the block, from 1. */
  line: number;
}

export type QuizErrorCode =
  | 'empty'
  | 'option-before-question'
  | 'explanation-before-question'
  | 'option-after-explanation'
  | 'unexpected-line'
  | 'empty-question'
  | 'empty-option'
  | 'too-few-options'
  | 'too-many-options'
  | 'no-correct-option'
  | 'too-many-questions'
  | 'too-long';

export type ParsedQuiz =
  | { ok: true; questions: QuizQuestion[] }
  | { ok: false; error: { code: QuizErrorCode; line: number } };

class QuizFault extends Error {
  readonly error: { code: QuizErrorCode; line: number };
  constructor(code: QuizErrorCode, line: number) {
    super(code);
    this.error = { code, line };
  }
}

export function parseQuizSource(source: string): ParsedQuiz {
  try {
    if (source.length > QUIZ_LIMITS.sourceChars) throw new QuizFault('too-long', 1);
    const questions = readQuestions(source.split(/\r?\n/));
    if (questions.length === 0) throw new QuizFault('empty', 1);
    return { ok: true, questions };
  } catch (error) {
    if (error instanceof QuizFault) return { ok: false, error: error.error };
    throw error;
  }
}

/** A quiz as it stands in a note. */
export function quizBlock(quiz: string, title?: string): string {
  const info = title ? `quiz title="${title.replaceAll('"', "'")}"` : 'quiz';
  return `\`\`\`${info}\n${quiz.trim()}\n\`\`\``;
}

interface OpenQuestion {
  line: number;
  text: string[];
  options: { text: string; isRight: boolean; line: number }[];
  explanation: string[];
}

function readQuestions(lines: readonly string[]): QuizQuestion[] {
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
