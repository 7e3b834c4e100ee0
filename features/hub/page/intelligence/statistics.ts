// When the figures of the vault are read: while somebody looks at them, and otherwise once a day, for
// their history. They cost the vault's process a second, so nobody waits for them.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { VaultAnalytics } from '#contract/channels/vault-scans.ts';
import { loadVaultAnalytics } from '#vault/page/analytics.ts';
import { getHubAnalyticsTarget } from '#vault/page/analytics-target.ts';
import { collectInsights } from '../../common/insights.ts';
import type { HubOptions } from '../options.ts';
import type { StatisticsView } from './view.ts';

const AFTER_START_MS = 8000;
const FRESH_MS = 5 * 60_000;

export function createStatistics(root: HTMLElement, host: HubOptions) {
  let view: Promise<StatisticsView> | undefined;
  let latest = 0;
  let loading = 0;
  let readAt = 0;
  let soon: ReturnType<typeof setTimeout> | undefined;

  async function loadView(): Promise<StatisticsView> {
    const { createStatisticsView } = await import('./view.ts');
    return createStatisticsView(root.querySelector<HTMLElement>('[data-slot="statistics"]')!);
  }

  async function readScores(analytics: VaultAnalytics) {
    const { readIntelligence } = await import('./reading.ts');
    const reading = await readIntelligence(host, analytics);
    readAt = Date.now();
    return reading;
  }

  /** Only the newest request paints: another vault may have been chosen meanwhile. */
  async function show(): Promise<void> {
    const turn = ++latest;
    const bar = root.querySelector('[data-slot="loading-bar"]');
    const shown = await (view ??= loadView());
    if (turn !== latest) return;
    shown.watch(true);
    loading++;
    bar?.classList.add('vh-loading');
    try {
      const target = getHubAnalyticsTarget();
      const snapshot = await loadVaultAnalytics(target);
      const figures = snapshot.analytics as VaultAnalytics;
      if (turn === latest) shown.showInsights(collectInsights(figures, snapshot.topology));
      const own = target === null ? figures : await getOrvane()!.vault!.fullAnalytics!();
      const reading = await readScores(own).catch(reportFailure);
      if (turn === latest && reading) shown.showReading(reading);
    } finally {
      loading--;
      bar?.classList.toggle('vh-loading', loading > 0);
    }
  }

  function rest(): void {
    latest++;
    void view?.then((shown) => shown.watch(false));
  }

  async function readQuietly(): Promise<void> {
    const { isReadToday } = await import('./reading.ts');
    // Their card, or the block that serves in its place, leads to the statistics.
    const ways = root.querySelectorAll('button[data-view="stats"]');
    const isShown = [...ways].some((way) => way.checkVisibility());
    if (isShown ? Date.now() - readAt < FRESH_MS : isReadToday()) return;
    const analytics = await getOrvane()?.vault?.fullAnalytics?.();
    if (analytics) await readScores(analytics);
  }

  return {
    show,
    /** Nobody looks at them any more. */
    rest,
    relocalize: async () => (await view)?.relocalize(),
    /** For the card and the history, once nothing more urgent is left to do. */
    readAtRest(): void {
      if (soon !== undefined) return;
      soon = setTimeout(() => {
        soon = undefined;
        requestIdleCallback(() => readQuietly().catch(reportFailure));
      }, AFTER_START_MS);
    },
    destroy(): void {
      clearTimeout(soon);
      rest();
    },
  };
}

function reportFailure(error: unknown): void {
  console.warn('[vault-hub] radar d’intelligence indisponible:', error);
}
