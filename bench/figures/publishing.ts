// A site of 500 notes out of a vault of 10,000: every private note is looked for in it.

import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { ACCEPTED_TERMS, launchOrvane, mainProcesses, makeFolders } from '#e2e/launch.ts';
import { findBrowser } from '#shell/browser/find-browser.mjs';
import type { Figure } from '../figure.ts';
import { makeVault } from '../make-vault.ts';
import { memoryOf } from '../memory.ts';
import { createRandom } from '../random.ts';

const NOTES = 500;
const FOLDER = 'Publié';
const SETTINGS = { legal: ACCEPTED_TERMS };

interface SiteReport {
  /** Seconds. */
  build: number;
  /** Megabytes of the main process, whose thread builds it, at most. */
  memory: number;
  /** Milliseconds for which the main process did not answer, at most. */
  silence: number;
  /** Milliseconds until a visitor reads the first note. */
  opening: number;
}

/**
 * Building the site is done once for the four figures. Each picks its own field from the shared
 * report, and a failed run fails them all.
 */
let reporting: Promise<SiteReport> | undefined;

export const figures: Figure[] = [
  siteFigure(`A site of ${NOTES} notes: built and scanned`, 20, 's', 'build'),
  siteFigure('Memory of the main process meanwhile', 600, 'MB', 'memory'),
  siteFigure('Longest wait for the main process meanwhile', 50, 'ms', 'silence'),
  siteFigure('The site open in a browser', 1500, 'ms', 'opening'),
];

function siteFigure(name: string, most: number, unit: string, key: keyof SiteReport): Figure {
  return {
    name,
    target: `at most ${most} ${unit}`,
    async measure() {
      reporting ??= publish();
      const value = (await reporting)[key];
      return { value: `${value.toFixed(0)} ${unit}`, isMet: value <= most };
    },
  };
}

async function publish(): Promise<SiteReport> {
  const folders = await makeFolders();
  makeVault(folders.vault);
  // Has to follow `makeVault`: the folder is created without its parents, so the vault must exist
  // by then.
  writePublicNotes(join(folders.vault, FOLDER));
  const app = await launchOrvane({ folders, settings: SETTINGS });
  try {
    await app.page.waitForTimeout(10_000); // the start is over
    const id = (await mainProcesses(folders.data))[0]!;
    let memory = 0;
    // Memory is sampled every 250 ms while the site is built, and the highest sample is kept.
    const watching = setInterval(async () => {
      memory = Math.max(memory, await memoryOf(id));
    }, 250);
    // The function goes over as source text with its argument written as JSON, so it can use only
    // what it holds itself and what the page offers.
    const { url, build, silence } = await app.page.evaluate<Built>(
      `(${buildSite})(${JSON.stringify(FOLDER)})`,
    );
    clearInterval(watching);
    if (!url) throw new Error('The site was not made');
    // The visit is awaited here, so it is over before the `finally` block closes the app.
    return { build, memory, silence, opening: await visit(url) };
  } finally {
    await app.close();
  }
}

/** Words that no private note has, each note with a few links to others. */
function writePublicNotes(folder: string): void {
  const random = createRandom(7);
  // A consonant, five digits and an x, such as `b10000x`. The digits run from 10000 to 99999, so
  // the length stays the same.
  const word = () => `${'bcdfglmnprstvz'[random.below(14)]}${random.below(90_000) + 10_000}x`;
  mkdirSync(folder);
  for (let note = 0; note < NOTES; note++) {
    const lines = Array.from({ length: 30 }, () => Array.from({ length: 12 }, word).join(' '));
    // The numbers match the file names written below, so links lead to notes that exist. A note
    // may link to itself or twice to the same one.
    const links = Array.from({ length: 3 }, () => `[[Page ${random.below(NOTES)}]]`).join(' ');
    writeFileSync(join(folder, `Page ${note}.md`), `${lines.join('\n\n')}\n\n${links}\n`);
  }
}

interface Built {
  url: string | null;
  build: number;
  silence: number;
}

/** Runs in the page. */
async function buildSite(folder: string): Promise<Built> {
  const orvane = window.orvane!;
  let silence = 0;
  let isOver = false;
  // Runs beside the build: it asks the main process for something small, waits 5 ms and asks
  // again. While that process is busy the answer is late, so the longest round trip shows how long
  // it was silent.
  const watching = (async () => {
    while (!isOver) {
      const asked = performance.now();
      await orvane.app!.info!();
      silence = Math.max(silence, performance.now() - asked);
      await new Promise((resolve) => setTimeout(resolve, 5));
    }
  })();
  const start = performance.now();
  const { url } = await orvane.publish!.preview!({ folder });
  const build = (performance.now() - start) / 1000;
  // Ends the loop, which would otherwise go on for ever. Awaiting it afterwards lets a question
  // still under way count towards the longest silence.
  isOver = true;
  await watching;
  return { url, build, silence };
}

async function visit(url: string): Promise<number> {
  const browser = await chromium.launch({ executablePath: findBrowser()! });
  try {
    const page = await browser.newPage();
    // The clock starts once the browser and an empty page are there, so the time covers loading
    // the site until its first paragraph is visible, not the launch.
    const start = performance.now();
    await page.goto(url);
    await page.locator('.zr-content p').first().waitFor();
    return performance.now() - start;
  } finally {
    await browser.close();
  }
}
