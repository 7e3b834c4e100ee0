// The text of a quiz, in a note or in a file of its own.

import { oneLine } from '#base/common/prose/cuts.ts';
import { readQuizJson } from './json.ts';
import { readQuizMarkdown } from './markdown.ts';
import { type ParsedQuiz, QUIZ_LIMITS, QuizFault, type QuizQuestion } from './rules.ts';

export function parseQuizSource(text: string): ParsedQuiz {
  const source = text.replace(/^\uFEFF/, '');
  const format = /^\s*[{[]/.test(source) ? 'json' : 'markdown';
  try {
    if (source.length > QUIZ_LIMITS.sourceChars) throw new QuizFault('too-long', 1);
    const questions = format === 'json' ? readQuizJson(source) : readQuizMarkdown(source);
    if (questions.length === 0) throw new QuizFault('empty', 1);
    return { ok: true, format, questions };
  } catch (error) {
    if (error instanceof QuizFault) return { ok: false, error: error.error };
    throw error;
  }
}

/** A quiz as it stands in a note. */
export function quizBlock(quiz: string, title?: string | null): string {
  const name = oneLine((title ?? '').replaceAll('"', "'").replaceAll('`', ''));
  const info = name ? `quiz title="${name}"` : 'quiz';
  return `\`\`\`${info}\n${quiz.trim()}\n\`\`\``;
}

/** One question as people would write it, each of its texts on a line. */
export function quizQuestionMarkdown({
  question,
  options,
  correct,
  explanation = '',
}: Omit<QuizQuestion, 'line'>): string {
  const reasons = explanation.trim() === '' ? [] : explanation.trim().split(/\r?\n/);
  return [
    `Q: ${oneLine(question)}`,
    ...options.map((option, at) => `- [${correct.includes(at) ? 'x' : ' '}] ${oneLine(option)}`),
    ...reasons.map((line) => `> ${line.trim()}`.trimEnd()),
  ].join('\n');
}
