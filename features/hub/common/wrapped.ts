// The year in review: what it counts, and the pace at which the universe grows back.

export interface WrappedSources {
  /** Events of the log of thinking work. */
  events: readonly { at: number; xp: number; action: string }[];
  topology: { nodeCount: number; edgeCount: number; hubs: readonly { label: string }[] };
  topTags: readonly { tag: string }[];
  streakBest: number;
  /** What stands settled and learnt, also without a log. */
  settledTensions: number;
  learntCards: number;
  /** When the notes were last modified, in milliseconds. */
  times: readonly number[];
  now: number;
}

export type WrappedStats = ReturnType<typeof computeWrappedStats>;

const PERIOD_MS = 365 * 86_400_000;
const MIN_NOTES = 15;
const MIN_CONNECTIONS = 8;

export function computeWrappedStats({
  events,
  topology: { nodeCount, edgeCount, hubs },
  topTags,
  streakBest,
  settledTensions,
  learntCards,
  times,
  now,
}: WrappedSources) {
  const first = times
    .filter((time) => time > 0)
    .reduce((least, time) => Math.min(least, time), Number.POSITIVE_INFINITY);
  const from = Math.min(now, Math.max(now - PERIOD_MS, Number.isFinite(first) ? first : 0));
  const inPeriod = events.filter(({ at }) => at >= from && at <= now);
  const count = (action: string) => inPeriod.filter((event) => event.action === action).length;
  const missing =
    nodeCount < MIN_NOTES ? 'notes' : edgeCount < MIN_CONNECTIONS ? 'connections' : null;
  return {
    notes: nodeCount,
    connections: edgeCount,
    streakBest,
    tensions: Math.max(settledTensions, count('RESOLVE_TENSION')),
    cards: Math.max(learntCards, count('MEMORIZE_CARD')),
    sources: count('ATOMIZE_SOURCE'),
    xp: inPeriod.reduce((sum, { xp }) => sum + xp, 0),
    territory: topTags[0]?.tag ?? null,
    hub: hubs[0]?.label ?? null,
    from,
    to: now,
    /** What the story still lacks. */
    missing: missing as 'notes' | 'connections' | null,
  };
}

export function wrappedPeriodLabel({ from, to }: Pick<WrappedStats, 'from' | 'to'>): string {
  const [first, last] = [from, to].map((time) => new Date(time).getUTCFullYear());
  return first === last ? String(last) : `${first} → ${last}`;
}

const NODES_PER_SECOND = 12;
const MIN_MS = 7000;
const MAX_MS = 55_000;
const FRAME_RATE = 60;

export interface ReplayPlan {
  nodeCount: number;
  durationMs: number;
  /** So many appear together. */
  batchSize: number;
}

export function planReplay(nodeCount: number): ReplayPlan {
  const natural = (nodeCount / NODES_PER_SECOND) * 1000;
  const durationMs = Math.min(MAX_MS, Math.max(MIN_MS, natural));
  const perFrame = nodeCount / (durationMs / 1000) / FRAME_RATE;
  return { nodeCount, durationMs, batchSize: Math.max(1, Math.ceil(perFrame)) };
}

export function revealedCount(
  { nodeCount, durationMs, batchSize }: ReplayPlan,
  elapsedMs: number,
): number {
  if (elapsedMs >= durationMs) return nodeCount;
  const shown = (Math.max(0, elapsedMs) / durationMs) * nodeCount;
  return Math.floor(shown / batchSize) * batchSize;
}
