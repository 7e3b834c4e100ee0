// What a day begins with: the home page and the ritual, on 10,000 notes.

import { cp } from 'node:fs/promises';
import type { Page } from 'playwright-core';
import { ACCEPTED_TERMS, launchOrvane, makeFolders } from '#e2e/launch.ts';
import { type BenchVault, type Figure, median } from '../figure.ts';
import { watchWork } from '../page-work.ts';

/** Else the ritual opens by itself. */
const SETTINGS = { legal: ACCEPTED_TERMS, behavior: { autoBriefingOnLaunch: false } };
const MORNINGS = 5;
const MOST = 300;
const FRAMES = 100;

export const figures: Figure[] = [
  figure('The home page complete, from its first frame on', ({ home }) => home),
  figure("The ritual's first card", ({ ritual }) => ritual),
  {
    name: 'Moving a card of the home page',
    target: 'at most 16 ms of work a frame',
    async measure(vault) {
      const { moving } = await beginDays(vault);
      return { value: `${moving.toFixed(1)} ms`, isMet: moving <= 16 };
    },
  },
];

interface Days {
  mornings: Morning[];
  /** Milliseconds that the page computes for 95 of 100 frames. */
  moving: number;
}

/**
 * Both in milliseconds, for one reload of the page: `home` between two performance marks, `ritual`
 * from the key press to a card.
 */
interface Morning {
  home: number;
  ritual: number;
}

function figure(name: string, timeOf: (morning: Morning) => number): Figure {
  return {
    name,
    target: `at most ${MOST} ms`,
    async measure(vault) {
      const time = median((await beginDays(vault)).mornings.map(timeOf));
      return { value: `${time.toFixed(0)} ms`, isMet: time <= MOST };
    },
  };
}

/**
 * The three figures share one run of the app, stored as a promise, so whichever is measured first
 * starts it and the others wait for the same result.
 */
let days: Promise<Days> | undefined;

function beginDays(vault: BenchVault): Promise<Days> {
  days ??= measure(vault);
  return days;
}

async function measure({ root }: BenchVault): Promise<Days> {
  const folders = await makeFolders();
  await cp(root, folders.vault, { recursive: true, preserveTimestamps: true });
  const app = await launchOrvane({ folders, settings: SETTINGS });
  try {
    const { page } = app;
    await page.waitForFunction(() => globalThis.__orvaneForceLayoutStats?.().settledAt, undefined, {
      timeout: 120_000,
    });
    await page.waitForTimeout(5000); // the cards keep what they read
    // An init script runs at the start of each document loaded from now on, not in the present
    // one. It therefore has to be added before the first reload in `beginDay`, which waits for its
    // mark.
    await page.addInitScript(watchHome);
    const mornings: Morning[] = [];
    for (let morning = 0; morning < MORNINGS; morning++) mornings.push(await beginDay(page));
    return { mornings, moving: await moveCard(page) };
  } finally {
    await app.close();
  }
}

async function beginDay(page: Page): Promise<Morning> {
  await page.reload();
  // Polls until the mark `bench:home` exists, then answers the time since the hub was painted:
  // marks at 420 and 655 give 235.
  const home = await page.waitForFunction(() => {
    const [complete] = performance.getEntriesByName('bench:home');
    return (
      complete &&
      complete.startTime - performance.getEntriesByName('orvane:hub-paint')[0]!.startTime
    );
  });
  await page.waitForTimeout(3000); // the start is over
  // The watcher returns its promise inside an object, so this call comes back as soon as the
  // listener is in place. A bare promise would be awaited here, before the key that settles it is
  // pressed.
  const shown = await page.evaluateHandle(watchRitual);
  await page.keyboard.press('Control+Alt+r');
  const ritual = await shown.evaluate(({ time }) => time);
  await page.click('.dr-skip-all'); // else the next one goes on where this one was left
  return { home: (await home.jsonValue()) as number, ritual };
}

async function moveCard(page: Page): Promise<number> {
  await page.reload();
  await page.locator('.dash-card').first().waitFor();
  await page.waitForTimeout(5000); // the start is over
  await page.locator('[data-act="toggle-arrange"]').click();
  const { x, y } = (await page.locator('.dash-card-head').first().boundingBox())!;
  await page.mouse.move(x + 10, y + 10);
  await page.mouse.down();
  // Starts after the button is down, so the work of picking up the card is not counted, only that
  // of moving it.
  const computed = await watchWork(page);
  const frames: number[] = [];
  for (let frame = 1; frame <= FRAMES; frame++) {
    const before = await computed();
    // Positions are reckoned from the starting point, not from the last one. The pointer goes 4
    // pixels right and 2 down each frame and ends 400 and 200 away after 100 frames.
    await page.mouse.move(x + 10 + 4 * frame, y + 10 + 2 * frame);
    await page.evaluate(() => new Promise(requestAnimationFrame));
    frames.push((await computed()) - before);
  }
  await page.mouse.up();
  // Index 95 of 100 sorted frames, so the four slowest are left out.
  return frames.toSorted((a, b) => a - b)[Math.floor(FRAMES * 0.95)]!;
}

/** In the page, from its beginning on: marks when no card waits any more. */
function watchHome(): void {
  const look = () => {
    const isPainted = performance.getEntriesByName('orvane:hub-paint').length > 0;
    // The paint mark is needed too: before the hub is painted there are no cards, and a page
    // without placeholders would pass for a complete one.
    const isComplete = isPainted && !document.querySelector('.dash-card .dash-w-skel');
    if (isComplete) performance.mark('bench:home');
    else requestAnimationFrame(look);
  };
  requestAnimationFrame(look);
}

/** In the page: milliseconds from the key to the picture with a card. */
function watchRitual(): { time: Promise<number> } {
  const time = new Promise<number>((resolve) => {
    const onKey = ({ key, timeStamp }: KeyboardEvent) => {
      // Control and Alt send key events of their own before the letter. They are passed over, and
      // the listener stays until the R comes.
      if (key.toLowerCase() !== 'r') return;
      removeEventListener('keydown', onKey, true);
      const look = () => {
        const isShown = document.querySelector('.dr-card[data-kind]') !== null;
        // The event's `timeStamp` and `performance.now()` count from the same origin, so the time
        // also holds any wait before the listener ran.
        if (isShown) resolve(performance.now() - timeStamp);
        else requestAnimationFrame(look);
      };
      requestAnimationFrame(look);
    };
    addEventListener('keydown', onKey, true);
  });
  return { time };
}
