// Starts the application several times on one vault, and tells how long it took and what it cost.

import { existsSync } from 'node:fs';
import { rm } from 'node:fs/promises';
import { chromium, type Page } from 'playwright-core';
import {
  ACCEPTED_TERMS,
  type Folders,
  type LaunchedOrvane,
  launchOrvane,
  mainProcesses,
  makeFolders,
  until,
} from '#e2e/launch.ts';
import { findBrowser } from '#shell/browser/find-browser.mjs';
import { median } from './figure.ts';
import { traceBrowsers } from './first-paint.ts';
import { makeVault } from './make-vault.ts';
import { memoryOf, memoryOfPage } from './memory.ts';

const WARM_STARTS = 3;
/** A start on 10,000 notes is surely over then, in ms. */
const START = 4000;
/** How long the page is watched once it has started, in ms. */
const WATCH = 5000;
/** Everything that a start leaves to be done later is done then, in ms. */
const REST = 35_000;

export interface StartReport {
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

export interface Starts {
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

/** Once for all figures. */
export function measureStarts(): Promise<Starts> {
  starts ??= (async () => {
    const folders = await makeFolders();
    makeVault(folders.vault);
    const reports: StartReport[] = [];
    const bare: number[] = [];
    for (let start = 0; start <= WARM_STARTS; start++) {
      bare.push(await startBareBrowser());
      reports.push(await startOn(folders, start === 0 ? 2 * START : START));
    }
    const { env, firstPaint } = await traceBrowsers(folders.root);
    const leads: number[] = [];
    for (let start = 1; start <= WARM_STARTS; start++) {
      const app = await launchOrvane({ folders, env, unwatchedFor: START });
      try {
        await untilStarted(app.page);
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

/**
 * Starts on a larger vault and on the usual one in turns, both opened before: whatever else the machine
 * does slows the ones like the others. And what the application takes in the end on the larger one.
 */
export async function measureLargeStarts(
  notes: number,
): Promise<{ usual: StartReport[]; large: StartReport[]; restingMemory: number }> {
  const [usualFolders, largeFolders] = [await makeFolders(), await makeFolders()];
  try {
    makeVault(usualFolders.vault);
    makeVault(largeFolders.vault, { notes });
    await startOn(usualFolders, 2 * START);
    await startOn(largeFolders, 6 * START);
    const [usual, large]: [StartReport[], StartReport[]] = [[], []];
    for (let start = 1; start <= WARM_STARTS; start++) {
      usual.push(await startOn(usualFolders, 2 * START));
      large.push(await startOn(largeFolders, 2 * START));
    }
    const app = await launchOrvane({ folders: largeFolders, unwatchedFor: REST });
    const restingMemory = await memoryOf((await mainProcesses(largeFolders.data))[0]!);
    await app.end();
    return { usual, large, restingMemory };
  } finally {
    for (const { root } of [usualFolders, largeFolders]) {
      await rm(root, { recursive: true, force: true, maxRetries: 5 });
    }
  }
}

async function startOn(folders: Folders, unwatchedFor: number): Promise<StartReport> {
  const begun = Date.now();
  const settings = { legal: ACCEPTED_TERMS };
  const isFirst = !existsSync(folders.data);
  const app = await launchOrvane({ folders, unwatchedFor, ...(isFirst && { settings }) });
  try {
    return await reportOn(app, begun);
  } finally {
    await app.end();
  }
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
  await untilStarted(page);
  await page.waitForTimeout(WATCH);
  const inPage = await page.evaluate<StartReport>(`(${readPage})()`);
  return {
    ...inPage,
    origin: inPage.origin - begun,
    pageMemory: await memoryOfPage(page),
    mainMemory: await memoryOf((await mainProcesses(app.folders.data))[0]!),
  };
}

/** On a busy machine that takes longer than it was left alone. */
async function untilStarted(page: Page): Promise<void> {
  const hasStarted = `performance.getEntriesByName('orvane:boot-complete').length > 0`;
  await until(() => page.evaluate<boolean>(hasStarted));
}

/** Runs in the page. */
async function readPage() {
  const at = (name: string) => performance.getEntriesByName(name)[0]!.startTime;
  const started = at('orvane:boot-complete');
  const tasks = await new Promise<PerformanceEntry[]>((resolve) => {
    new PerformanceObserver((list) => resolve(list.getEntries())).observe({
      type: 'longtask',
      buffered: true,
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
