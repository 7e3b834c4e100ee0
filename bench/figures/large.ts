// A vault five times as large: the start must not be five times as long.

import { type Figure, median } from '../figure.ts';
import { measureLargeStarts, measureStarts, type StartReport } from '../starts.ts';

const NOTES = 50_000;
const MOST_TIMES = 1.5;
const MOST_MEMORY = 400;

let starts: Promise<StartReport[]> | undefined;
const startsOnLarge = () => (starts ??= measureLargeStarts(NOTES));

export const figures: Figure[] = [
  {
    name: `Next start on ${NOTES} notes: first picture of the universe`,
    target: `at most ${MOST_TIMES} × that on 10000`,
    async measure() {
      const usual = sinceStart((await measureStarts()).warm);
      const large = sinceStart(await startsOnLarge());
      const times = large / usual;
      const value = `${times.toFixed(2)} × (${large.toFixed(0)} ms since npm start)`;
      return { value, isMet: times <= MOST_TIMES };
    },
  },
  {
    name: `Memory of the main process, ${NOTES} notes`,
    target: `at most ${MOST_MEMORY} MB`,
    async measure() {
      const memory = median((await startsOnLarge()).map(({ mainMemory }) => mainMemory));
      return { value: `${memory.toFixed(0)} MB`, isMet: memory <= MOST_MEMORY };
    },
  },
];

function sinceStart(reports: readonly StartReport[]): number {
  return median(reports.map(({ origin, universe }) => origin + universe));
}
