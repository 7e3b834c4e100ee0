// Tells what a model was asked for from what it says instead.

const MOST_CHARS = 400;

/** A few sentences where headings, a list, links or JSON were asked for. Saying nothing is no excuse. */
export function isExcuse(answer: string): boolean {
  const isSaid = /\p{L}/u.test(answer) && answer.trim().length < MOST_CHARS;
  return isSaid && !/[[{]|^\s*(?:#|[-*•]\s)/m.test(answer);
}
