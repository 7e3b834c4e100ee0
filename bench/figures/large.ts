// A vault five times as large: the start must not be five times as long.

import { type Figure, median } from '../figure.ts';
import { measureLargeStarts, type StartReport } from '../starts.ts';

const NOTES = 50_000;
const MOST_TIMES = 1.5;
const MOST_MEMORY = 400;

let starts: ReturnType<typeof measureLargeStarts> | undefined;
/**
 * Both figures read from one set of starts, which the first of them to be measured sets going. The
 * stored promise keeps the starts from being repeated.
 */
const startsOnLarge = () => (starts ??= measureLargeStarts(NOTES));

export const figures: Figure[] = [
  {
    name: `Next start on ${NOTES} notes: first picture of the universe`,
    target: `at most ${MOST_TIMES} × that on 10000`,
    async measure() {
      const starts = await startsOnLarge();
      const [usual, large] = [sinceStart(starts.usual), sinceStart(starts.large)];
      // A ratio of medians: 1800 ms against 1500 ms gives 1.20 and meets the target.
      const times = large / usual;
      const value = `${times.toFixed(2)} × (${large.toFixed(0)} ms since npm start)`;
      return { value, isMet: times <= MOST_TIMES };
    },
  },
  {
    name: `Memory of the main process at rest, ${NOTES} notes`,
    target: `at most ${MOST_MEMORY} MB`,
    async measure() {
      const memory = (await startsOnLarge()).restingMemory;
      return { value: `${memory.toFixed(0)} MB`, isMet: memory <= MOST_MEMORY };
    },
  },
];

function sinceStart(reports: readonly StartReport[]): number {
  // The two parts are added within each report before the median is taken, as the median of sums
  // can differ from the sum of medians.
  return median(reports.map(({ origin, universe }) => origin + universe));
}
