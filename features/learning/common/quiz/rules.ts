// What a quiz may hold, and what can be wrong with one.

export const QUIZ_LIMITS = Object.freeze({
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
  | 'json-invalid'
  | 'json-shape'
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
  | { ok: true; format: 'markdown' | 'json'; questions: QuizQuestion[] }
  | { ok: false; error: { code: QuizErrorCode; line: number } };

export class QuizFault extends Error {
  readonly error: { code: QuizErrorCode; line: number };
  constructor(code: QuizErrorCode, line: number) {
    super(code);
    this.error = { code, line };
  }
}
