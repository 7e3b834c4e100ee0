// What became of the assistant's proposals: the steps of their lives, without a word of any text.

import { recordOf } from '#base/common/records.ts';
import { isProposalId, isToken } from './write-context.ts';
import {
  EARLIEST_EVENT_TS,
  isJournalDevice,
  JOURNAL_SCHEMA_VERSION,
  validateWriteJournalEvent,
} from './write-event.ts';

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

const JOURNAL_MAX_TARGETS = 32;
const JOURNAL_TARGET_VALUE_MAX = 1024;
export const JOURNAL_BATCH_MAX = 64;
const JOURNAL_LINE_MAX_BYTES = 4096;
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
const isProposalKind = memberOf(PROPOSAL_KINDS);
const isJournalRoute = memberOf(JOURNAL_ROUTES);
const isTargetRole = memberOf(TARGET_ROLES);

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

/** The line without its line feed; null when it would be too long to be read again. */
export function serializeJournalEvent(event: StoredProposalEvent): string | null {
  const line = JSON.stringify(event);
  let bytes = 0;
  for (let i = 0; i < line.length; i++) {
    const unit = line.charCodeAt(i);
    bytes += unit < 0x80 ? 1 : unit < 0x800 ? 2 : 3;
  }
  return bytes > JOURNAL_LINE_MAX_BYTES ? null : line;
}

export interface ParsedJournal {
  events: StoredProposalEvent[];
  /** Lines that nobody can read: torn, too long or invalid. */
  badLines: number;
  /** Lines of a newer build. */
  newerLines: number;
  /** When the user last had the feedback forgotten; 0 for never. */
  resetTs: number;
}

/** The proposal events of one file, from its last reset on. */
export function parseJournalLines(text: string): ParsedJournal {
  const parser = createJournalParser();
  for (const line of text.split('\n')) parser.add(line);
  return parser.end();
}

/** The same line by line, for files that have grown for years. */
export function createJournalParser() {
  let events: StoredProposalEvent[] = [];
  let resetTs = 0;
  let badLines = 0;
  let newerLines = 0;

  function add(text: string): void {
    const line = text.trim();
    if (line === '') return;
    const value = line.length > JOURNAL_LINE_MAX_BYTES ? undefined : parseJson(line);
    const version = recordOf(value).v;
    if (typeof version === 'number' && version > JOURNAL_SCHEMA_VERSION) {
      newerLines++;
    } else if (validateWriteJournalEvent(value)) {
      if (value.action !== 'feedback_reset' || value.phase !== 'committed') return;
      resetTs = Math.max(resetTs, value.ts);
      // What follows the reset within the same millisecond survives it.
      events = events.filter(({ ts }) => ts > resetTs);
    } else {
      const event = clampJournalEvent(value);
      if (event) events.push(event);
      else badLines++;
    }
  }

  function end(): ParsedJournal {
    return { events: events.filter(({ ts }) => ts >= resetTs), badLines, newerLines, resetTs };
  }

  return { add, end };
}

/** What became of one proposal. */
export interface ProposalFold {
  proposalId: string;
  first: StoredProposalEvent;
  shown?: StoredProposalEvent;
  modifications: StoredProposalEvent[];
  terminal?: StoredProposalEvent;
  undone?: StoredProposalEvent;
  /** Events that no proposal can have at that point of its life. */
  anomalies: number;
}

/** By proposal, in the order of their first events. */
export function foldProposals(events: readonly StoredProposalEvent[]): Map<string, ProposalFold> {
  const folds = new Map<string, ProposalFold>();
  for (const event of events) {
    const { proposalId } = event;
    const fold = folds.get(proposalId) ?? {
      proposalId,
      first: event,
      modifications: [],
      anomalies: 0,
    };
    folds.set(proposalId, fold);
    if (!addToFold(fold, event)) fold.anomalies++;
  }
  return folds;
}

/** Proposals that nobody has answered. */
export function openProposals(events: readonly StoredProposalEvent[]): ProposalFold[] {
  return [...foldProposals(events).values()].filter(({ terminal }) => !terminal);
}

function addToFold(fold: ProposalFold, event: StoredProposalEvent): boolean {
  if (event.event === 'undone') {
    if (fold.terminal?.event !== 'accepted' || fold.undone) return false;
    fold.undone = event;
    return true;
  }
  if (fold.terminal) return false;
  if (event.event === 'modified') fold.modifications.push(event);
  else if (event.event !== 'shown') fold.terminal = event;
  else if (fold.shown) return false;
  else fold.shown = event;
  return true;
}

/** The fields that pages send and lines hold alike. */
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

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}
