// Tells what a model was asked for from what it says instead.

const MOST_CHARS = 400;

/** Nothing, or a few sentences where headings, a list, links or JSON were asked for. */
export function isExcuse(answer: string): boolean {
  return answer.trim().length < MOST_CHARS && !/[[{]|^\s*(?:#|[-*•]\s)/m.test(answer);
}
