// Reads PDFs in processes of their own: a damaged or hostile one can only harm what is thrown away.

import { type ChildProcess, fork } from 'node:child_process';
import { fileURLToPath } from 'node:url';
import type { PdfImages, PdfPage, PdfText } from '#contract/channels/vault.ts';
import { residentKib } from './resident-memory.ts';

export { MAX_PDF_BYTES } from './limits.ts';

export interface PdfResults {
  text: PdfText;
  images: PdfImages;
  /** Null beyond the last page. */
  page: PdfPage | null;
}

export interface PdfTask<Kind extends keyof PdfResults = keyof PdfResults> {
  /** On the disk. */
  path: string;
  kind: Kind;
  /** From 1. */
  page?: number;
  /** From 0.5 to 3. */
  scale?: number;
}

/** What a worker sends back, once. */
export type PdfReply =
  { ok: true; result: PdfResults[keyof PdfResults] } | { ok: false; error: string };

const MOST_TASKS = 2;
const DEADLINE_MS = 30_000;
const MEMORY_CHECK_MS = 250;
const MOST_MEMORY_KIB = 512 * 1024;

let running = 0;

/** The errors carry French texts that pages show. */
export async function runPdfTask<Kind extends keyof PdfResults>(
  task: PdfTask<Kind>,
): Promise<PdfResults[Kind]> {
  if (running === MOST_TASKS) {
    throw new Error('Deux PDF sont déjà en cours de traitement. Réessayez dans un instant.');
  }
  running++;
  let worker: ChildProcess | undefined;
  const watch = new AbortController();
  try {
    worker = startWorker();
    const reply = await firstOf(worker, task, watch.signal);
    if (!reply.ok) throw new Error(reply.error || 'PDF illisible');
    return reply.result as PdfResults[Kind];
  } finally {
    watch.abort();
    worker?.kill('SIGKILL');
    running--;
  }
}

function startWorker(): ChildProcess {
  // A document that takes the reader over must find no key in its surroundings.
  const env = Object.fromEntries(
    ['PATH', 'SystemRoot', 'TEMP', 'TMP', 'TMPDIR', 'HOME', 'LANG'].flatMap((name) => {
      const value = process.env[name];
      return value === undefined ? [] : [[name, value]];
    }),
  );
  return fork(fileURLToPath(new URL('./worker.ts', import.meta.url)), {
    env,
    execArgv: ['--max-old-space-size=256'],
    serialization: 'advanced', // bytes stay bytes
    stdio: ['ignore', 'ignore', 'ignore', 'ipc'],
  });
}

/** The worker's answer, or how it came to nothing. */
function firstOf(worker: ChildProcess, task: PdfTask, signal: AbortSignal): Promise<PdfReply> {
  return new Promise((resolve, reject) => {
    const fail = (message: string) => reject(new Error(message));
    const deadline = setTimeout(
      () => fail('Le PDF dépasse le délai de traitement (30 secondes).'),
      DEADLINE_MS,
    );
    const memory = setInterval(async () => {
      if ((await residentKib(worker.pid)) > MOST_MEMORY_KIB) {
        fail('Le PDF dépasse la limite de mémoire (512 Mo).');
      }
    }, MEMORY_CHECK_MS);
    signal.addEventListener('abort', () => {
      clearTimeout(deadline);
      clearInterval(memory);
    });
    worker.once('error', reject);
    worker.once('exit', () =>
      fail('Le traitement du PDF a été interrompu. Le document original est conservé.'),
    );
    worker.once('message', (reply) => resolve(reply as PdfReply));
    worker.send(task, (error) => {
      if (error) reject(error);
    });
  });
}
