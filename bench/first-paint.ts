// When a window first showed something. The page that did so is soon gone and nobody may look on while
// the application starts, so the browser's own trace tells it.

import { readFile, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { until } from '#e2e/launch.ts';
import { findBrowser } from '#shell/browser/find-browser.mjs';

/** How long a browser is traced from its start on, in s. */
const TRACED = 3;

interface TraceEvent {
  name: string;
  /** Microseconds on the clock of `process.hrtime`. */
  ts: number;
  args: { frame?: string };
}

/** Applications started with `env` have their browser traced; `folder` holds what that takes. */
export async function traceBrowsers(folder: string) {
  const [program, trace] = [join(folder, 'traced-browser'), join(folder, 'trace.json')];
  const switches = `--trace-startup=loading --trace-startup-duration=${TRACED} --trace-startup-format=json`;
  const line = `exec '${findBrowser()}' ${switches} '--trace-startup-file=${trace}' "$@"`;
  await writeFile(program, `#!/bin/sh\n${line}\n`, { mode: 0o755 });
  return {
    env: { ORVANE_BROWSER: program },
    /** On the clock of `Date.now`, in ms: the first content in the window that now shows `page`. */
    async firstPaint(page: Page): Promise<number> {
      const events = await until(async () => {
        const text = await readFile(trace, 'utf8').catch(() => '');
        return text.endsWith('}') && (JSON.parse(text).traceEvents as TraceEvent[]);
      });
      await rm(trace);
      const session = await page.context().newCDPSession(page);
      const { targetInfo } = await session.send('Target.getTargetInfo');
      const paints = events.filter(
        ({ name, args }) => name === 'firstContentfulPaint' && args.frame === targetInfo.targetId,
      );
      const now = process.hrtime.bigint() / 1000n;
      const age = Number(now) - Math.min(...paints.map(({ ts }) => ts));
      return Date.now() - age / 1000;
    },
  };
}
