// What every thread runs: it loads the modules whose functions it is asked for. Long tasks rest now
// and then, so that short ones are done in between.

import { flushCompileCache } from 'node:module';
import { parentPort } from 'node:worker_threads';
import type { Request } from './thread.ts';

type Functions = Record<string, (...args: unknown[]) => unknown>;

const loaded = new Map<string, Promise<Functions>>();

parentPort?.on('message', async ({ module, call }: Request) => {
  const loading = loaded.get(module) ?? load(module);
  if (!call) return;
  const { id, task, args } = call;
  const reply = (content: object) => parentPort?.postMessage({ id, ...content });
  try {
    const functions = await loading;
    reply({ result: await functions[task]!(...args) });
  } catch (error) {
    const { message, code } = error as NodeJS.ErrnoException;
    reply({ error: { message, code } });
  }
});

function load(module: string): Promise<Functions> {
  const loading: Promise<Functions> = import(module);
  loaded.set(module, loading);
  loading.then(
    () => setImmediate(flushCompileCache), // the next such thread starts in half the time
    () => {}, // whoever asks hears of it
  );
  return loading;
}
