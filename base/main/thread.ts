// A thread with tasks of its own, which the main process can ask for by name.

import { flushCompileCache } from 'node:module';
import { parentPort, Worker } from 'node:worker_threads';
import { userDataPath } from './user-data.ts';

// biome-ignore lint/suspicious/noExplicitAny: each task has arguments of its own
type Tasks = Record<string, (...args: any[]) => unknown>;

interface Request {
  id: number;
  task: string;
  args: unknown[];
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

export interface Thread<Own extends Tasks> {
  ask<Task extends keyof Own & string>(
    task: Task,
    args: Parameters<Own[Task]>,
  ): Promise<Awaited<ReturnType<Own[Task]>>>;
  /** Called early, it spares the first question the start of the thread. */
  prepare(): void;
  readonly isRunning: boolean;
  stop(): Promise<void>;
}

/**
 * The thread runs `module`. It starts with the first question and starts again if it ever dies. With
 * `patience` it ends after so many milliseconds without work.
 */
export function createThread<Own extends Tasks>(module: URL, patience?: number): Thread<Own> {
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
    const started = new Worker(module, { env: { ...process.env, NODE_COMPILE_CACHE } });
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
    prepare() {
      worker ??= start();
    },
    ask(task, args) {
      worker ??= start();
      worker.ref(); // somebody waits for the answer
      clearTimeout(idle);
      const id = ++lastId;
      worker.postMessage({ id, task, args } satisfies Request);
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

/** On the thread itself. Long tasks rest now and then, so that short ones are done in between. */
export function answerWith(tasks: Tasks): void {
  parentPort?.on('message', async ({ id, task, args }: Request) => {
    const reply = (content: object) => parentPort?.postMessage({ id, ...content });
    try {
      reply({ result: await tasks[task]!(...args) });
    } catch (error) {
      const { message, code } = error as NodeJS.ErrnoException;
      reply({ error: { message, code } });
    }
  });
  setImmediate(flushCompileCache); // the next such thread starts in half the time
}
