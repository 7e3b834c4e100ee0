// The notes by their meaning, and what the assistant remembers of the day.

import type { WriteContext } from '#vault/common/registry/write-context.ts';

/** What became of the wish to index notes. */
export type IndexAnswer =
  | { ok: true; indexed: number; total?: number; deleted?: number; elapsedMs: number }
  /** Many notes: the user is to agree first. */
  | { ok: false; reason: 'needs-confirm'; total: number; estimatedMs: number }
  | { ok: false; reason: 'disabled' | 'model-missing' | 'runtime-failed' }
  /** `lastError` of the status says more. */
  | { ok: false; reason: 'error'; elapsedMs: number };

export interface SemanticHit {
  /** Of a note, or "hot://" and the id of something remembered of the day. */
  path: string;
  /** The higher, the closer. */
  score: number;
  source?: 'hot';
  /** Only of what is remembered, as `at`: milliseconds since the epoch. */
  text?: string;
  at?: number;
  kind?: HotKind;
}

export interface SemanticStatus {
  enabled: boolean;
  modelPresent: boolean;
  modelId: string | null;
  state: 'idle' | 'building';
  /** Of the notes that are being indexed. */
  done: number;
  total: number;
  /** Notes in the index. */
  indexed: number;
  /** Numbers in each vector. */
  dim: number;
  /** In milliseconds since the epoch; 0: never. */
  builtAt: number;
  lastError: string | null;
}

export type HotKind = 'exchange' | 'note' | 'tension';

/** Either a ready text, or what it is to be made of. */
export interface HotRecordInput {
  kind?: HotKind;
  text?: string;
  /** Of an exchange `question` and `answer`, else `title` and `body`. */
  fields?: Partial<Record<'question' | 'answer' | 'title' | 'body', string>>;
}

export type HotRecordAnswer =
  | { ok: true; entries: number }
  | { ok: false; reason: 'disabled' | 'empty' | 'model-missing' | 'error' };

export interface HotStatus {
  enabled: boolean;
  entries: number;
  chars: number;
  /** 0 when there is none. */
  oldestAt: number;
  newestAt: number;
  ttlMs: number;
  maxEntries: number;
  maxChars: number;
}

export interface SemanticChannels {
  'semantic:rebuild': (
    options: { force?: boolean } | undefined,
    context: WriteContext,
  ) => IndexAnswer;
  /** Without paths it looks at every note. */
  'semantic:index': (paths: string[] | undefined, context: WriteContext) => IndexAnswer;
  /** Of notes alone, unless memories of the day are wanted, too. */
  'semantic:search': (query: string, count?: number, withMemories?: boolean) => SemanticHit[];
  'semantic:neighbors': (path: string, count?: number) => SemanticHit[];
  'semantic:status': () => SemanticStatus;
  'hot:record': (input: HotRecordInput, context: WriteContext) => HotRecordAnswer;
  'hot:purge': (context: WriteContext) => { ok: true };
  'hot:status': () => HotStatus;
}
