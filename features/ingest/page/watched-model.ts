// A model of which one can ask afterwards whether it answered each time, or something is still missing.

import { isExcuse } from '../common/excuse.ts';
import type { Prompt } from './run/ask.ts';

export type Complete = (prompt: Prompt) => Promise<string>;

/** `complete` rejects when nobody answers. */
export function watchModel(complete: Complete) {
  let hasFailed = false;
  let answers = 0;
  let excuses = 0;
  return {
    async complete(prompt: Prompt): Promise<string> {
      try {
        const answer = await complete(prompt);
        answers++;
        if (isExcuse(answer)) excuses++;
        return answer;
      } catch (error) {
        hasFailed = true;
        throw error;
      }
    },
    hasFailed: () => hasFailed,
    /** One of them among many answers may only mean that there was nothing to find. */
    hasOnlyExcuses: () => answers > 0 && excuses === answers,
  };
}
