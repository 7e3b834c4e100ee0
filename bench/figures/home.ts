// What a day begins with: the home page and the ritual, on 10,000 notes.

import { cp } from 'node:fs/promises';
import type { Page } from 'playwright-core';
import { ACCEPTED_TERMS, launchOrvane, makeFolders } from '#e2e/launch.ts';
import { type BenchVault, type Figure, median } from '../figure.ts';

const MORNINGS = 5;
const MOST = 300;

export const figures: Figure[] = [
  figure('The home page complete, from its first frame on', ({ home }) => home),
  figure("The ritual's first card", ({ ritual }) => ritual),
];

interface Morning {
  home: number;
  ritual: number;
}

function figure(name: string, timeOf: (morning: Morning) => number): Figure {
  return {
    name,
    target: `at most ${MOST} ms`,
    async measure(vault) {
      const time = median((await beginDays(vault)).map(timeOf));
      return { value: `${time.toFixed(0)} ms`, isMet: time <= MOST };
    },
  };
}

let mornings: Promise<Morning[]> | undefined;

function beginDays(vault: BenchVault): Promise<Morning[]> {
  mornings ??= measure(vault);
  return mornings;
}

async function measure({ root }: BenchVault): Promise<Morning[]> {
  const folders = await makeFolders();
  await cp(root, folders.vault, { recursive: true, preserveTimestamps: true });
  const app = await launchOrvane({ folders, settings: { legal: ACCEPTED_TERMS } });
  try {
    const { page } = app;
    await page.waitForFunction(() => globalThis.__orvaneForceLayoutStats?.().settledAt, undefined, {
      timeout: 120_000,
    });
    await page.waitForTimeout(5000); // the cards keep what they read
    await page.addInitScript(watchHome);
    const found: Morning[] = [];
    for (let morning = 0; morning < MORNINGS; morning++) found.push(await beginDay(page));
    return found;
  } finally {
    await app.close();
  }
}

async function beginDay(page: Page): Promise<Morning> {
  await page.reload();
  const home = await page.waitForFunction(() => {
    const [complete] = performance.getEntriesByName('bench:home');
    return (
      complete &&
      complete.startTime - performance.getEntriesByName('orvane:hub-paint')[0]!.startTime
    );
  });
  await page.waitForTimeout(3000); // the start is over
  const shown = page.evaluate(ritualTime);
  await page.keyboard.press('Control+Alt+r');
  const ritual = await shown;
  await page.click('.dr-skip-all'); // else the next one goes on where this one was left
  return { home: (await home.jsonValue()) as number, ritual };
}

/** In the page, from its beginning on: marks when no card waits any more. */
function watchHome(): void {
  const look = () => {
    const isPainted = performance.getEntriesByName('orvane:hub-paint').length > 0;
    const isComplete = isPainted && !document.querySelector('.dash-card .dash-w-skel');
    if (isComplete) performance.mark('bench:home');
    else requestAnimationFrame(look);
  };
  requestAnimationFrame(look);
}

/** In the page: milliseconds from the key to the picture with a card. */
function ritualTime(): Promise<number> {
  return new Promise((resolve) => {
    const onKey = ({ key, timeStamp }: KeyboardEvent) => {
      if (key.toLowerCase() !== 'r') return;
      removeEventListener('keydown', onKey, true);
      const look = () => {
        const isShown = document.querySelector('.dr-card[data-kind]') !== null;
        if (isShown) resolve(performance.now() - timeStamp);
        else requestAnimationFrame(look);
      };
      requestAnimationFrame(look);
    };
    addEventListener('keydown', onKey, true);
  });
}
