// What every thread runs: it loads the modules whose functions it is asked for. Long tasks rest now
// and then, so that short ones are done in between.

import { flushCompileCache } from 'node:module';
import { parentPort } from 'node:worker_threads';
import { freeMemoryAtRest } from './memory-at-rest.ts';
import type { Answer, Request } from './thread.ts';
import { answerCall } from './thread-calls.ts';

type Functions = Record<string, (...args: unknown[]) => unknown>;

const loaded = new Map<string, Promise<Functions>>();

freeMemoryAtRest();

parentPort?.on('message', (message: Request | Answer) => {
  if ('answer' in message) return; // for `thread-owner.ts`
  const { module, call } = message;
  const loading = loaded.get(module) ?? load(module);
  if (!call) return;
  const { id, task, args } = call;
  void answerCall(
    id,
    async () => (await loading)[task]!(...args),
    (reply) => parentPort?.postMessage(reply),
  );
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
