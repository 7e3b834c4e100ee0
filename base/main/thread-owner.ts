// What a thread asks of whoever started it: `createThread` names the services that it offers.

import { parentPort } from 'node:worker_threads';
import type { Answer, Question } from './thread.ts';
import { createCalls } from './thread-calls.ts';

const calls = createCalls();

parentPort?.on('message', (message: Partial<Answer>) => {
  if (message.answer) calls.settle(message.answer);
});

export function askOwner(service: string, args: unknown[]): Promise<unknown> {
  return calls.ask((id) => {
    parentPort?.postMessage({ question: { id, service, args } } satisfies Question);
  });
}
