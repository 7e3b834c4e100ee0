// The first starts of a new version. The program `orvane` counts them in the name of a file, and goes
// back to the former version after two that showed no window.

import { appendFileSync, existsSync, renameSync, rmSync, statSync } from 'node:fs';
import { join } from 'node:path';

const COUNTS = ['trial-0', 'trial-1', 'trial-2'];
/** A byte for each start in a row of which nobody knows how it ended. */
const CUT_SHORT = 'trial-cut-short';
/** A version that takes the whole process down looks like one that is killed, but not for ever. */
const MOST_CUT_SHORT = 5;
/** Who shows no window for so long fails, in ms. */
const PATIENCE = 10_000;

/** What an unpacked version gets before it is installed. */
export const UNTRIED = COUNTS[0]!;

/** `version` is the folder of one version. */
export function hasFailedTwice(version: string): boolean {
  return existsSync(join(version, COUNTS[2]!));
}

/** The first window stands: this version stays. */
export function passTrial(version: string): void {
  for (const name of [...COUNTS, CUT_SHORT]) rmSync(join(version, name), { force: true });
}

/**
 * From now on a start that `orvane` has counted counts only when it fails by itself: with an error, or
 * without a window. One that is killed says nothing about its version. `isExcused` is asked at an error.
 */
export function followStart(version: string, isExcused: () => boolean): void {
  if (countOf(version) < 1) return;
  const cutShort = join(version, CUT_SHORT);
  try {
    appendFileSync(cutShort, '.');
    if (statSync(cutShort).size <= MOST_CUT_SHORT) moveCount(version, -1);
  } catch {
    return; // a full disk ends no start
  }
  const late = setTimeout(() => moveCount(version, 1), PATIENCE).unref();
  process.once('exit', (code) => {
    clearTimeout(late);
    rmSync(cutShort, { force: true });
    if (code !== 0 && !isExcused()) moveCount(version, 1);
  });
}

/** None once the version has passed. */
function countOf(version: string): number {
  return COUNTS.findLastIndex((name) => existsSync(join(version, name)));
}

function moveCount(version: string, by: 1 | -1): void {
  const count = countOf(version);
  const next = COUNTS[count + by];
  if (count >= 0 && next) renameSync(join(version, COUNTS[count]!), join(version, next));
}
