// Loaded before the program of a worker process. A thread of its own tells the parent how many bytes the
// process holds, and ends the process when the parent is gone: both also while the program is stuck.

import { writeSync } from 'node:fs';
import { isMainThread, Worker, workerData } from 'node:worker_threads';

const PIPE = 4;
const PAUSE = 250; // ms
const ROLE = 'memory reports';

// The program's other threads load this file too.
if (isMainThread) {
  new Worker(new URL(import.meta.url), { workerData: ROLE, execArgv: [] }).unref();
} else if (workerData === ROLE) {
  setInterval(report, PAUSE);
}

function report(): void {
  try {
    writeSync(PIPE, `${process.memoryUsage.rss()}\n`);
  } catch (error) {
    // A busy parent reads later.
    if ((error as NodeJS.ErrnoException).code !== 'EAGAIN') process.kill(process.pid, 'SIGKILL');
  }
}
