// The channels over what the assistant remembers: events, rules, and what is not to be asked again.

import type { EpisodeEvent, EpisodeStore } from '#features/memory/common/episodes.ts';
import type { WriteContext } from '#vault/common/registry/write-context.ts';
import type { IpcErrorResult } from '../error-codes.ts';

type Written<Refusal extends string> =
  { ok: true } | { ok: false; error: Refusal | 'no_vault_root' } | IpcErrorResult;

export interface MemoryChannels {
  /** The event is bounded before it is stored; its version is worked out anew. */
  'memory:append': (
    payload: { store: EpisodeStore; event: EpisodeEvent },
    context: WriteContext,
  ) => Written<'unknown_store' | 'invalid_event' | 'store_newer_version'>;
  /** The last `limit` events, oldest first; all of them without a limit. */
  'memory:read': (payload: { store: EpisodeStore; limit?: number }) => {
    ok: boolean;
    events: EpisodeEvent[];
  };
  'memory:rejectedRead': () => string[];
  'memory:rejectedAdd': (lines: string[], context: WriteContext) => Written<never>;
  /** Rejects when the rules are there but cannot be read: nobody may write after that. */
  'memory:rulesRead': () => { rules: string[]; rejected: string[] };
  'memory:rulesWrite': (
    payload: { rules: string[]; rejected?: string[] },
    context: WriteContext,
  ) => Written<'invalid_payload' | 'rules_over_cap' | 'rule_over_cap'>;
  'memory:distillRead': () => { distilledUpTo: number };
  /** The mark never moves back. */
  'memory:distillWrite': (
    payload: { distilledUpTo: number },
    context: WriteContext,
  ) => Written<'invalid_payload'>;
}
