// What the assistant has learned to propose, until the user decides or a week has gone by.

import { isRecord, recordOf, textOf } from '#base/common/records.ts';
import { readStoredJson, writeStoredJson } from '#base/page/storage/index.ts';
import { textsOf } from '../../common/stored-values.ts';
import type { RoutineProposal } from './routines.ts';

export interface ActionQueueItem {
  kind: 'process-card';
  /** The slug of the routine. */
  id: string;
  title: string;
  trigger: string;
  steps: string[];
  /** Milliseconds since the epoch. */
  createdAt: number;
}

const MOST_ITEMS = 5;
const LIFETIME_MS = 7 * 24 * 60 * 60 * 1000;

/** Oldest first. */
export function readActionQueue(now = Date.now()): ActionQueueItem[] {
  const stored = recordOf(readStoredJson<unknown>('ACTION_QUEUE', null)).items;
  const items = (Array.isArray(stored) ? stored : []).filter(isRecord).map((item) => ({
    kind: 'process-card' as const,
    id: textOf(item.id),
    title: textOf(item.title),
    trigger: textOf(item.trigger),
    steps: textsOf(item.steps),
    createdAt: Number.isFinite(item.createdAt) ? (item.createdAt as number) : 0,
  }));
  const fresh = items.filter(({ createdAt }) => now - createdAt < LIFETIME_MS);
  if (fresh.length < items.length) writeStoredJson('ACTION_QUEUE', { items: fresh });
  return fresh.sort((a, b) => a.createdAt - b.createdAt);
}

/** In place of an older proposal of the same routine. */
export function enqueueRoutine(
  { slug, title, trigger, steps }: RoutineProposal,
  now = Date.now(),
): void {
  const others = readActionQueue(now).filter(({ id }) => id !== slug);
  const item = { kind: 'process-card', id: slug, title, trigger, steps, createdAt: now };
  writeStoredJson('ACTION_QUEUE', { items: [...others, item].slice(-MOST_ITEMS) });
}

export function dequeueAction(id: string): void {
  const items = readActionQueue().filter((item) => item.id !== id);
  writeStoredJson('ACTION_QUEUE', { items });
}
