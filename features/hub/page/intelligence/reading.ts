// Reads the five scores of this universe, and keeps a reading a day.

import { localDateIso } from '#base/common/local-date.ts';
import { listOf } from '#base/common/records.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { createSlices, runInSlices } from '#base/page/slices.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import type { VaultAnalytics } from '#contract/channels/vault-scans.ts';
import { getDomainCache } from '#features/graph/page/layout/runs.ts';
import { srStatus } from '#features/learning/common/schedule.ts';
import { allFlashcardCards } from '#features/learning/page/decks.ts';
import { recentObjectiveCaptures } from '#features/learning/page/objectives/store.ts';
import { readReviews } from '#features/learning/page/schedule.ts';
import { domainDisplayName } from '../../common/archetype.ts';
import { computeIntelAxes, type IntelRadar } from '../../common/intelligence.ts';
import { appendRadarSnapshot, archetypeTitle, previousArchetype } from '../../common/radar-log.ts';
import type { HubOptions } from '../options.ts';

export interface IntelReading {
  radar: IntelRadar;
  /** As people read it; may be empty. */
  domain: string;
  /** What the figures made of the user before. */
  previous: ReturnType<typeof previousArchetype>;
}

/** `analytics` are those of the open vault: another one has no history here. */
export async function readIntelligence(
  host: HubOptions,
  analytics: VaultAnalytics,
): Promise<IntelReading> {
  const now = Date.now();
  const breathe = createSlices();
  const landscape = getDomainCache(); // this and the next may have to go through all notes first
  await breathe();
  const evidence = landscape?.profiles ?? null;
  await breathe();
  const radar = await runInSlices(
    computeIntelAxes({
      analytics,
      now,
      domains: landscape?.domains ?? [],
      evidence,
      notes: host.nodes.map(({ id, title, tags = [], mtime = 0 }) => {
        return { path: id, title: title ?? id, tags, changedAt: mtime * 1000 };
      }),
      links: host.links?.() ?? [],
      reviews: readStates(now),
      captures: recentObjectiveCaptures(),
      routines: await countRoutines(),
    }),
  );
  const domain = domainDisplayName(radar.topDomain);
  const title = archetypeTitle(radar.axes);
  const log = appendRadarSnapshot(readStoredJson('INTELLIGENCE_RADAR_LOG', []), {
    date: localDateIso(new Date(now)),
    axes: radar.axes.map(({ key, value }) => ({ key, value: Math.round(value * 1000) / 1000 })),
    archetypeTitle: title,
    ...(domain && { domain }),
  });
  writeStoredJson('INTELLIGENCE_RADAR_LOG', log);
  eventBus.emit('widget:refresh', { id: 'intelligence' });
  return { radar, domain, previous: previousArchetype(log, title) };
}

/** Whether somebody read the scores today. */
export function isReadToday(): boolean {
  const today = localDateIso(new Date());
  return listOf(readStoredJson<unknown>('INTELLIGENCE_RADAR_LOG', [])).some(
    (entry) => (entry as { date?: unknown } | null)?.date === today,
  );
}

function readStates(now: number): { path: string; state: string }[] {
  const records = readReviews();
  const cards = allFlashcardCards().map(({ id }) => `flashcard:${id}`);
  return [...new Set([...Object.keys(records), ...cards])].map((path) => {
    return { path, state: srStatus(records[path], now).state };
  });
}

async function countRoutines(): Promise<number> {
  try {
    return (await getOrvane()?.card?.read?.())?.cards.length ?? 0;
  } catch {
    return 0;
  }
}
