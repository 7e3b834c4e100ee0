// A quiz as other programs write it, whatever they call its parts.

import { messageOf } from '#base/common/message-of.ts';
import { isRecord, listOf, recordOf, type UnknownRecord } from '#base/common/records.ts';
import { QUIZ_LIMITS, type QuizErrorCode, QuizFault, type QuizQuestion } from './rules.ts';

const LISTS = ['questions', 'items', 'cards', 'quiz'];
const RIGHT = [
  ...['correctAnswerIndex', 'correctIndex', 'answerIndex'],
  ...['correct', 'correctIndexes', 'answer'],
];

/** Throws a `QuizFault` at the first item that is wrong. */
export function readQuizJson(source: string): QuizQuestion[] {
  const value = parsed(source);
  const items = Array.isArray(value)
    ? value
    : LISTS.map((name) => recordOf(value)[name]).find(isList);
  if (!items) throw new QuizFault('json-shape', 1);
  if (items.length > QUIZ_LIMITS.maxQuestions) throw new QuizFault('too-many-questions', 1);
  return items.map((item) => questionIn(item, source));
}

function questionIn(item: unknown, source: string): QuizQuestion {
  if (!isRecord(item)) throw new QuizFault('json-shape', 1);
  const question = textIn(item, ['question', 'prompt', 'text', 'front', 'q']);
  const line = lineOf(question, source);
  const check = (isWrong: boolean, code: QuizErrorCode) => {
    if (isWrong) throw new QuizFault(code, line);
  };
  const { minOptions, maxOptions, questionChars, optionChars, explanationChars } = QUIZ_LIMITS;
  check(question === '', 'empty-question');
  check(question.length > questionChars, 'too-long');
  const choices = valueIn(item, ['options', 'choices', 'answers', 'alternatives']);
  check(!isList(choices), 'too-few-options');
  const options = listOf(choices).map((choice) =>
    isRecord(choice) ? textIn(choice, ['text', 'label', 'value']) : textOf(choice),
  );
  check(options.includes(''), 'empty-option');
  check(options.length < minOptions, 'too-few-options');
  check(options.length > maxOptions, 'too-many-options');
  check(
    options.some(({ length }) => length > optionChars),
    'too-long',
  );
  const correct = rightOptions(item, listOf(choices), options);
  check(correct.length === 0, 'no-correct-option');
  const explanation = textIn(item, ['explanation', 'rationale', 'hint']);
  check(explanation.length > explanationChars, 'too-long');
  return { question, options, correct, ...(explanation && { explanation }), line };
}

/** Named by their place or their text, or marked themselves. */
function rightOptions(item: UnknownRecord, choices: unknown[], options: string[]): number[] {
  const named = RIGHT.flatMap((name) => item[name]).map((value) =>
    typeof value === 'string' ? options.indexOf(value.trim()) : value,
  );
  const marked = choices.flatMap((choice, at) => {
    const { isCorrect, correct } = recordOf(choice);
    return isCorrect === true || correct === true ? at : [];
  });
  const right = new Set([...named, ...marked]);
  return options.flatMap((_, at) => (right.has(at) ? at : []));
}

function parsed(source: string): unknown {
  try {
    return JSON.parse(source);
  } catch (error) {
    throw new QuizFault('json-invalid', errorLine(messageOf(error), source));
  }
}

/** Where the reader says so; else the first line. */
function errorLine(message: string, source: string): number {
  const line = /\bline (\d+)/.exec(message)?.[1];
  if (line !== undefined) return Number(line);
  const position = /\bposition (\d+)/.exec(message)?.[1];
  return position === undefined ? 1 : linesTo(source, Number(position));
}

/** Where the text of a question first stands, as JSON writes it. */
function lineOf(question: string, source: string): number {
  const at = question === '' ? -1 : source.indexOf(JSON.stringify(question).slice(1, -1));
  return at === -1 ? 1 : linesTo(source, at);
}

function linesTo(source: string, position: number): number {
  return source.slice(0, position).split('\n').length;
}

function valueIn(item: UnknownRecord, names: readonly string[]): unknown {
  const name = names.find((name) => item[name] !== undefined);
  return name === undefined ? undefined : item[name];
}

function textIn(item: UnknownRecord, names: readonly string[]): string {
  return textOf(valueIn(item, names));
}

function textOf(value: unknown): string {
  return typeof value === 'string' || typeof value === 'number' ? String(value).trim() : '';
}

function isList(value: unknown): value is unknown[] {
  return Array.isArray(value);
}
