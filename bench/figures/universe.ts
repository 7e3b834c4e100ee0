// The universe of 10,000 notes: how smoothly it turns, and what settling costs the page at a first
// start. Drawn without a graphics card wherever the browser finds none.

import type { Page } from 'playwright-core';
import { ACCEPTED_TERMS, launchOrvane, makeFolders } from '#e2e/launch.ts';
import type { Figure } from '../figure.ts';
import { makeVault } from '../make-vault.ts';
import { memoryOfPage } from '../memory.ts';

/** Each view is watched this often, this long in ms. Other programs slow most passes, none helps. */
const PASSES = 3;
const WATCH = 3000;

/** What moves meanwhile: runs in the page. */
const VIEWS = {
  still: () => {},
  turning: () => {
    __orvane!.controls.autoRotateSpeed = 8;
    __orvane!.controls.autoRotate = true;
  },
  zoomed: () => {
    __orvane!.camera.position.multiplyScalar(0.45);
  },
  flying: () => {
    const notes = [...__orvane!.meshes.keys()].filter((_, i) => i % 250 === 0);
    const fly = () => {
      __orvane!.select(notes.shift()!);
      if (notes.length > 0) setTimeout(fly, 600);
    };
    fly();
  },
} as const;

interface Frames {
  /** Frames a second. */
  rate: number;
  /** Milliseconds of script in all but the slowest twentieth of the frames. */
  script: number;
}

interface UniverseReport extends Record<keyof typeof VIEWS, Frames> {
  /** Milliseconds from the end of the start until the free layout is done. */
  settled: number;
  longestTask: number;
  /** Megabytes. */
  memory: number;
}

let report: Promise<UniverseReport> | undefined;

export const figures: Figure[] = [
  figure('Universe: settled after a first start', 20_000, 'ms', ({ settled }) => settled),
  figure('Universe: longest task until then', 50, 'ms', ({ longestTask }) => longestTask),
  figure('Universe: memory of the page then', 400, 'MB', ({ memory }) => memory),
  rateFigure('still', 24), // at rest it draws half as often
  rateFigure('turning', 30),
  rateFigure('zoomed', 30),
  rateFigure('flying', 30),
  figure('Universe: script of a frame', 8, 'ms', ({ still, turning, zoomed, flying }) =>
    Math.max(...[still, turning, zoomed, flying].map(({ script }) => script)),
  ),
];

function figure(
  name: string,
  most: number,
  unit: string,
  read: (report: UniverseReport) => number,
): Figure {
  return {
    name,
    target: `at most ${most} ${unit}`,
    async measure() {
      const value = read(await measureUniverse());
      return { value: `${value.toFixed(most < 10 ? 1 : 0)} ${unit}`, isMet: value <= most };
    },
  };
}

function rateFigure(view: keyof typeof VIEWS, least: number): Figure {
  return {
    name: `Universe: frames a second, ${view}`,
    target: `at least ${least}`,
    async measure() {
      const { rate } = (await measureUniverse())[view];
      return { value: rate.toFixed(0), isMet: rate >= least };
    },
  };
}

/** Once for all figures. */
function measureUniverse(): Promise<UniverseReport> {
  report ??= (async () => {
    const folders = await makeFolders();
    makeVault(folders.vault);
    const settings = { legal: ACCEPTED_TERMS };
    const app = await launchOrvane({ folders, settings });
    try {
      const { page } = app;
      const session = await page.context().newCDPSession(page);
      await session.send('Emulation.setFocusEmulationEnabled', { enabled: true });
      const settling = await page.evaluate<Pick<UniverseReport, 'settled' | 'longestTask'>>(
        `(${watchSettling})()`,
      );
      const memory = await memoryOfPage(page);
      await page.keyboard.press('ControlOrMeta+3');
      await page.waitForTimeout(2000); // the panels make room
      const frames = {} as Record<keyof typeof VIEWS, Frames>;
      for (const view of Object.keys(VIEWS) as (keyof typeof VIEWS)[]) {
        await page.evaluate(`(${VIEWS[view]})()`);
        frames[view] = await countFrames(page);
      }
      return { ...settling, memory, ...frames };
    } finally {
      await app.close();
    }
  })();
  return report;
}

/** Runs in the page. */
async function watchSettling() {
  const tasks: PerformanceEntry[] = [];
  new PerformanceObserver((list) => tasks.push(...list.getEntries())).observe({
    type: 'longtask',
    buffered: true,
  });
  const started = () => performance.getEntriesByName('orvane:boot-complete')[0]?.startTime;
  const settledAt = () => __orvaneForceLayoutStats?.().settledAt;
  while (!started() || !settledAt()) await new Promise((resolve) => setTimeout(resolve, 100));
  await new Promise((resolve) => setTimeout(resolve, 3000)); // what follows from it
  const late = tasks.filter(({ startTime }) => startTime >= started()!);
  return {
    settled: settledAt()! - started()!,
    longestTask: Math.max(0, ...late.map(({ duration }) => duration)),
  };
}

async function countFrames(page: Page): Promise<Frames> {
  const passes: Frames[] = [];
  for (let pass = 0; pass < PASSES; pass++) {
    passes.push(await page.evaluate<Frames>(`(${watchFrames})(${WATCH})`));
  }
  return {
    rate: Math.max(...passes.map(({ rate }) => rate)),
    script: Math.min(...passes.map(({ script }) => script)),
  };
}

/** Runs in the page. */
async function watchFrames(duration: number): Promise<Frames> {
  const { scene } = __orvane!;
  const { requestAnimationFrame: request } = window;
  const times: number[] = [];
  let isDrawn = false;
  scene.onBeforeRender = () => {
    isDrawn = true;
  };
  window.requestAnimationFrame = (callback) =>
    request((now) => {
      isDrawn = false;
      const begun = performance.now();
      callback(now);
      if (isDrawn) times.push(performance.now() - begun);
    });
  const begun = performance.now();
  await new Promise((resolve) => setTimeout(resolve, duration));
  const rate = (times.length * 1000) / (performance.now() - begun);
  window.requestAnimationFrame = request;
  times.sort((a, b) => a - b);
  return { rate, script: times[Math.floor(times.length * 0.95)]! };
}
