// Recall by choice: what the note says among what other notes say.

import { cutText, oneLine } from '#base/common/prose/cuts.ts';
import type { KeyIdea } from '#base/common/prose/key-ideas.ts';
import { seededRandom } from '../profile/random.ts';

export interface McqOption {
  /** The key idea's own; "d1", "d2" … for what other notes say. */
  id: string;
  text: string;
  ok: boolean;
}

const OPTION_MAX_CHARS = 220;
const DISTRACTORS = 3;
/** With fewer there is nothing to choose from. */
export const MIN_DISTRACTORS = 2;

/** For a note, always in the same order. */
export function buildMcqOptions(
  ideas: readonly KeyIdea[],
  distractors: readonly string[],
  path: string,
): McqOption[] {
  const options = [
    ...ideas.map(({ id, idea }) => ({ id, text: cutText(idea, OPTION_MAX_CHARS), ok: true })),
    ...distractors.map((text, at) => ({ id: `d${at + 1}`, text, ok: false })),
  ];
  const draw = seededRandom(path);
  for (let last = options.length - 1; last > 0; last--) {
    const at = Math.floor(draw() * (last + 1));
    [options[last], options[at]] = [options[at]!, options[last]!];
  }
  return options;
}

/** A wrong pick takes a right one back. */
export function mcqScore(options: readonly McqOption[], picks: readonly string[]) {
  const picked = options.filter(({ id }) => picks.includes(id));
  const total = options.filter(({ ok }) => ok).length;
  const wrongPicks = picked.filter(({ ok }) => !ok).length;
  const got = Math.max(0, picked.length - 2 * wrongPicks);
  return { got, total, wrongPicks };
}

/** One idea of each other note, of those that were used last. */
export function pickRecallDistractors(
  entries: ReadonlyMap<string, { ideas: readonly KeyIdea[]; at: number }>,
  path: string,
  own: readonly KeyIdea[],
): string[] {
  const nameOf = (idea: string) => oneLine(idea).toLowerCase();
  const used = new Set(own.map(({ idea }) => nameOf(idea)));
  const texts: string[] = [];
  const others = [...entries]
    .filter(([other]) => other !== path)
    .sort(([a, { at }], [b, other]) => other.at - at || (a < b ? -1 : 1));
  for (const [, { ideas }] of others) {
    if (texts.length === DISTRACTORS) break;
    const found = ideas.find(({ idea }) => !used.has(nameOf(idea)));
    if (!found) continue;
    used.add(nameOf(found.idea));
    texts.push(cutText(found.idea, OPTION_MAX_CHARS));
  }
  return texts;
}
