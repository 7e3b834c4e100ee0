// Proposals that the user set aside: they are not made again until he takes them back.

import { isNumber, isRecord, recordOf } from '#base/common/records.ts';

export type DismissedKind = 'classer' | 'lier' | 'ranger';

export interface ReviewDismissals {
  v: 1;
  items: Record<string, DismissedItem>;
}

interface DismissedItem {
  kind: DismissedKind;
  at: number;
  /**
   * Its first id, as long as it goes wherever its notes are moved. None once one of them was deleted, and for
   * what earlier versions kept: another note may have the name by now.
   */
  first?: string;
}

export interface Dismissal {
  id: string;
  kind: DismissedKind;
  /** Milliseconds since the epoch. */
  at: number;
}

/** Says that a note of the inbox was looked at and goes nowhere. */
export const DISCARDED_TAG = 'discarded';

const KINDS: readonly unknown[] = ['classer', 'lier', 'ranger'] satisfies DismissedKind[];
const MOST_DISMISSALS = 2000;

export function dismissalsFrom(stored: unknown): ReviewDismissals {
  const { v, items } = recordOf(stored);
  const entries = v === 1 && isRecord(items) ? Object.entries(items) : [];
  const sound = entries.flatMap(([id, item]) => {
    const { kind, at, first } = recordOf(item);
    if (!KINDS.includes(kind) || !isNumber(at)) return [];
    return [[id, { kind: kind as DismissedKind, at, ...(typeof first === 'string' && { first }) }]];
  });
  return { v: 1, items: Object.fromEntries(sound) };
}

/** The newest stay when there are too many. The same record if all were set aside before. */
export function withDismissals(
  known: ReviewDismissals,
  added: readonly Pick<Dismissal, 'id' | 'kind'>[],
  now: number,
): ReviewDismissals {
  const entries = new Map(Object.entries(known.items));
  const before = entries.size;
  for (const { id, kind } of added)
    if (!entries.has(id)) entries.set(id, { kind, at: now, first: id });
  if (entries.size === before) return known;
  const newest = [...entries].reverse().sort(([, one], [, other]) => other.at - one.at);
  const kept = new Set(newest.slice(0, MOST_DISMISSALS).map(([id]) => id));
  return { v: 1, items: Object.fromEntries([...entries].filter(([id]) => kept.has(id))) };
}

/** How a note of the inbox is set aside. */
export function inboxDismissKey(path: string): string {
  return `classer:${path}`;
}

export function isDiscarded(tags: readonly string[]): boolean {
  return tags.some((tag) => tag.replace(/^#/, '').toLowerCase() === DISCARDED_TAG);
}
