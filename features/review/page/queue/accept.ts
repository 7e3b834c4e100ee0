// Accepts proposals kind by kind, in an order in which none spoils the next, with one way back for all.

import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import type { planBatch } from '../../common/queue.ts';
import type { ReviewAcceptResult, TellWritten } from '../../common/sources.ts';
import type { ReviewSources } from './review-sources.ts';

interface AcceptOptions {
  sources: ReviewSources;
  /** An earlier step may have moved a note of this one. */
  isStale(id: string): boolean;
  tell: TellWritten;
  onStep(result: ReviewAcceptResult): void;
}

interface Accepted {
  done: string[];
  /** Why, by proposal. */
  failed: ReadonlyMap<string, string>;
  /**
   * The last step first; a second call goes on where the first one failed. Answers reasons for what
   * has to stay.
   */
  undo: (() => Promise<string[]>) | undefined;
}

export async function acceptSteps(
  steps: ReturnType<typeof planBatch>,
  { sources, isStale, tell, onStep }: AcceptOptions,
): Promise<Accepted> {
  const done: string[] = [];
  const failed = new Map<string, string>();
  const undos: NonNullable<ReviewAcceptResult['undo']>[] = [];
  for (const { kind, items } of steps) {
    const left = items.filter(({ id }) => !isStale(id));
    if (left.length === 0) continue;
    const result = await sources[kind].accept(left, tell).catch((error): ReviewAcceptResult => {
      const reason = ipcErrorMessage(error);
      return { done: [], failed: left.map(({ id }) => ({ id, reason })) };
    });
    done.push(...result.done);
    for (const { id, reason } of result.failed) failed.set(id, reason);
    if (result.undo) undos.push(result.undo);
    onStep(result);
  }
  const staying: string[] = [];
  async function undo(): Promise<string[]> {
    for (let last = undos.at(-1); last; last = undos.at(-1)) {
      const reason = await last(tell);
      if (reason !== undefined) staying.push(reason);
      undos.pop();
    }
    return staying;
  }
  return { done, failed, undo: undos.length > 0 ? undo : undefined };
}
