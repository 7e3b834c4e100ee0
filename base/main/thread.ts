// Threads for work that takes longer than a moment. A thread loads the module of whoever asks, and
// calls the functions that it exports:
//
//   const LINKING: ThreadModule<typeof import('./link.ts')> = new URL('./link.ts', import.meta.url);
//   const links = await thread.ask(LINKING, 'linkNotes', [notes]);

import { Worker } from 'node:worker_threads';
import { answerCall, createCalls, type Reply } from './thread-calls.ts';
import { userDataPath } from './user-data.ts';

const PROGRAM = new URL('./thread-program.ts', import.meta.url);

/** Where a module stands, and what it exports. */
export type ThreadModule<Exports> = URL & { readonly exports?: Exports };

/** Without a call the module is loaded, and nothing more. */
export interface Request {
  module: string;
  call?: { id: number; task: string; args: unknown[] };
}

/** What a thread asks of us, with `askOwner`. */
export interface Question {
  question: { id: number; service: string; args: unknown[] };
}

export interface Answer {
  answer: Reply;
}

// biome-ignore lint/suspicious/noExplicitAny: each task has arguments of its own
type AnyFunction = (...args: any[]) => unknown;

/** What a thread may ask of whoever started it, by name. */
export type ThreadServices = Readonly<Record<string, AnyFunction>>;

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
  /** Another one answers as soon as this one has nothing to do. */
  renew(): void;
  stop(): Promise<void>;
}

export interface ThreadOptions {
  /** Milliseconds without work after which it ends. By default it stays. */
  patience?: number;
  services?: ThreadServices;
  /** Memory for what soon goes again. By default V8 takes what it likes. */
  youngMegabytes?: number;
}

/** It starts with the first question and starts again if it ever dies. */
export function createThread({
  patience,
  services = {},
  youngMegabytes,
}: ThreadOptions = {}): Thread {
  let worker: Worker | undefined;
  let idle: NodeJS.Timeout | undefined;
  let isOld = false;
  const calls = createCalls();

  /** Whoever asks from now on gets another thread. */
  function forget(ended: Worker): void {
    if (worker !== ended) return;
    worker = undefined;
    calls.giveUp('the thread ended');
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
    if (isOld) void stop();
    else if (patience !== undefined) idle = setTimeout(stop, patience).unref();
  }

  function start(): Worker {
    isOld = false;
    // Compiled once for all starts: the thread is there in half the time.
    const NODE_COMPILE_CACHE = process.env.NODE_COMPILE_CACHE ?? userDataPath('compiled');
    const started = new Worker(PROGRAM, {
      env: { ...process.env, NODE_COMPILE_CACHE },
      resourceLimits: { ...(youngMegabytes && { maxYoungGenerationSizeMb: youngMegabytes }) },
    });
    rest(started);
    started.on('message', (message: Reply | Question) => {
      if ('question' in message) {
        const { id, service, args } = message.question;
        const send = (answer: Reply) => started.postMessage({ answer } satisfies Answer);
        void answerCall(id, () => services[service]!(...args), send);
      } else {
        calls.settle(message);
        if (calls.size === 0) rest(started);
      }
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
      return calls.ask((id) => {
        worker?.postMessage({ module: module.href, call: { id, task, args } } satisfies Request);
      }) as ReturnType<Thread['ask']>;
    },
    get isRunning() {
      return worker !== undefined;
    },
    renew() {
      isOld = true;
      if (worker && calls.size === 0) rest(worker);
    },
    stop,
  };
}
