// Threads for work that takes longer than a moment. A thread loads the module of whoever asks, and
// calls the functions that it exports:
//
//   const LINKING: ThreadModule<typeof import('./link.ts')> = new URL('./link.ts', import.meta.url);
//   const links = await thread.ask(LINKING, 'linkNotes', [notes]);

import { Worker } from 'node:worker_threads';
import { userDataPath } from './user-data.ts';

const PROGRAM = new URL('./thread-program.ts', import.meta.url);

/** Where a module stands, and what it exports. */
export type ThreadModule<Exports> = URL & { readonly exports?: Exports };

/** Without a call the module is loaded, and nothing more. */
export interface Request {
  module: string;
  call?: { id: number; task: string; args: unknown[] };
}

type Reply = { id: number } & (
  | { result: unknown }
  /** An error loses its code on the way. */
  | { error: { message: string; code?: unknown } }
);

interface Call {
  resolve(result: unknown): void;
  reject(error: Error): void;
}

// biome-ignore lint/suspicious/noExplicitAny: each task has arguments of its own
type AnyFunction = (...args: any[]) => unknown;

export interface Thread {
  /** Arguments and result are copied, but for shared memory. */
  ask<Exports, Task extends keyof Exports & string>(
    module: ThreadModule<Exports>,
    task: Task,
    args: Exports[Task] extends AnyFunction ? Parameters<Exports[Task]> : never,
  ): Promise<Exports[Task] extends AnyFunction ? Awaited<ReturnType<Exports[Task]>> : never>;
  /** Called early, it spares the first question the start of the thread and the module's loading. */
  prepare(module: URL): void;
  readonly isRunning: boolean;
  stop(): Promise<void>;
}

/**
 * It starts with the first question and starts again if it ever dies. With `patience` it ends after so
 * many milliseconds without work.
 */
export function createThread(patience?: number): Thread {
  let worker: Worker | undefined;
  let idle: NodeJS.Timeout | undefined;
  let lastId = 0;
  const calls = new Map<number, Call>();

  /** Whoever asks from now on gets another thread. */
  function forget(ended: Worker): void {
    if (worker !== ended) return;
    worker = undefined;
    for (const { reject } of calls.values()) reject(new Error('the thread ended'));
    calls.clear();
  }

  async function stop(): Promise<void> {
    const ended = worker;
    if (!ended) return;
    forget(ended);
    await ended.terminate();
  }

  /** It never keeps the application alive. */
  function rest(resting: Worker): void {
    resting.unref();
    clearTimeout(idle);
    if (patience !== undefined) idle = setTimeout(stop, patience).unref();
  }

  function start(): Worker {
    // Compiled once for all starts: the thread is there in half the time.
    const NODE_COMPILE_CACHE = process.env.NODE_COMPILE_CACHE ?? userDataPath('compiled');
    const started = new Worker(PROGRAM, { env: { ...process.env, NODE_COMPILE_CACHE } });
    rest(started);
    started.on('message', ({ id, ...reply }: Reply) => {
      const call = calls.get(id);
      if (!call) return;
      calls.delete(id);
      if (calls.size === 0) rest(started);
      if ('result' in reply) call.resolve(reply.result);
      else call.reject(Object.assign(new Error(reply.error.message), reply.error));
    });
    started.on('error', (error) => console.warn('[orvane] a thread failed:', error));
    started.on('exit', () => forget(started));
    return started;
  }

  return {
    prepare(module) {
      worker ??= start();
      worker.postMessage({ module: module.href } satisfies Request);
    },
    ask(module, task, args) {
      worker ??= start();
      worker.ref(); // somebody waits for the answer
      clearTimeout(idle);
      const id = ++lastId;
      worker.postMessage({ module: module.href, call: { id, task, args } } satisfies Request);
      return new Promise((resolve, reject) => {
        calls.set(id, { resolve: resolve as Call['resolve'], reject });
      });
    },
    get isRunning() {
      return worker !== undefined;
    },
    stop,
  };
}
