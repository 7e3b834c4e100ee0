// Asks the thread that compares notes.

import type { SimilarityAnswer, SimilarityOrder, SimilarityTasks } from './worker.ts';

type Answer<Task extends keyof SimilarityTasks> = Promise<
  Awaited<ReturnType<SimilarityTasks[Task]>>
>;

export type SimilarityThread = ReturnType<typeof startSimilarityThread>;

/** `onEnd` hears of a thread that died; all that it was asked is rejected. */
export function startSimilarityThread(onEnd: () => void) {
  const worker = new Worker(new URL('./worker.ts', import.meta.url), { type: 'module' });
  const waiting = new Map<number, PromiseWithResolvers<unknown>>();
  let last = 0;
  worker.onmessage = ({ data }: MessageEvent<SimilarityAnswer>) => {
    const asked = waiting.get(data.id);
    waiting.delete(data.id);
    if ('failure' in data) asked?.reject(new Error(data.failure));
    else asked?.resolve(data.answer);
  };
  worker.onerror = ({ message }) => {
    worker.terminate();
    for (const { reject } of waiting.values()) reject(new Error(message || 'similarity thread'));
    waiting.clear();
    onEnd();
  };
  return {
    ask<Task extends keyof SimilarityTasks>(
      task: Task,
      ...values: Parameters<SimilarityTasks[Task]>
    ): Answer<Task> {
      const id = ++last;
      const asked = Promise.withResolvers<unknown>();
      waiting.set(id, asked);
      const transfer = values.filter((value) => (value as unknown) instanceof ArrayBuffer);
      worker.postMessage({ id, task, values } satisfies SimilarityOrder, {
        transfer: transfer as unknown as ArrayBuffer[],
      });
      return asked.promise as Answer<Task>;
    },
    end: () => worker.terminate(),
  };
}
