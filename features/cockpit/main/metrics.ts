// The business figures of this person: one file beside the settings, whichever universe is open.

import { copyFile, mkdir, readFile } from 'node:fs/promises';
import { utcDateIso } from '#base/common/local-date.ts';
import { atomicWriteText } from '#base/main/atomic-write.ts';
import { isMissingPath, toIpcError } from '#base/main/ipc/errors.ts';
import { createQueue } from '#base/main/queue.ts';
import { userDataPath } from '#base/main/user-data.ts';
import type { ChannelCall } from '#contract/channels/index.ts';
import { systemWriteContext } from '#vault/common/registry/write-context.ts';
import { getWriteRegistry } from '#vault/main/registry/index.ts';
import type { MetricPoint } from '../common/metrics/ids.ts';
import { isMonthNote, metricsMonthPath, renderMonth } from '../common/metrics/month-note.ts';
import { monthSlice } from '../common/metrics/read.ts';
import {
  dueMonths,
  type MetricsStore,
  parseStore,
  serializeStore,
  upsertPoints,
} from '../common/metrics/store.ts';

export type Clock = () => number;

type UpsertAnswer = ReturnType<ChannelCall<'metrics:upsert'>>;

export type UpsertMetrics = (points: readonly MetricPoint[]) => Promise<UpsertAnswer>;

interface MetricsOptions {
  vaultRoot: string;
  now: Clock;
  /** Called once new figures are on the disk. */
  onApplied(count: number): void;
}

/** Whoever reads or writes waits for those before, so that no figure is lost under another. */
export function createMetrics({ vaultRoot, now, onApplied }: MetricsOptions) {
  const inTurn = createQueue();
  let cache: MetricsStore | undefined;
  /** Something in the file could not be read, and the next write would end it. */
  let isDamaged = false;

  async function load(): Promise<MetricsStore> {
    if (cache) return cache;
    const text = await readFile(filePath(), 'utf8').catch((error) => {
      if (!isMissingPath(error)) throw error;
      return null;
    });
    const { store, dropped, reason } = parseStore(text);
    if (reason !== null) {
      console.warn(
        `[orvane][metrics] lecture dégradée (${dropped} point(s) écarté(s)) : ${reason}`,
      );
      isDamaged = true;
    }
    cache = store;
    return store;
  }

  async function persist(store: MetricsStore): Promise<void> {
    await mkdir(userDataPath(), { recursive: true });
    if (isDamaged) await copyFile(filePath(), `${filePath()}.bad`);
    isDamaged = false;
    await atomicWriteText(filePath(), serializeStore(store));
    cache = store;
  }

  async function writeMonths(store: MetricsStore, months: readonly string[], today: string) {
    const written: string[] = [];
    const failed: { month: string; reason: string }[] = [];
    for (const month of months) {
      const path = metricsMonthPath(month);
      const text = renderMonth(month, monthSlice(store, month), today);
      try {
        const context = systemWriteContext('metrics-snapshot', [path]);
        const change = (found: string) => (found === '' || isMonthNote(found) ? text : found);
        await getWriteRegistry(vaultRoot).update(path, change, context, { create: true });
        written.push(path);
      } catch (error) {
        failed.push({ month, reason: toIpcError(error, 'metrics').code });
      }
    }
    return { written, failed };
  }

  async function upsert(points: unknown): Promise<UpsertAnswer> {
    const today = utcDateIso(now());
    const { store, ...result } = upsertPoints(await load(), points);
    let snapshot: Awaited<ReturnType<typeof writeMonths>> = { written: [], failed: [] };
    if (result.applied === 0) return { ok: true, ...result, snapshot };
    await persist(store);
    const months = dueMonths(store, today);
    if (months.length > 0) {
      snapshot = await writeMonths(store, months, today);
      const pendingMonths = snapshot.failed.map(({ month }) => month);
      await persist({ ...store, lastSnapshotDate: today, pendingMonths });
    }
    onApplied(result.applied);
    return { ok: true, ...result, snapshot };
  }

  return {
    /** Rejects when the file is there and cannot be read. */
    read: (): Promise<MetricsStore> => inTurn(load),

    async upsert(points: unknown): Promise<UpsertAnswer> {
      if (!Array.isArray(points)) return { ok: false, reason: 'points must be an array' };
      return inTurn(() => upsert(points)).catch(failureReason);
    },
  };
}

export type Metrics = ReturnType<typeof createMetrics>;

export function failureReason(error: unknown): { ok: false; reason: string } {
  return { ok: false, reason: toIpcError(error, 'metrics').code };
}

function filePath(): string {
  return userDataPath('metrics.json');
}
