// Answers that a test gives in place of the person.

import { appendFile, readFile, stat } from 'node:fs/promises';
import { isDeepStrictEqual } from 'node:util';

export interface Question {
  kind: string;
  title?: string | undefined;
  message?: string | undefined;
  detail?: string | undefined;
  buttons?: readonly string[] | undefined;
}

/** Answers a question, or undefined when a person is to answer it. */
export type TestAnswers = (question: Question) => Promise<{ answer: unknown } | undefined>;

/** Each question takes the next answer of the file, which may grow or be written anew meanwhile. */
export function openTestAnswers(unpackaged: boolean): TestAnswers {
  const { ORVANE_E2E, ORVANE_E2E_ANSWERS } = process.env;
  const file = unpackaged && ORVANE_E2E === '1' ? ORVANE_E2E_ANSWERS : undefined;
  let used: unknown[] = [];
  let written = 0;
  return async ({ kind, title = '', message = '', detail = '', buttons = [] }) => {
    if (!file) return undefined;
    const time = await stat(file).then(
      ({ mtimeMs }) => mtimeMs,
      () => 0,
    );
    const answers: unknown[] = await readFile(file, 'utf8').then(JSON.parse, () => []);
    const grew =
      answers.length > used.length && isDeepStrictEqual(answers.slice(0, used.length), used);
    if (time !== written && !grew) used = [];
    written = time;
    const answer = answers[used.length] ?? null;
    if (used.length < answers.length) used = answers.slice(0, used.length + 1);
    const line = JSON.stringify({ kind, title, message, detail, buttons, answer });
    await appendFile(`${file}.log`, `${line}\n`);
    return { answer };
  };
}
