// Reads PDFs in processes of their own: a damaged or hostile one can only harm what is thrown away.

import type { ChildProcess } from 'node:child_process';
import { startWorkerProcess } from '#base/main/worker-process.ts';
import type { PdfImages, PdfPage, PdfText } from '#contract/channels/vault-files.ts';
import { PDF_TEXTS } from '../../texts/pdf.ts';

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
const PROGRAM = new URL('./worker.ts', import.meta.url);

let running = 0;

/** The errors carry French texts, which the channels translate. */
export async function runPdfTask<Kind extends keyof PdfResults>(
  task: PdfTask<Kind>,
): Promise<PdfResults[Kind]> {
  if (running === MOST_TASKS) {
    throw new Error(PDF_TEXTS['pdf.error.busy'].fr);
  }
  running++;
  let worker: ChildProcess | undefined;
  let deadline: NodeJS.Timeout | undefined;
  try {
    const reply = await new Promise<PdfReply>((resolve, reject) => {
      const fail = (message: string) => reject(new Error(message));
      worker = startWorkerProcess(PROGRAM, {
        heapMib: 256,
        memoryMib: 512,
        onTooLarge: () => fail(PDF_TEXTS['pdf.error.memory'].fr),
      });
      deadline = setTimeout(() => fail(PDF_TEXTS['pdf.error.time'].fr), DEADLINE_MS);
      worker.once('error', reject);
      worker.once('exit', () => fail(PDF_TEXTS['pdf.error.interrupted'].fr));
      worker.once('message', (reply) => resolve(reply as PdfReply));
      worker.send(task, (error) => {
        if (error) reject(error);
      });
    });
    if (!reply.ok) throw new Error(reply.error || 'PDF illisible');
    return reply.result as PdfResults[Kind];
  } finally {
    clearTimeout(deadline);
    worker?.kill('SIGKILL');
    running--;
  }
}
