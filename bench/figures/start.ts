// Starting on a vault of 10,000 notes, and what the running application takes of the machine.

import { type Figure, median } from '../figure.ts';
import { measureStarts, type StartReport, type Starts } from '../starts.ts';

export const figures: Figure[] = [
  {
    name: 'Next start: first paint',
    target: 'at most 1000 ms',
    async measure() {
      const { warm, leads, bareBrowser } = await measureStarts();
      const time = median(warm.map(({ origin, paint }) => origin + paint)) - median(leads);
      const value = `${time.toFixed(0)} ms (the browser alone: ${bareBrowser.toFixed(0)} ms)`;
      return { value, isMet: time <= 1000 };
    },
  },
  pageFigure('Next start: the folder tree stands', 1500, 'tree', ({ warm }) => warm),
  pageFigure('Next start: first picture of the universe', 1500, 'universe', ({ warm }) => warm),
  pageFigure('First start: first picture of the universe', 3000, 'universe', ({ cold }) => [cold]),
  smallFigure('Longest task of the page once started', 50, 'ms', 'longestTask'),
  smallFigure('A call from the page to the main process', 1, 'ms', 'bridgeCall'),
  smallFigure("Memory of the page's process", 400, 'MB', 'pageMemory'),
  smallFigure('Memory of the main process', 300, 'MB', 'mainMemory'),
];

/** Counted as the page's own timeline does; beside it the time since `npm start`. */
function pageFigure(
  name: string,
  most: number,
  key: 'tree' | 'universe',
  startsOf: (starts: Starts) => StartReport[],
): Figure {
  return {
    name,
    target: `at most ${most} ms`,
    async measure() {
      const reports = startsOf(await measureStarts());
      const ofPage = median(reports.map((report) => report[key]));
      const inAll = median(reports.map((report) => report.origin + report[key]));
      const value = `${ofPage.toFixed(0)} ms (since npm start: ${inAll.toFixed(0)} ms)`;
      return { value, isMet: ofPage <= most };
    },
  };
}

function smallFigure(name: string, most: number, unit: string, key: keyof StartReport): Figure {
  return {
    name,
    target: `at most ${most} ${unit}`,
    async measure() {
      const value = median((await measureStarts()).warm.map((start) => start[key]));
      return { value: `${value.toFixed(most < 10 ? 2 : 0)} ${unit}`, isMet: value <= most };
    },
  };
}
