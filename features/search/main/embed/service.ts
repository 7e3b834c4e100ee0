// The road to a model in a process of its own: a silent process is ended, and whoever waits hears of it.

import type { ChildProcess } from 'node:child_process';
import { startWorkerProcess } from '#base/main/worker-process.ts';
import type { ModelPlace, PairScores, Vectors } from './model.ts';

/** Reading a model from the disk of a busy machine. */
const LOAD_TIMEOUT_MS = 180_000;
/** Includes the wait behind earlier requests. */
const REQUEST_TIMEOUT_MS = 120_000;
/** For the program; the model lies outside. */
const HEAP_MIB = 512;
const PROGRAM = new URL('./worker.ts', import.meta.url);

export interface LoadReport {
  /** Files of the runtime. */
  nativePaths: string[];
  threadCap: string;
}

/** What the process can do, one after the other. */
export interface EmbedTasks {
  load(place: ModelPlace): Promise<LoadReport>;
  embed(texts: readonly string[]): Promise<Vectors>;
  score(question: string, passages: readonly string[], mostTokens: number): Promise<PairScores>;
}

export interface EmbedRequest {
  id: number;
  task: keyof EmbedTasks;
  args: unknown[];
}

export type EmbedReply = { id: number } & ({ result: unknown } | { error: string });

export interface EmbedService extends EmbedTasks {
  readonly isAlive: boolean;
  /** Gives the model's memory back. The next load starts another process. */
  dispose(): void;
}

export type EmbedChild = Pick<ChildProcess, 'send' | 'on' | 'kill'>;

export interface EmbedServiceOptions {
  start?(): EmbedChild;
  loadTimeoutMs?: number;
  requestTimeoutMs?: number;
}

interface Call {
  resolve(result: unknown): void;
  reject(error: Error): void;
  timer: NodeJS.Timeout;
}

export function createEmbedService({
  start = () => startWorkerProcess(PROGRAM, { heapMib: HEAP_MIB }),
  loadTimeoutMs = LOAD_TIMEOUT_MS,
  requestTimeoutMs = REQUEST_TIMEOUT_MS,
}: EmbedServiceOptions = {}): EmbedService {
  let child: EmbedChild | undefined;
  /** Of the present process: one model for its whole life. */
  let loading: Promise<LoadReport> | undefined;
  let lastId = 0;
  const calls = new Map<number, Call>();

  function settle(id: number): Call | undefined {
    const call = calls.get(id);
    clearTimeout(call?.timer);
    calls.delete(id);
    return call;
  }

  /** Only the present process: one that was given up may say what it likes. */
  function giveUp(ended: EmbedChild, reason: string): void {
    if (child !== ended) return;
    child = undefined;
    loading = undefined;
    ended.kill('SIGKILL');
    for (const id of [...calls.keys()]) settle(id)?.reject(new Error(reason));
  }

  function startChild(): EmbedChild {
    const started = start();
    started.on('message', (reply) => {
      const answer = reply as EmbedReply;
      const call = child === started ? settle(answer.id) : undefined;
      if ('error' in answer) call?.reject(new Error(answer.error));
      else call?.resolve(answer.result);
    });
    started.on('error', ({ message }) => giveUp(started, message));
    started.on('exit', (code) => giveUp(started, `moteur d'embeddings arrêté (code ${code})`));
    return started;
  }

  function ask<Task extends keyof EmbedTasks>(
    to: EmbedChild,
    timeoutMs: number,
    task: Task,
    ...args: Parameters<EmbedTasks[Task]>
  ): ReturnType<EmbedTasks[Task]> {
    const id = ++lastId;
    const answer = new Promise((resolve, reject) => {
      const timer = setTimeout(() => {
        settle(id)?.reject(new Error('moteur d’embeddings : délai dépassé'));
        giveUp(to, 'moteur d’embeddings arrêté');
      }, timeoutMs).unref();
      calls.set(id, { resolve, reject, timer });
      to.send({ id, task, args } satisfies EmbedRequest, (error) => {
        if (error) settle(id)?.reject(error);
      });
    });
    return answer as ReturnType<EmbedTasks[Task]>;
  }

  /** A process without its model is of no use. */
  async function load(place: ModelPlace): Promise<LoadReport> {
    const started = startChild();
    child = started;
    try {
      return await ask(started, loadTimeoutMs, 'load', place);
    } catch (error) {
      giveUp(started, 'moteur d’embeddings arrêté');
      throw error;
    }
  }

  function loaded(): EmbedChild {
    if (!child) throw new Error('moteur d’embeddings non chargé');
    return child;
  }

  return {
    get isAlive() {
      return child !== undefined;
    },
    load(place) {
      loading ??= load(place);
      return loading;
    },
    embed: async (texts) => ask(loaded(), requestTimeoutMs, 'embed', texts),
    score: async (...args) => ask(loaded(), requestTimeoutMs, 'score', ...args),
    dispose() {
      if (child) giveUp(child, 'moteur d’embeddings arrêté');
    },
  };
}
