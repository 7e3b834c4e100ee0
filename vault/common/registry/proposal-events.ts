// What became of the assistant's proposals: the steps of their lives, without a word of any text.

import { recordOf } from '#base/common/records.ts';
import { isProposalId, isToken } from './write-context.ts';
import { EARLIEST_EVENT_TS, isJournalDevice } from './write-event.ts';

const JOURNAL_EVENTS = ['shown', 'accepted', 'rejected', 'modified', 'undone', 'ignored'] as const;
const JOURNAL_TERMINAL_EVENTS = ['accepted', 'rejected', 'ignored'] as const;
const PROPOSAL_KINDS = [
  'note',
  'links',
  'tension',
  'flashcards',
  'identity',
  'page',
  'reorg',
  'sources',
  'merge',
] as const;
/** The assistant's route, or the feature that made the proposal. */
const JOURNAL_ROUTES = [
  'chat',
  'vault',
  'create',
  'page',
  'code',
  'mcp',
  'weave',
  'reorg',
  'ingest',
  'reader',
] as const;
/** What a target is within its proposal. */
const TARGET_ROLES = [
  'note',
  'dir',
  'src',
  'dst',
  'a',
  'b',
  'domain',
  'line',
  'page',
  'from',
  'to',
  'into',
] as const;

export const JOURNAL_MAX_TARGETS = 32;
export const JOURNAL_TARGET_VALUE_MAX = 1024;
export const JOURNAL_BATCH_MAX = 64;
const JOURNAL_LATENCY_MAX_MS = 30 * 24 * 60 * 60 * 1000;
const JOURNAL_EDIT_DISTANCE_MAX = 10_000_000;
/** Latency that nobody measured. */
export const JOURNAL_LATENCY_UNKNOWN = -1;

export type JournalEventName = (typeof JOURNAL_EVENTS)[number];
export type ProposalKind = (typeof PROPOSAL_KINDS)[number];
export type JournalRoute = (typeof JOURNAL_ROUTES)[number];
export type TargetRole = (typeof TARGET_ROLES)[number];

interface EventFields {
  ts: number;
  event: JournalEventName;
  proposalId: string;
  kind: ProposalKind;
  tool: string;
  route: JournalRoute;
  /** The automated decision that led to the proposal. */
  decideId?: string;
  lang: string;
  /** Only when `event` is `modified`. */
  editDistance?: number;
  latencyMs: number;
  model: string;
}

/** What a page sends: targets in clear. */
export interface ProposalJournalEvent extends EventFields {
  targets: { role: TargetRole; value: string }[];
}

/** A line of the journal: each target is its role and a keyed digest. */
export interface StoredProposalEvent extends EventFields {
  v: 1;
  device: string;
  targetsHash: string[];
}

const isJournalEventName = memberOf(JOURNAL_EVENTS);
export const isTerminalEvent = memberOf(JOURNAL_TERMINAL_EVENTS);
export const isProposalKind = memberOf(PROPOSAL_KINDS);
export const isJournalRoute = memberOf(JOURNAL_ROUTES);
export const isTargetRole = memberOf(TARGET_ROLES);

function isDecideId(value: unknown): value is string {
  return typeof value === 'string' && /^d_[0-9a-f]{16}$/.test(value);
}

/** A role in clear and the digest of what plays it. */
function isTargetHash(value: unknown): value is string {
  if (typeof value !== 'string') return false;
  const [, role] = /^([a-z]{1,8}):[0-9a-f]{16}$/.exec(value) ?? [];
  return isTargetRole(role);
}

/** Makes a token of a name that comes from outside, such as a provider's model. */
export function journalToken(raw: unknown, fallback = 'unknown'): string {
  if (typeof raw !== 'string') return fallback;
  const words = raw
    .trim()
    .toLowerCase()
    .replace(/[^a-z0-9._:@/+-]+/g, '-');
  const token = words.replace(/^[^a-z0-9]+/, '').slice(0, 64);
  return isToken(token) ? token : fallback;
}

/** The event as it will be stored, targets still in clear; null when any part is invalid. */
export function clampJournalInput(value: unknown): ProposalJournalEvent | null {
  const input = recordOf(value);
  const fields = clampFields(input);
  if (!fields || !Array.isArray(input.targets)) return null;
  if (input.targets.length > JOURNAL_MAX_TARGETS || !input.targets.every(isTarget)) return null;
  return { ...fields, targets: input.targets.map(({ role, value }) => ({ role, value })) };
}

/** `digest` turns a value in clear into 16 hexadecimal digits. */
export function toJournalEvent(
  { targets, ...fields }: ProposalJournalEvent,
  device: string,
  digest: (value: string) => string,
): StoredProposalEvent | null {
  const targetsHash = targets.map(({ role, value }) => `${role}:${digest(value)}`);
  return clampJournalEvent({ ...fields, v: 1, device, targetsHash });
}

/** A line's content with its known keys in their order; null when one of them is invalid. */
export function clampJournalEvent(value: unknown): StoredProposalEvent | null {
  const { v, device, targetsHash, ...line } = recordOf(value);
  const fields = clampFields(line);
  if (!fields || v !== 1 || !isJournalDevice(device) || !Array.isArray(targetsHash)) return null;
  if (targetsHash.length > JOURNAL_MAX_TARGETS || !targetsHash.every(isTargetHash)) return null;
  const { ts, editDistance, latencyMs, model, ...named } = fields;
  const distance = editDistance === undefined ? {} : { editDistance };
  return { v, ts, device, ...named, targetsHash, ...distance, latencyMs, model };
}

function clampFields(value: Record<string, unknown>): EventFields | null {
  const { event, proposalId, kind, tool, route, decideId, lang, model } = value;
  const ts = clampNumber(value.ts, Infinity);
  const latencyMs = clampLatency(value.latencyMs);
  const isModified = event === 'modified';
  const editDistance = isModified ? clampNumber(value.editDistance, JOURNAL_EDIT_DISTANCE_MAX) : 0;
  const isValid =
    ts !== undefined &&
    ts >= EARLIEST_EVENT_TS &&
    isJournalEventName(event) &&
    isProposalId(proposalId) &&
    isProposalKind(kind) &&
    isToken(tool) &&
    isJournalRoute(route) &&
    (decideId === undefined || isDecideId(decideId)) &&
    typeof lang === 'string' &&
    /^[a-z]{2}$/.test(lang) &&
    editDistance !== undefined &&
    latencyMs !== undefined &&
    isToken(model);
  if (!isValid) return null;
  return {
    ts,
    event,
    proposalId,
    kind,
    tool,
    route,
    ...(decideId !== undefined && { decideId }),
    lang,
    ...(isModified && { editDistance }),
    latencyMs,
    model,
  };
}

/** Rounded and at most `max`; undefined for what is no number from 0 on. */
function clampNumber(value: unknown, max: number): number | undefined {
  const isCount = typeof value === 'number' && Number.isFinite(value) && value >= 0;
  return isCount ? Math.min(Math.round(value), max) : undefined;
}

function clampLatency(value: unknown): number | undefined {
  if (typeof value !== 'number' || Number.isNaN(value)) return undefined;
  if (value < 0) return JOURNAL_LATENCY_UNKNOWN;
  return Math.min(Math.round(value), JOURNAL_LATENCY_MAX_MS);
}

function isTarget(value: unknown): value is ProposalJournalEvent['targets'][number] {
  const { role, value: text } = recordOf(value);
  return (
    isTargetRole(role) &&
    typeof text === 'string' &&
    text.trim() !== '' &&
    text.length <= JOURNAL_TARGET_VALUE_MAX
  );
}

function memberOf<const Member extends string>(members: readonly Member[]) {
  return (value: unknown): value is Member => members.some((member) => member === value);
}
