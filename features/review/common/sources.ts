// What waits for the user's yes, and what each of its sources can do.

/** In the order in which they are shown. */
export const REVIEW_SOURCES = ['ia', 'classer', 'fusionner', 'ranger', 'lier'] as const;

export type ReviewKind = (typeof REVIEW_SOURCES)[number];

/** One proposal. Nothing is written before it is accepted. */
export interface ReviewItem<Ref = unknown> {
  id: string;
  kind: ReviewKind;
  /** May read "what → where". */
  title: string;
  /** May be empty. */
  reason: string;
  /** Vault paths that it touches. */
  paths: readonly string[];
  /** From 0 to 1. */
  confidence?: number;
  /** May be accepted together with others. */
  batchable: boolean;
  /** The source's own record. */
  ref: Ref;
}

export interface ReviewLoadOptions {
  signal?: AbortSignal;
  /** Links are only looked for in these notes. */
  onlyPaths?: readonly string[];
  /** The user asked for it: what costs model calls may run. */
  explicit?: boolean;
  /** Hears of items that are there before a slow step ends. */
  onPartial?(items: readonly ReviewItem[]): void;
}

/** `note` and `error` are reason codes or texts. */
export type ReviewLoadResult =
  | { ok: true; items: readonly ReviewItem[]; note?: string }
  | { ok: false; error: string; retry: boolean };

/** Hears how many of the writes are done. */
export type TellWritten = (done: number, total: number) => void;

export type Undo = (tell?: TellWritten) => Promise<string | undefined>;

export interface ReviewAcceptResult {
  /** Ids of what was applied. */
  done: string[];
  failed: { id: string; reason: string }[];
  /** Notes that lie elsewhere now. */
  moved?: readonly { from: string; to: string }[];
  /**
   * Takes all of it back, or throws an error whose message is a reason: it can be called again then.
   * Answers a reason for what has to stay as it is.
   */
  undo?: Undo;
}

export interface ReviewSource {
  readonly kind: ReviewKind;
  load(options?: ReviewLoadOptions): Promise<ReviewLoadResult>;
  accept(items: readonly ReviewItem[], tell?: TellWritten): Promise<ReviewAcceptResult>;
  /** Later loads leave them out. */
  dismiss(items: readonly ReviewItem[]): Promise<void> | void;
  /** What is still open was ignored. */
  close(): void;
}
