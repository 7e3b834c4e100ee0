// Asks the sources what they propose. Whoever asks one of them anew hears nothing more of the last time.

import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import type { ReviewKind, ReviewLoadOptions, ReviewLoadResult } from '../../common/sources.ts';
import type { ReviewSources } from './review-sources.ts';

export function createSourceLoads(sources: ReviewSources) {
  const underWay = new Map<ReviewKind, AbortController>();
  return {
    /** Undefined when nobody waits for it any more, "stopped" when it found nothing until `stop`. */
    async load(
      kind: ReviewKind,
      { onPartial, ...options }: Omit<ReviewLoadOptions, 'signal'>,
    ): Promise<ReviewLoadResult | 'stopped' | undefined> {
      underWay.get(kind)?.abort();
      const own = new AbortController();
      underWay.set(kind, own);
      const isCurrent = () => underWay.get(kind) === own;
      const result = await sources[kind]
        .load({
          ...options,
          signal: own.signal,
          onPartial: (items) => isCurrent() && onPartial?.(items),
        })
        .catch((error): ReviewLoadResult => {
          return { ok: false, error: ipcErrorMessage(error), retry: true };
        });
      if (!isCurrent()) return undefined;
      return own.signal.aborted && !result.ok ? 'stopped' : result;
    },
    /** What it has found so far still counts. */
    stop(kind: ReviewKind): void {
      underWay.get(kind)?.abort();
    },
    /** Nobody waits for any of them. */
    abandon(): void {
      for (const load of underWay.values()) load.abort();
      underWay.clear();
    },
  };
}
