// Finding one's way in a large vault: opening the folder tree, and scrolling through all of it.

import type { Page } from 'playwright-core';
import { ACCEPTED_TERMS, launchOrvane, makeFolders } from '#e2e/launch.ts';
import { type Figure, median } from '../figure.ts';
import { makeVault } from '../make-vault.ts';

const ROUNDS = 20;

export const figures: Figure[] = [
  {
    name: 'Opening the folder tree',
    target: 'at most 100 ms',
    async measure() {
      const times = await inTree((page) => page.evaluate<number[]>(`(${openTree})(${ROUNDS})`));
      // Other programs lengthen most rounds, and none shortens the quickest.
      const time = median(times.toSorted((a, b) => a - b).slice(0, ROUNDS / 4));
      return { value: `${time.toFixed(0)} ms`, isMet: time <= 100 };
    },
  },
  {
    name: 'Scrolling it with every folder open',
    target: 'at most 8 ms of work a frame',
    async measure() {
      const passes = await inTree(async (page) => {
        await page.click('[data-action="expand-all"]');
        return page.evaluate<number[][]>(`(${scrollTree})(${ROUNDS / 4})`);
      });
      const steps = passes[0]!.map((_, at) => Math.min(...passes.map((pass) => pass[at]!)));
      const time = steps.toSorted((a, b) => a - b)[Math.floor(steps.length * 0.95)]!;
      return { value: `${time.toFixed(1)} ms`, isMet: time <= 8 };
    },
  },
];

async function inTree<Result>(measure: (page: Page) => Promise<Result>): Promise<Result> {
  const folders = await makeFolders();
  makeVault(folders.vault);
  const app = await launchOrvane({
    folders,
    settings: { legal: ACCEPTED_TERMS },
  });
  try {
    await app.page.waitForSelector('#folder-tree .ft-row');
    await app.page.waitForTimeout(8000); // the vault is read and the graph laid out meanwhile
    return await measure(app.page);
  } finally {
    await app.close();
  }
}

/** Runs in the page: milliseconds from the key to the laid-out tree. */
async function openTree(rounds: number): Promise<number[]> {
  const times: number[] = [];
  const press = () => {
    (document.activeElement as HTMLElement | null)?.blur();
    dispatchEvent(new KeyboardEvent('keydown', { key: 'b', ctrlKey: true, cancelable: true }));
    return document.body.offsetHeight; // has everything laid out
  };
  for (let round = 0; round < rounds; round++) {
    press();
    await new Promise((resolve) => setTimeout(resolve, 100));
    const start = performance.now();
    press();
    times.push(performance.now() - start);
    await new Promise((resolve) => setTimeout(resolve, 100));
  }
  return times;
}

/** Runs in the page: milliseconds of work for each step, once for each pass through the tree. */
async function scrollTree(passes: number): Promise<number[][]> {
  const body = document.querySelector('#folder-tree .ft-body')!;
  const times: number[][] = [];
  for (let pass = 0; pass < passes; pass++) {
    body.scrollTop = 0;
    await new Promise((resolve) => setTimeout(resolve, 100));
    const steps: number[] = [];
    for (let step = 0; step < 300; step++) {
      const start = performance.now();
      body.scrollTop += 120; // as a wheel does
      body.dispatchEvent(new Event('scroll'));
      document.body.getBoundingClientRect();
      steps.push(performance.now() - start);
      await new Promise((resolve) => setTimeout(resolve));
    }
    times.push(steps);
  }
  return times;
}
