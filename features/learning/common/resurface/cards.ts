// The cards that bring something back into view, and the signals from which they are chosen.

export interface ResurfaceInput {
  notes: readonly ResurfaceNote[];
  /** Among which one's past self is found. Defaults to `notes`. */
  pastSelfNotes?: readonly ResurfaceNote[];
  sr: readonly ReviewRecord[];
  links: readonly LinkCandidate[];
  tensions: readonly OpenTension[];
  activity: readonly ClusterActivity[];
  /** Times are milliseconds since the epoch. */
  now: number;
  /** Clusters touched in the last days. */
  activeClusters?: ReadonlySet<string>;
  /** The keys of cards shown not long ago, the latest last. */
  recentlyUsed?: ReadonlySet<string>;
  /** `tensionKey` of those that were shown too often. */
  demotedTensionKeys?: ReadonlySet<string>;
  /** Whole days; 0 when there never was a time before. Defaults to 0. */
  daysSinceLastResurface?: number;
  /** Answers from 0 to below 1. Defaults to chance. */
  rng?: () => number;
}

export interface ResurfaceNote {
  path: string;
  title: string;
  createdAt: number;
  /** When it was last picked; null when it never was. */
  lastReviewedAt: number | null;
  excerpt: string;
}

export interface ReviewRecord {
  nodeId: string;
  nextReviewAt: number | null;
  ease: number;
}

export interface LinkCandidate {
  fromPath: string;
  toPath: string;
  score: number;
  cluster: string;
  /** Defaults to 0. */
  priority?: number;
  /** What found it; absent for notes whose titles are alike. */
  source?: 'semantic' | 'fringe';
  why?: string;
  /** Notes that lie apart and belong together. */
  batchPaths?: readonly string[];
}

export interface OpenTension {
  aPath: string;
  bPath: string;
  reason: string;
  aExcerpt?: string;
  bExcerpt?: string;
}

export interface ClusterActivity {
  cluster: string;
  lastTouchedAt: number;
  noteCount: number;
  entryPath?: string;
}

export interface PastSelfCard {
  kind: 'past-self';
  empty: false;
  notePath: string;
  noteTitle: string;
  ageDays: number;
  excerpt: string;
}

export type TensionCard = { kind: 'tension'; empty: false } & OpenTension;

export interface DueCard {
  kind: 'srs-due';
  empty: false;
  nodeId: string;
  daysOverdue: number;
  ease: number;
}

export type ConnectionCard = { kind: 'new-connection'; empty: false } & LinkCandidate;

export interface BlindspotCard {
  kind: 'blindspot';
  empty: false;
  cluster: string;
  daysSince: number;
  noteCount: number;
  entryPath?: string;
}

type FilledCard = PastSelfCard | TensionCard | DueCard | ConnectionCard | BlindspotCard;

/** Keeps the place of a kind that has nothing to show. */
export interface EmptyCard {
  kind: FilledCard['kind'];
  empty: true;
  /** The key of the text that says why. */
  reason: string;
}

export type PickedCard = FilledCard | EmptyCard;

export function tensionKey({ aPath, bPath }: Pick<OpenTension, 'aPath' | 'bPath'>): string {
  return `${aPath}::${bPath}`;
}

export function linkKey({ fromPath, toPath }: Pick<LinkCandidate, 'fromPath' | 'toPath'>): string {
  return `${fromPath}->${toPath}`;
}

/** The first folder of a path, or of a cluster such as "Projects/Site". */
export function topFolder(path: string): string {
  return path.split('/', 1)[0]!;
}
