// The quizzes of a note: fenced blocks of the language "quiz".

import { parseFenceInfo } from '#features/rendering/common/fences.ts';
import { parseQuizSource, quizBlock } from './source.ts';

export interface QuizFence {
  /** Among the quizzes of the note, from 0. */
  ordinal: number;
  title: string | null;
  body: string;
  /** From 0. */
  openLine: number;
  closeLine: number;
}

const OPENING = /^[ \t]*(`{3,})([^`]*)$/;

/** A block that nobody closed ends the search: all that follows belongs to it. */
export function scanQuizFences(text: string): QuizFence[] {
  const lines = text.split(/\r?\n/);
  const found: QuizFence[] = [];
  for (let openLine = 0; openLine < lines.length; openLine++) {
    const [, ticks, info] = OPENING.exec(lines[openLine]!) ?? [];
    if (ticks === undefined) continue;
    const closing = new RegExp(`^[ \\t]*\`{${ticks.length},}[ \\t]*$`);
    const closeLine = lines.findIndex((line, at) => at > openLine && closing.test(line));
    if (closeLine === -1) break;
    const { lang, group, title } = parseFenceInfo(info);
    if (lang === 'quiz' && !group) {
      const body = lines.slice(openLine + 1, closeLine).join('\n');
      found.push({ ordinal: found.length, title, body, openLine, closeLine });
    }
    openLine = closeLine;
  }
  return found;
}

/** The note with one more quiz at its end. */
export function appendQuizBlock(text: string, quiz: string, title?: string | null): string {
  const before = text.trimEnd();
  return `${before && `${before}\n\n`}${quizBlock(quiz, title)}\n`;
}

/**
 * The note with one more question: in its last quiz, or in one of its own where that quiz could not be
 * read with it.
 */
export function appendToLastQuizBlock(
  text: string,
  question: string,
): { next: string; ordinal: number } {
  const quizzes = scanQuizFences(text);
  const last = quizzes.at(-1);
  const before = last?.body.trimEnd() ?? '';
  const body = before ? `${before}\n\n${question}` : question;
  if (!last || !parseQuizSource(body).ok) {
    return { next: appendQuizBlock(text, question), ordinal: quizzes.length };
  }
  const lines = text.split(/\r?\n/);
  const { openLine, closeLine, ordinal } = last;
  const next = [...lines.slice(0, openLine + 1), ...body.split('\n'), ...lines.slice(closeLine)];
  return { next: next.join(text.includes('\r\n') ? '\r\n' : '\n'), ordinal };
}
