// Has pictures read in one process, in the order in which they are asked for. A page that takes too long
// or too much memory costs that process; the next page gets a new one.

import type { ChildProcess } from 'node:child_process';
import { startWorkerProcess } from '#base/main/worker-process.ts';
import type { OcrResult } from '#contract/channels/ocr.ts';
import type { OcrTask } from './engine.ts';

const PROGRAM = new URL('./worker.ts', import.meta.url);
const HEAP_MIB = 512;
const MEMORY_MIB = 1536;

export type OcrReply = { id: number } & (
  | { ok: true; result: OcrResult }
  | { ok: false; error: string }
);

export interface OcrServiceOptions {
  /** For one page. Defaults to two minutes. */
  taskTimeoutMs?: number;
  /** Without work, until the process gives its memory back. Defaults to one minute. */
  idleMs?: number;
  start?(onTooLarge: () => void): ChildProcess;
}

interface Job {
  id: number;
  task: OcrTask;
  resolve(result: OcrResult): void;
  reject(reason: Error): void;
}

export function createOcrService({
  taskTimeoutMs = 120_000,
  idleMs = 60_000,
  start = startReader,
}: OcrServiceOptions = {}) {
  const waiting: Job[] = [];
  let current: Job | undefined;
  let reader: ChildProcess | undefined;
  let deadline: NodeJS.Timeout | undefined;
  let idle: NodeJS.Timeout | undefined;
  let cancelling = new AbortController();
  let lastId = 0;

  function next(): void {
    if (current) return;
    clearTimeout(idle);
    current = waiting.shift();
    if (!current) {
      idle = setTimeout(endReader, idleMs).unref();
      return;
    }
    const { id, task } = current;
    try {
      reader ??= startListening();
    } catch (error) {
      settle((job) => job.reject(error as Error));
      return;
    }
    const busy = reader;
    deadline = setTimeout(() => {
      const minutes = Math.round(taskTimeoutMs / 60_000);
      const reason = `Lecture du texte trop longue pour cette page (plus de ${minutes} min).`;
      giveUp(busy, new Error(reason));
    }, taskTimeoutMs);
    busy.send({ id, task }, (error) => {
      if (error) giveUp(busy, error);
    });
  }

  function startListening(): ChildProcess {
    const started = start(() => {
      const reason = 'la page dépasse la limite de mémoire (1,5 Go).';
      giveUp(started, new Error(`Lecture du texte interrompue : ${reason}`));
    });
    started.on('error', (error) => giveUp(started, error));
    started.on('exit', () => {
      giveUp(started, new Error('Le process de lecture du texte s’est arrêté.'));
    });
    started.on('message', (message) => {
      const reply = message as OcrReply;
      if (started !== reader || reply.id !== current?.id) return; // nobody waits for it any more
      settle((job) => {
        if (reply.ok) job.resolve(reply.result);
        else job.reject(new Error(reply.error || 'Lecture du texte impossible'));
      });
    });
    return started;
  }

  /** Ends the job under way, and begins the next. */
  function settle(tell: (job: Job) => void): void {
    clearTimeout(deadline);
    const job = current;
    current = undefined;
    if (job) tell(job);
    next();
  }

  /** Of a reader that is no longer in use nothing is heard. */
  function giveUp(failed: ChildProcess, reason: Error): void {
    if (failed !== reader) return;
    endReader();
    settle((job) => job.reject(reason));
  }

  function endReader(): void {
    const ended = reader;
    reader = undefined;
    ended?.kill('SIGKILL'); // it has nothing to save
  }

  return {
    /** Aborted by the next `cancel`, for what a page has to wait for before it can be read. */
    get signal(): AbortSignal {
      return cancelling.signal;
    },
    run(task: OcrTask): Promise<OcrResult> {
      return new Promise((resolve, reject) => {
        waiting.push({ id: ++lastId, task, resolve, reject });
        next();
      });
    },
    /** Also ends the process: its page would go on. */
    cancel(): void {
      const reason = new OcrCancelledError();
      cancelling.abort(reason);
      cancelling = new AbortController();
      const cancelled = waiting.splice(0);
      endReader();
      settle((job) => cancelled.unshift(job));
      for (const job of cancelled) job.reject(reason);
    },
  };
}

/** Without a code, so that its text reaches the page. */
export class OcrCancelledError extends Error {
  override readonly name = 'OcrCancelledError';

  constructor() {
    super('Lecture du texte annulée');
  }
}

function startReader(onTooLarge: () => void): ChildProcess {
  return startWorkerProcess(PROGRAM, { heapMib: HEAP_MIB, memoryMib: MEMORY_MIB, onTooLarge });
}
