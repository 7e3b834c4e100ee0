// A model of which one can ask afterwards whether it answered each time: what it was to say is missing else.

import type { Prompt } from './run/ask.ts';

export type Complete = (prompt: Prompt) => Promise<string>;

/** `complete` rejects when nobody answers. */
export function watchModel(complete: Complete) {
  let hasFailed = false;
  return {
    async complete(prompt: Prompt): Promise<string> {
      try {
        return await complete(prompt);
      } catch (error) {
        hasFailed = true;
        throw error;
      }
    },
    hasFailed: () => hasFailed,
  };
}
