// The channels over what the assistant keeps in the vault: conversations, pages and code.

import type { WriteContext } from '#vault/common/registry/write-context.ts';
import type { IpcErrorResult } from '../error-codes.ts';

type Done<Refusal extends string, Answer = unknown> =
  ({ ok: true } & Answer) | { ok: false; error: Refusal } | IpcErrorResult;

export interface ChatSummary {
  filename: string;
  title: string;
  /** Milliseconds since the epoch; 0 where nothing tells. */
  createdAt: number;
  updatedAt: number;
}

export interface PageSummary {
  slug: string;
  /** '' when the page has none near its beginning. */
  title: string;
  mtime: number;
  bytes: number;
}

export interface ArtifactSummary {
  filename: string;
  mtime: number;
  bytes: number;
}

export interface PagePayload {
  slug: string;
  html: string;
  /** Of the universe for which a new page was made; required with `exclusive`. */
  vaultId?: string;
}

export interface KivoChannels {
  /** Replaces the whole conversation, as long as its file holds what was `seen` there. */
  'kivoChats:save': (
    payload: { filename: string; markdown: string; seen: string | null },
    context: WriteContext,
  ) => Done<'invalid_payload'>;
  /** The last changed first. */
  'kivoChats:list': () => { ok: true; chats: ChatSummary[] } | IpcErrorResult;
  'kivoChats:open': (
    filename: string,
  ) => { ok: true; markdown: string } | { ok: false; error: 'invalid_filename' | 'not_found' };
  'kivoChats:delete': (
    filename: string,
    context: WriteContext,
  ) => { ok: true } | { ok: false; error: 'invalid_filename' | 'not_found' };

  /** `exclusive` refuses to replace a page. */
  'kivoPages:save': (
    payload: PagePayload & { exclusive?: true },
    context: WriteContext,
  ) => Done<'invalid_payload' | 'INVALID_INPUT' | `html_rejected:${string}`, { actionId: string }>;
  'kivoPages:open': (
    slug: string,
  ) => { ok: true; html: string } | { ok: false; error: 'invalid_slug' | 'not_found' };
  /** The last changed first. */
  'kivoPages:list': () => { ok: true; pages: PageSummary[] } | IpcErrorResult;
  'kivoPages:rename': (
    payload: { from: string; to: string },
    context: WriteContext,
  ) => Done<'invalid_payload' | 'slug_taken', { slug: string }>;
  'kivoPages:delete': (slug: string, context: WriteContext) => Done<'invalid_slug' | 'not_found'>;
  'kivoPages:saveCode': (
    payload: { filename: string; code: string },
    context: WriteContext,
  ) => Done<'invalid_payload'>;
  'kivoPages:openCode': (
    filename: string,
  ) => { ok: true; code: string } | { ok: false; error: 'invalid_filename' | 'not_found' };
  /** The last changed first. */
  'kivoPages:listCode': () => { ok: true; artifacts: ArtifactSummary[] } | IpcErrorResult;
}
