// What the review shows while it is open: what each source has, and what of it was overtaken.

import type { MergeEffects } from './merge/undo-record.ts';
import {
  REVIEW_SOURCES,
  type ReviewItem,
  type ReviewKind,
  type ReviewLoadResult,
} from './sources.ts';

export interface SourceState {
  status: 'idle' | 'loading' | 'ready' | 'error';
  /** While it loads, those shown before or found so far. */
  items?: readonly ReviewItem[];
  /** Reason codes about the whole load. */
  note?: string;
  error?: string;
  retry?: boolean;
}

export interface ReviewQueue {
  sources: Readonly<Record<ReviewKind, SourceState>>;
  /** Ids of proposals that a change has overtaken: they stay in sight, and cannot be accepted. */
  stale: ReadonlySet<string>;
  /** By pair: notes that merges took away. A source may still know them as they were. */
  merged: ReadonlyMap<string, readonly string[]>;
}

export interface QueueChange {
  queue: ReviewQueue;
  /** Sources whose proposals may be others now. */
  reload: ReviewKind[];
}

/** What is accepted together is applied in this order. */
const BATCH_ORDER = ['ia', 'classer', 'ranger', 'lier'] as const;
/** Looking for links again costs model calls. */
export const RELOADED_SOURCES = ['ia', 'classer', 'ranger', 'fusionner'] as const;

export const EMPTY_QUEUE: ReviewQueue = {
  sources: {
    ia: { status: 'idle' },
    classer: { status: 'idle' },
    fusionner: { status: 'idle' },
    ranger: { status: 'idle' },
    lier: { status: 'idle' },
  },
  stale: new Set(),
  merged: new Map(),
};

export function withSource(queue: ReviewQueue, kind: ReviewKind, state: SourceState): ReviewQueue {
  return { ...queue, sources: { ...queue.sources, [kind]: state } };
}

/** What is known stays in sight, but for links: they may be looked for in other notes. */
export function beginLoading(queue: ReviewQueue, kind: ReviewKind): ReviewQueue {
  const items = kind === 'lier' ? [] : itemsOf(queue, kind);
  return withSource(queue, kind, { status: 'loading', ...(items.length > 0 && { items }) });
}

export function withPartialItems(
  queue: ReviewQueue,
  kind: ReviewKind,
  items: readonly ReviewItem[],
): ReviewQueue {
  if (queue.sources[kind].status !== 'loading') return queue;
  return withoutMerged(withSource(queue, kind, { status: 'loading', items }));
}

export function withLoaded(
  queue: ReviewQueue,
  kind: ReviewKind,
  result: ReviewLoadResult,
): ReviewQueue {
  if (!result.ok) {
    const { error, retry } = result;
    return withSource(queue, kind, { status: 'error', error, retry });
  }
  const { items, note } = result;
  const loaded = withSource(queue, kind, {
    status: 'ready',
    items,
    ...(note !== undefined && { note }),
  });
  const fresh = new Set(items.map(({ id }) => id));
  return withoutMerged({ ...loaded, stale: queue.stale.difference(fresh) });
}

function withoutMerged(queue: ReviewQueue): ReviewQueue {
  const { merged } = queue;
  if (merged.size === 0) return queue;
  return withoutApplied(queue, { done: merged.keys(), touched: [...merged.values()].flat() }).queue;
}

export function itemsOf({ sources }: ReviewQueue, kind: ReviewKind): readonly ReviewItem[] {
  const { status, items = [] } = sources[kind];
  return status === 'ready' || status === 'loading' ? items : [];
}

export function allItems(queue: ReviewQueue): ReviewItem[] {
  return REVIEW_SOURCES.flatMap((kind) => itemsOf(queue, kind));
}

/** Null as long as nobody knows. */
export function countOf({ sources }: ReviewQueue, kind: ReviewKind): number | null {
  const { status, items } = sources[kind];
  if (status === 'ready') return items?.length ?? 0;
  return status === 'loading' && items ? items.length : null;
}

export function countAll(queue: ReviewQueue): number | null {
  const counts = REVIEW_SOURCES.map((kind) => countOf(queue, kind)).filter((n) => n !== null);
  return counts.length === 0 ? null : counts.reduce((sum, count) => sum + count, 0);
}

export function isCheckable({ stale }: ReviewQueue, item: ReviewItem): boolean {
  return item.batchable && item.kind !== 'fusionner' && !stale.has(item.id);
}

/** What can be accepted of `items`, step by step. An earlier step may make a later one stale. */
export function planBatch(
  queue: ReviewQueue,
  items: readonly ReviewItem[],
): { kind: ReviewKind; items: ReviewItem[] }[] {
  return BATCH_ORDER.map((kind) => ({
    kind,
    items: items.filter((item) => item.kind === kind && isCheckable(queue, item)),
  })).filter(({ items }) => items.length > 0);
}

export interface Applied {
  done?: Iterable<string>;
  /** Notes that lie elsewhere now. */
  moved?: readonly { from: string }[];
  /** Notes that are no longer what they were. */
  touched?: readonly string[];
}

/** After something was accepted. */
export function withoutApplied(queue: ReviewQueue, change: Applied): QueueChange {
  const done = new Set(change.done);
  const touched = new Set(change.touched);
  const origins = new Set(change.moved?.map(({ from }) => from));
  const isTouched = ({ paths }: ReviewItem) => paths.some((path) => touched.has(path));
  const sources = { ...queue.sources };
  for (const kind of REVIEW_SOURCES) {
    const { items, ...state } = sources[kind];
    if (!items) continue;
    const kept = items.filter(
      (item) => !done.has(item.id) && (kind === 'lier' || !isTouched(item)),
    );
    sources[kind] = { ...state, items: kept };
  }
  const stale = queue.stale.difference(done);
  for (const item of itemsOf({ ...queue, sources }, 'lier')) {
    if (origins.has(item.paths[0]!) || isTouched(item)) stale.add(item.id);
  }
  const reload = RELOADED_SOURCES.filter((kind) => sources[kind].status === 'ready');
  return { queue: { ...queue, sources, stale }, reload };
}

/** After two notes became one. */
export function withMerge(
  queue: ReviewQueue,
  { id, vanished, moved, touched }: MergeEffects,
): QueueChange {
  const merged = new Map(queue.merged).set(id, vanished);
  return withoutApplied({ ...queue, merged }, { done: [id], moved, touched });
}

/** The next loads may propose the pair again. */
export function withMergeUndone(queue: ReviewQueue, id: string): ReviewQueue {
  const merged = new Map(queue.merged);
  merged.delete(id);
  return { ...queue, merged };
}

/** "main → target", taken apart at its first arrow. */
export function splitTitle(title: string): { main: string; arrow?: string; target?: string } {
  const [, main, arrow, target] = /^(.*?) ([→↔]) (.*)$/s.exec(title) ?? [];
  return main === undefined ? { main: title } : { main, arrow: arrow!, target: target! };
}

/** From no row the first one, or the last one upwards. */
export function nextFocused(
  ids: readonly string[],
  focused: string | null,
  step: 1 | -1,
): string | null {
  const at = focused === null ? -1 : ids.indexOf(focused);
  if (at === -1) return (step === 1 ? ids[0] : ids.at(-1)) ?? null;
  return ids[Math.min(Math.max(at + step, 0), ids.length - 1)]!;
}
