// Asks the vault's worker. It starts with the first question and starts again if it ever dies.

import { Worker } from 'node:worker_threads';
import { userDataPath } from '../user-data.ts';
import type { WorkerReply, WorkerTasks } from './worker.ts';

interface Call {
  resolve(result: unknown): void;
  reject(error: Error): void;
}

let worker: Worker | undefined;
let lastId = 0;
const calls = new Map<number, Call>();

export function askVaultWorker<Task extends keyof WorkerTasks>(
  task: Task,
  args: Parameters<WorkerTasks[Task]>,
): Promise<Awaited<ReturnType<WorkerTasks[Task]>>> {
  worker ??= startWorker();
  worker.ref(); // somebody waits for the answer
  const id = ++lastId;
  worker.postMessage({ id, task, args });
  return new Promise((resolve, reject) => {
    calls.set(id, { resolve: resolve as Call['resolve'], reject });
  });
}

/** Notes in one portion: read in a moment, taken in in less. */
const PORTION = 100;

/** Asks about many notes portion by portion; the worker reads one while the last is taken in. */
export async function* askInPortions<Item, Result>(
  items: readonly Item[],
  ask: (some: readonly Item[]) => Promise<Result>,
): AsyncGenerator<Result> {
  let next: Promise<Result> | undefined;
  for (let from = 0; from < items.length || next; from += PORTION) {
    const current = next;
    const portion = items.slice(from, from + PORTION);
    next = portion.length > 0 ? ask(portion) : undefined;
    next?.catch(() => {}); // heard of when its turn comes
    if (current) yield await current;
  }
}

export async function stopVaultWorker(): Promise<void> {
  await worker?.terminate();
}

function startWorker(): Worker {
  // Compiled once for all starts: the worker is there in half the time.
  const env = { ...process.env, NODE_COMPILE_CACHE: userDataPath('compiled') };
  const started = new Worker(new URL('./worker.ts', import.meta.url), { env });
  started.on('message', ({ id, ...reply }: WorkerReply) => {
    const call = calls.get(id);
    if (!call) return;
    calls.delete(id);
    if (calls.size === 0) started.unref(); // it never keeps the application alive
    if ('result' in reply) call.resolve(reply.result);
    else call.reject(Object.assign(new Error(reply.error.message), reply.error));
  });
  started.on('error', (error) => console.warn('[orvane] the vault worker failed:', error));
  started.on('exit', () => {
    if (worker === started) worker = undefined;
    for (const { reject } of calls.values()) reject(new Error('the vault worker ended'));
    calls.clear();
  });
  return started;
}
