// The first starts of a new version. The program `orvane` counts them in the name of a file, and goes
// back to the former version after two that showed no window.

import { existsSync, renameSync, rmSync } from 'node:fs';
import { join } from 'node:path';

const COUNTS = ['trial-0', 'trial-1', 'trial-2'];

/** What an unpacked version gets before it is installed. */
export const UNTRIED = COUNTS[0]!;

/** `version` is the folder of one version. */
export function hasFailedTwice(version: string): boolean {
  return existsSync(join(version, COUNTS[2]!));
}

/** The first window stands: this version stays. */
export function passTrial(version: string): void {
  for (const name of COUNTS) rmSync(join(version, name), { force: true });
}

/** This start was not to show a window, or could not for a reason outside Orvane. */
export function forgetStart(version: string): void {
  const count = COUNTS.findLastIndex((name) => existsSync(join(version, name)));
  if (count > 0) renameSync(join(version, COUNTS[count]!), join(version, COUNTS[count - 1]!));
}
