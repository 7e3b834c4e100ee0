// What a page computes, measured on its own thread.

import type { Page } from 'playwright-core';

/**
 * Answers the milliseconds that the page has computed so far: its own time on a processor. Waiting for
 * one, while others compute, is no work.
 */
export async function watchWork(page: Page): Promise<() => Promise<number>> {
  const debug = await page.context().newCDPSession(page);
  await debug.send('Performance.enable', { timeDomain: 'threadTicks' });
  return async () => {
    const { metrics } = await debug.send('Performance.getMetrics');
    return 1000 * metrics.find(({ name }) => name === 'TaskDuration')!.value;
  };
}
