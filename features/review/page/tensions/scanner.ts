// Turns pairs of notes into stored tensions, for those that a model finds to contradict each other.

import { mapWithConcurrency } from '#base/common/concurrency.ts';
import { messageOf } from '#base/common/message-of.ts';
import { eventBus } from '#base/page/event-bus.ts';
import {
  isOpenTension,
  mergeContradictionPairs,
  type TensionRecord,
  tensionPairKey,
} from '#vault/common/tensions.ts';
import { readContradictionList, saveContradictions } from '#vault/page/tensions.ts';
import { orderedPair } from '../../common/tensions/candidates.ts';
import type { TensionFunnel } from './funnel.ts';

export interface TensionsFound {
  pairs: readonly TensionRecord[];
  /** Open tensions, the new ones among them. */
  total: number;
}

export type ScanProgress = (done: number, total: number) => void;

const QUESTIONS_AT_ONCE = 4;

/** Answers the new tensions, which are stored and announced. */
export async function scanForTensions(
  { pullCandidates, classify }: Pick<TensionFunnel, 'pullCandidates' | 'classify'>,
  onProgress?: ScanProgress,
): Promise<TensionRecord[]> {
  const candidates = await pullCandidates();
  const seen = new Set(readContradictionList().map(({ a, b }) => tensionPairKey(a, b)));
  const work = candidates.flatMap(({ a, b }) => {
    const key = tensionPairKey(a, b);
    if (a === b || seen.has(key)) return [];
    seen.add(key);
    return orderedPair(a, b);
  });
  let done = 0;
  const results = await mapWithConcurrency(work, QUESTIONS_AT_ONCE, async (pair) => {
    const result = await classify(pair).catch((error) => {
      console.warn('[contradiction-scanner] classify failed (candidat ignoré):', messageOf(error));
      return null;
    });
    onProgress?.(++done, work.length);
    return result;
  });
  const fresh = work.flatMap((pair, at): TensionRecord[] => {
    const reason = results[at]?.reason;
    return reason ? [{ ...pair, reason, detectedAt: Date.now(), resolved: false }] : [];
  });
  if (fresh.length === 0) return [];
  // The user may have settled some meanwhile, and another scan found the same.
  const stored = readContradictionList();
  const merged = mergeContradictionPairs(stored, fresh);
  saveContradictions(merged);
  const pairs = merged.slice(stored.length);
  if (pairs.length > 0) {
    eventBus.emit('contradiction:detected', { pairs, total: merged.filter(isOpenTension).length });
  }
  return pairs;
}

/** Only pairs in which one of these notes takes part. */
export async function scanContradictionsForNotes(
  paths: readonly string[],
  funnel: TensionFunnel,
): Promise<TensionRecord[]> {
  if (paths.length === 0) return [];
  const own = new Set(paths);
  return scanForTensions({
    ...funnel,
    async pullCandidates() {
      return (await funnel.pullCandidates()).filter(({ a, b }) => own.has(a) || own.has(b));
    },
  });
}
