// The channels over what the assistant has learned of its user: profile, domains, routine cards.

import type { CardContent, CardFile, CardMeta } from '#features/memory/common/cards.ts';
import type { DomainFile, DomainMeta, DomainSlug } from '#features/memory/common/domains.ts';
import type { IdentityFile, IdentityMeta } from '#features/memory/common/identity.ts';
import type { WriteContext } from '#vault/common/registry/write-context.ts';
import type { IpcErrorResult } from '../error-codes.ts';

/** `no_vault_root`, or a fault of what was sent. */
type Written<Refusal extends string> =
  { ok: true } | { ok: false; error: Refusal | 'no_vault_root' } | IpcErrorResult;

export interface IdentityChannels {
  /** A file that is there but of no use right now: `exists` without a `file`. */
  'identity:read': () => { file: IdentityFile | null; exists: boolean };
  'identity:write': (
    payload: { user: string; memory: string; meta?: Partial<IdentityMeta> },
    context: WriteContext,
  ) => Written<'invalid_payload' | 'user_over_cap' | 'memory_over_cap' | 'identity_unreadable'>;
  /** All eight, in their order; empty where nothing is known. */
  'domain:read': () => DomainFile[];
  /** A text that is too long is cut. */
  'domain:write': (
    payload: { slug: DomainSlug; content: string; meta?: Partial<DomainMeta> },
    context: WriteContext,
  ) => Written<'invalid_slug' | 'invalid_payload'>;
  'card:read': () => { cards: CardFile[]; rejected: string[] };
  'card:write': (
    payload: { card: string; meta?: Partial<CardMeta> } & Partial<CardContent>,
    context: WriteContext,
  ) => Written<'invalid_slug'>;
  /** Routines that are not to be proposed again, by their slugs. */
  'card:reject': (slugs: string[], context: WriteContext) => Written<never>;
}
