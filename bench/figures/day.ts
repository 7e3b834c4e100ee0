// What a long day leaves behind in the page: memory after hundreds of notes.

import { cp } from 'node:fs/promises';
import { ACCEPTED_TERMS, launchOrvane, makeFolders, openNote } from '#e2e/launch.ts';
import type { BenchVault, Figure } from '../figure.ts';
import { memoryOfPage } from '../memory.ts';

/** By then all that the window makes only once is there. */
const WARM_UP = 150;
const OPENED = 500;
/** Megabytes; what the browser keeps for itself changes by some. */
const MOST = 30;

export const figures: Figure[] = [
  {
    name: `Memory after ${OPENED} opened notes`,
    target: `at most ${MOST} MB more`,
    async measure(vault) {
      const growth = await openMany(vault);
      return { value: `${growth.toFixed(0)} MB more`, isMet: growth <= MOST };
    },
  },
];

async function openMany(vault: BenchVault): Promise<number> {
  const folders = await makeFolders();
  await cp(vault.root, folders.vault, { recursive: true, preserveTimestamps: true });
  const settings = { legal: ACCEPTED_TERMS };
  const app = await launchOrvane({ folders, settings });
  try {
    const { page } = app;
    await page.waitForFunction(() => globalThis.__orvaneForceLayoutStats?.().settledAt, undefined, {
      timeout: 120_000,
    });
    const open = async (from: number, to: number) => {
      for (const id of vault.notes.slice(from, to)) {
        await openNote(page, id);
      }
    };
    const session = await page.context().newCDPSession(page);
    const kept = async () => {
      await session.send('HeapProfiler.collectGarbage');
      return memoryOfPage(page);
    };
    await open(0, WARM_UP);
    const before = await kept();
    await open(WARM_UP, WARM_UP + OPENED);
    return (await kept()) - before;
  } finally {
    await app.close();
  }
}
