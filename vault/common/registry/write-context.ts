// Who changes the vault, through what, and what the user approved: every change carries this.

import { isNoteOrigin, isNoteRole, type NoteOrigin, type NoteRole } from '../header/provenance.ts';
import { fail } from './refusals.ts';
import type { WriteAction } from './write-event.ts';

export interface WriteContext {
  /** `user`, `kivo` (the assistant), `system`, or `job:` and a name. */
  actor: string;
  /** The surface, feature or job that asks: `editor`, `folder-tree`, `vault-scaffold` … */
  tool: string;
  role?: NoteRole;
  origin?: NoteOrigin;
  /** The assistant's proposal that this change carries out. */
  proposalId?: string;
  reason?: string;
  /** A path, a folder that covers all below it, or `.` for the whole vault. Absent: nothing. */
  approvedPaths?: readonly string[];
  /** True records that the user confirmed this very action. */
  confirmed?: boolean;
}

/** A job of the application's own: nobody asked for what it writes. */
export function isBackgroundActor(actor: string): boolean {
  return actor === 'system' || actor.startsWith('job:');
}

/** Reason of a deletion that the user wants although it cannot be taken back. */
export const FOR_GOOD = 'for-good';

/** How freely an action may run: `Suggest` needs the user's confirmation. */
export type WriteTrust = 'Auto' | 'Stage' | 'Suggest';

/** A code word of tools, reasons and models: never upper case, never free text. */
export const TOKEN = /^[a-z0-9][a-z0-9._:@/+-]{0,63}$/;
const ACTOR = /^(?:user|kivo|system|job:[a-z0-9._-]{1,48})$/;
const PROPOSAL_ID = /^p_[0-9a-f]{16}$/;

export const isToken = (value: unknown): value is string => matches(TOKEN, value);
export const isWriteActor = (value: unknown): value is string => matches(ACTOR, value);
export const isProposalId = (value: unknown): value is string => matches(PROPOSAL_ID, value);

const SUGGESTED: readonly WriteAction[] = [
  'note_deleted',
  'note_overwritten',
  'undo',
  'history_reset',
];
const STAGED: readonly WriteAction[] = [
  'note_created',
  'note_modified',
  'note_renamed',
  'provenance_promoted',
];

/** The context of a page's own change; it is validated where it arrives. */
export function buildWriteContext(
  actor: 'user' | 'kivo' | 'system',
  tool: string,
  approvedPaths: readonly string[],
  extra: Partial<WriteContext> = {},
): WriteContext {
  return { actor, tool, approvedPaths, ...extra };
}

/** The context of a background write that code owns; it never stands for a page's consent. */
export function systemWriteContext(tool: string, paths: readonly string[]): WriteContext {
  return { actor: 'system', tool, role: 'system', approvedPaths: paths };
}

export function requireWriteContext(value: unknown): asserts value is WriteContext {
  if (!isWriteContext(value)) fail('WRITE_CONTEXT_REQUIRED');
}

/** Every journalled event holds this level: another answer makes older events look forged. */
export function writeTrust(action: WriteAction, { tool }: Pick<WriteContext, 'tool'>): WriteTrust {
  if (SUGGESTED.includes(action) || tool === 'merge' || tool === 'publish') return 'Suggest';
  return STAGED.includes(action) ? 'Stage' : 'Auto';
}

function isWriteContext(value: unknown): boolean {
  if (typeof value !== 'object' || value === null) return false;
  const context = value as Record<keyof WriteContext, unknown>;
  const { role, origin, proposalId, reason, approvedPaths, confirmed } = context;
  return (
    isWriteActor(context.actor) &&
    isToken(context.tool) &&
    (role === undefined || isNoteRole(role)) &&
    (origin === undefined || isNoteOrigin(origin)) &&
    (proposalId === undefined || isProposalId(proposalId)) &&
    (reason === undefined || isToken(reason)) &&
    (approvedPaths === undefined || isTextList(approvedPaths)) &&
    (confirmed === undefined || typeof confirmed === 'boolean')
  );
}

function isTextList(value: unknown): boolean {
  return Array.isArray(value) && value.every((item) => typeof item === 'string');
}

function matches(form: RegExp, value: unknown): value is string {
  return typeof value === 'string' && form.test(value);
}
