// Starting on a vault of 10,000 notes, and what the running application takes of the machine.

import { chromium } from 'playwright-core';
import {
  type LaunchedOrvane,
  launchOrvane,
  mainProcesses,
  makeFolders,
  until,
} from '#e2e/launch.ts';
import { TERMS_VERSION } from '#features/first-run/common/legal-docs.ts';
import { findBrowser } from '#shell/browser/find-browser.mjs';
import { type Figure, median } from '../figure.ts';
import { traceBrowsers } from '../first-paint.ts';
import { makeVault } from '../make-vault.ts';
import { memoryOf, memoryOfPage } from '../memory.ts';

const WARM_STARTS = 3;
/** A start is surely over then, in ms. */
const START = 4000;
/** How long the page is watched once it has started, in ms. */
const WATCH = 5000;

interface StartReport {
  /** Milliseconds from `npm start` until the page began. */
  origin: number;
  /** Milliseconds from then on; the splash covers the page for the first 1380. */
  paint: number;
  tree: number;
  universe: number;
  /** Milliseconds, from the end of the page's start on. */
  longestTask: number;
  bridgeCall: number;
  /** Megabytes. */
  pageMemory: number;
  mainMemory: number;
}

interface Starts {
  cold: StartReport;
  warm: StartReport[];
  /**
   * How many milliseconds sooner than the page the window showed something, in further starts: the
   * trace that tells it slows them.
   */
  leads: number[];
  /** Milliseconds until the browser alone shows an empty page. */
  bareBrowser: number;
}

let starts: Promise<Starts> | undefined;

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

/** Once for all figures. */
function measureStarts(): Promise<Starts> {
  starts ??= (async () => {
    const folders = await makeFolders();
    makeVault(folders.vault);
    const settings = { legal: { termsAcceptedVersion: TERMS_VERSION, termsAcceptedAt: 1 } };
    const reports: StartReport[] = [];
    const bare: number[] = [];
    for (let start = 0; start <= WARM_STARTS; start++) {
      bare.push(await startBareBrowser());
      const begun = Date.now();
      const isFirst = start === 0;
      const unwatchedFor = isFirst ? 2 * START : START;
      const app = await launchOrvane({ folders, unwatchedFor, ...(isFirst && { settings }) });
      try {
        reports.push(await reportOn(app, begun));
      } finally {
        await app.end();
      }
    }
    const { env, firstPaint } = await traceBrowsers(folders.root);
    const leads: number[] = [];
    for (let start = 1; start <= WARM_STARTS; start++) {
      const app = await launchOrvane({ folders, env, unwatchedFor: START });
      try {
        const { origin, paint } = await app.page.evaluate<StartReport>(`(${readPage})()`);
        leads.push(origin + paint - (await firstPaint(app.page)));
      } finally {
        // The last one removes the vault and all else.
        await (start < WARM_STARTS ? app.end() : app.close());
      }
    }
    const [cold, ...warm] = reports as [StartReport, ...StartReport[]];
    return { cold, warm, leads, bareBrowser: median(bare) };
  })();
  return starts;
}

async function startBareBrowser(): Promise<number> {
  const begun = performance.now();
  const browser = await chromium.launch({ executablePath: findBrowser()! });
  await browser.newPage();
  const time = performance.now() - begun;
  await browser.close();
  return time;
}

async function reportOn(app: LaunchedOrvane, begun: number): Promise<StartReport> {
  const { page } = app;
  const hasStarted = `performance.getEntriesByName('orvane:boot-complete').length > 0`;
  await until(() => page.evaluate<boolean>(hasStarted));
  await page.waitForTimeout(WATCH);
  const inPage = await page.evaluate<StartReport>(`(${readPage})()`);
  return {
    ...inPage,
    origin: inPage.origin - begun,
    pageMemory: await memoryOfPage(page),
    mainMemory: await memoryOf((await mainProcesses(app.folders.data))[0]!),
  };
}

/** Runs in the page. */
async function readPage() {
  const at = (name: string) => performance.getEntriesByName(name)[0]!.startTime;
  const started = at('orvane:boot-complete');
  const tasks = await new Promise<PerformanceEntry[]>((resolve) => {
    new PerformanceObserver((list) => resolve(list.getEntries())).observe({
      ...{ type: 'longtask', buffered: true },
    });
    setTimeout(resolve, 500, []); // none was long
  });
  const late = tasks.filter(({ startTime }) => startTime >= started);
  const calls: number[] = [];
  for (let call = 0; call < 200; call++) {
    const before = performance.now();
    await window.orvane!.app!.info!();
    calls.push(performance.now() - before);
  }
  return {
    origin: performance.timeOrigin,
    paint: at('first-contentful-paint'),
    tree: at('orvane:panels'),
    universe: at('orvane:anim-start'),
    longestTask: Math.max(0, ...late.map(({ duration }) => duration)),
    bridgeCall: calls.sort((a, b) => a - b)[100]!,
  };
}
