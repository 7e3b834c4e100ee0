// Processes of their own for what reads documents that nobody vouches for, or needs memory that must be
// given back: only what is thrown away can be harmed.

import { type ChildProcess, fork } from 'node:child_process';
import type { Readable } from 'node:stream';
import { fileURLToPath } from 'node:url';

const MEMORY_REPORTS = new URL('./worker-memory.ts', import.meta.url);

export interface WorkerProcessOptions {
  /** For the program's own objects; what its libraries hold lies outside. */
  heapMib: number;
  /** For all that the process holds. Defaults to no limit. */
  memoryMib?: number;
  /** Called while the process holds more than that, also when it is stuck: end it. */
  onTooLarge?(): void;
}

/**
 * Messages keep their bytes and typed arrays. The process never outlives this one, and finds no key or
 * token in its surroundings.
 */
export function startWorkerProcess(
  program: URL,
  { heapMib, memoryMib = Number.POSITIVE_INFINITY, onTooLarge }: WorkerProcessOptions,
): ChildProcess {
  const worker = fork(fileURLToPath(program), {
    env: reducedEnvironment(),
    execArgv: [`--max-old-space-size=${heapMib}`, '--import', MEMORY_REPORTS.href],
    serialization: 'advanced',
    stdio: ['ignore', 'ignore', 'ignore', 'ipc', 'pipe'],
    windowsHide: true,
  });
  const reports = worker.stdio[4] as Readable | undefined; // none when the start has failed
  reports?.on('error', () => {}); // the process is gone
  reports?.setEncoding('utf8').on('data', (lines: string) => {
    if (Number(lines.trimEnd().split('\n').at(-1)) > memoryMib * 2 ** 20) onTooLarge?.();
  });
  return worker;
}

/** What any program needs, and nothing that is secret. */
export function reducedEnvironment(): NodeJS.ProcessEnv {
  return Object.fromEntries(
    ['PATH', 'SystemRoot', 'TEMP', 'TMP', 'TMPDIR', 'HOME', 'LANG'].flatMap((name) => {
      const value = process.env[name];
      return value === undefined ? [] : [[name, value]];
    }),
  );
}
