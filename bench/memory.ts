// What a process takes of the machine's memory, in megabytes.

import { execFile } from 'node:child_process';
import { promisify } from 'node:util';
import type { Page } from 'playwright-core';

const MEGABYTE = 1024; // ps counts in kilobytes

export async function memoryOf(id: number): Promise<number> {
  const { stdout } = await promisify(execFile)('ps', ['-o', 'rss=', '-p', String(id)]);
  return Number(stdout) / MEGABYTE;
}

/** Of the process that shows the page. */
export async function memoryOfPage(page: Page): Promise<number> {
  const session = await page.context().browser()!.newBrowserCDPSession();
  const { processInfo } = await session.send('SystemInfo.getProcessInfo');
  const pages = processInfo.filter(({ type }) => type === 'renderer');
  return memoryOf(pages.toSorted((a, b) => b.cpuTime - a.cpuTime)[0]!.id); // others are spare
}
