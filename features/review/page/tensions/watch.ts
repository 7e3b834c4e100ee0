// Looks for notes that contradict each other: in the background from time to time, and when asked.

import { eventBus } from '#base/page/event-bus.ts';
import { translate, translatePlural } from '#base/page/i18n.ts';
import { resolveFicheAiMode } from '#features/search/page/fiches/ai-mode.ts';
import { isOpenTension } from '#vault/common/tensions.ts';
import { isDemoUniverse } from '#vault/page/demo-status.ts';
import { readContradictionList } from '#vault/page/tensions.ts';
import { createTensionFunnel } from './funnel.ts';
import { type ScanProgress, scanContradictionsForNotes, scanForTensions } from './scanner.ts';

/** Questions to a model for each scan that nobody asked for. */
const TENSION_CLASSIFY_BUDGET = 20;
const FIRST_SCAN_MS = 10_000;
const SCAN_EVERY_MS = 4 * 60 * 60 * 1000;

/** For as long as the page lives. A universe that only shows what Orvane does has its own tensions. */
export async function watchForTensions(): Promise<void> {
  if (await isDemoUniverse()) return;
  const tag = '[contradiction-scanner]';
  const funnel = createTensionFunnel({ budget: TENSION_CLASSIFY_BUDGET, tag });
  const scan = async () => {
    try {
      const canAsk = (await resolveFicheAiMode()) !== 'none';
      if (canAsk) tellFound((await scanForTensions(funnel)).length);
    } catch (error) {
      console.warn(`${tag} scan failed:`, error);
    }
    setTimeout(scan, SCAN_EVERY_MS);
  };
  setTimeout(scan, FIRST_SCAN_MS);
}

function tellFound(n: number): void {
  if (n === 0) return;
  const total = readContradictionList().filter(isOpenTension).length;
  eventBus.emit('toast:info', {
    message: translatePlural('tensions.daemon.found', n),
    sub: translate('tensions.daemon.foundSub', { total }),
  });
}

/** The user wants to know now. Answers how many are new. */
export async function scanEverything(onProgress: ScanProgress): Promise<number> {
  const funnel = createTensionFunnel({
    budget: 150,
    tag: '[on-demand-tension-scan]',
    isAsked: true,
    maxPairs: 60,
    maxTitlePairs: 150,
    recentLimit: 5000,
  });
  const { length } = await scanForTensions(funnel, onProgress);
  const silence = funnel.silence();
  if (silence) throw new Error(silence);
  return length;
}

/** After notes were made. Answers how many tensions are new; rejects when nobody answered. */
export async function scanFreshNotes(
  paths: readonly string[],
  stop?: AbortSignal,
): Promise<number> {
  const funnel = createTensionFunnel({
    budget: TENSION_CLASSIFY_BUDGET,
    tag: '[auto-atomize]',
    origin: 'user',
    stop,
  });
  const { length } = await scanContradictionsForNotes(paths, funnel);
  const silence = funnel.silence();
  if (silence) throw new Error(silence);
  return length;
}
