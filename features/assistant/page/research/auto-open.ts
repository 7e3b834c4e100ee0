// Shows a web research by itself when it takes long.

import type { BusTopics } from '#base/page/bus-topics.ts';

const AUTO_OPEN_THRESHOLD_MS = 2000;

export interface AutoOpenOptions {
  open(researchId: string): void;
  isOpen(): boolean;
  now?(): number;
  /** Defaults to two seconds. */
  thresholdMs?: number;
}

export function createCrawlerAutoOpen({
  open,
  isOpen,
  now = Date.now,
  thresholdMs = AUTO_OPEN_THRESHOLD_MS,
}: AutoOpenOptions) {
  /** The researches that go on, each with its timer. */
  const watched = new Map<string, ReturnType<typeof setTimeout>>();

  return {
    observe({ type, researchId, at }: BusTopics['crawler:event']): void {
      if (type === 'plan' && !watched.has(researchId)) {
        const check = () => {
          if (!isOpen()) open(researchId);
        };
        watched.set(researchId, setTimeout(check, Math.max(0, thresholdMs - (now() - at))));
      } else if (type === 'done' || type === 'error') {
        clearTimeout(watched.get(researchId));
        watched.delete(researchId);
      }
    },
    dispose(): void {
      for (const timer of watched.values()) clearTimeout(timer);
      watched.clear();
    },
  };
}
