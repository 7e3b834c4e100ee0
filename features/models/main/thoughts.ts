// Some models think aloud before they answer, between <think> and </think>: a server of one's own often
// passes that on as text.

import { afterThoughts } from '../common/thoughts.ts';

const BEGIN = '<think>';
const END = '</think>';

export function withoutThoughts(text: string): string {
  const filter = createThoughtFilter();
  return afterThoughts(filter.pass(text) + filter.rest());
}

/** For an answer that comes in pieces. Thoughts without an end are thoughts to the last word. */
export function createThoughtFilter() {
  let held = '';
  let state: 'begin' | 'thought' | 'answer' = 'begin';
  let hasThought = false;

  return {
    /** What can be shown now. */
    pass(delta: string): string {
      if (state === 'answer') return delta;
      held += delta;
      for (;;) {
        if (state === 'thought') {
          const end = held.indexOf(END);
          if (end === -1) {
            held = held.slice(1 - END.length); // its end may come in two pieces
            return '';
          }
          held = held.slice(end + END.length);
          state = 'begin';
        }
        const begun = held.trimStart();
        if (BEGIN.startsWith(begun)) return '';
        if (!begun.startsWith(BEGIN)) {
          state = 'answer';
          return hasThought ? begun : held;
        }
        held = begun.slice(BEGIN.length);
        state = 'thought';
        hasThought = true;
      }
    },
    /** What was held back and turned out to be text. */
    rest: () => (state === 'begin' && !hasThought ? held : ''),
  };
}
