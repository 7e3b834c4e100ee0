// The first letter typed into the command bar does not wait for the texts of all notes.

import { nextTask } from '#base/page/next-task.ts';
import { foldRows, ROWS_AT_ONCE } from './folded-rows.ts';
import { rankCommands } from './ranking.ts';
import type { CommandItem } from './rows.ts';

/** A task that somebody who types does not feel, and what one block of rows takes at most. */
const TASK_MS = 12;
const BLOCK_MS = 5;

/** The very first search takes twice as long. */
let isRehearsed = false;
const REHEARSED_ROWS = 2000;

/** When there is nothing else to do; at once, in short tasks, when somebody `isWaiting` to type. */
export async function prepareRows(
  listRows: () => readonly CommandItem[],
  { isWaiting = false } = {},
): Promise<void> {
  const pause = isWaiting ? shortTask : idleTime;
  let time = await pause();
  const rows = listRows().filter((row) => !row.folded);
  for (let at = 0; at < rows.length; at += ROWS_AT_ONCE) {
    if (time.timeRemaining() < BLOCK_MS) time = await pause();
    foldRows(rows.slice(at, at + ROWS_AT_ONCE));
  }
  if (isRehearsed) return;
  isRehearsed = true;
  const all = listRows();
  for (let at = 0; at < all.length; at += REHEARSED_ROWS) {
    await pause();
    rankCommands(all.slice(at, at + REHEARSED_ROWS), 'a');
  }
}

type Time = Pick<IdleDeadline, 'timeRemaining'>;

function idleTime(): Promise<Time> {
  return new Promise((resolve) => requestIdleCallback(resolve));
}

async function shortTask(): Promise<Time> {
  await nextTask();
  const end = performance.now() + TASK_MS;
  return { timeRemaining: () => end - performance.now() };
}
