// What an outside assistant may do, and for how long. Refusals are written for that assistant, in
// French like all that models are told.

import { HIDDEN_SIGNS } from '#base/common/hidden-signs.ts';
import { cutText } from '#base/common/prose/cuts.ts';
import type { ToolProposal } from '#features/commands/common/tool-records.ts';
import { ASSISTANT_TOOLS, type AssistantTool, findTool } from '#features/commands/common/tools.ts';
import type { McpAuto } from '#features/review/page/proposals/risk.ts';
import type { PermissionHarness } from '#vault/common/registry/permissions.ts';

/** The same words as the types of tools, in the order in which they are kept. */
const MCP_SCOPES = ['read', 'nav', 'write', 'web'] as const;
export const READ_SCOPES: readonly McpScope[] = ['read', 'nav'];
export const PROPOSE_SCOPES: readonly McpScope[] = ['read', 'nav', 'write'];
export const MCP_GRANT_DEFAULT_MS = 3_600_000;
export const MCP_GRANT_MAX_MS = 43_200_000;
const MCP_MAX_CALLS = 200;

const GRANT_MIN_MS = 60_000;
const MCP_MAX_SESSIONS = 4;
const MCP_CLIENT_NAME_MAX = 60;
const CLIENT_KEY = /^[\w.:-]{1,120}$/;
/** In a hello, which anybody may say. */
const MOST_PATHS = 200;
const MOST_PATH_CHARS = 400;
const WEB_READ_TOOLS = ['web_fetch', 'web_search', 'read_url'];
const WEB_READ_COOLDOWN_CALLS = 3;

export type McpScope = (typeof MCP_SCOPES)[number];
export type McpSessionState = 'revoked' | 'pending' | 'expired' | 'exhausted' | 'active';

/** One outside assistant's access. Times are in milliseconds since the epoch. */
export interface McpSession {
  id: string;
  /** As it calls itself, without what nobody can see. */
  client: string;
  /** By which it is known again. */
  clientKey?: string;
  createdAt: number;
  scopes: readonly McpScope[];
  /** 0 before the first yes. */
  expiresAt: number;
  /** Since the last yes. */
  calls: number;
  /** Paths of those that it has read: it may repeat them in what it writes. */
  privateNotes: readonly string[];
  revokedAt?: number;
}

export function newMcpSession(
  id: string,
  client: unknown,
  now: number,
  clientKey?: unknown,
  privateNotes?: unknown,
): McpSession {
  const key = typeof clientKey === 'string' ? clientKey.trim() : '';
  return {
    id,
    client: cleanClientName(client),
    ...(CLIENT_KEY.test(key) && { clientKey: key }),
    createdAt: now,
    scopes: [],
    expiresAt: 0,
    calls: 0,
    privateNotes: pathsIn(privateNotes),
  };
}

function cleanClientName(name: unknown): string {
  const text = typeof name === 'string' ? name : '';
  const clean = text.replace(HIDDEN_SIGNS, ' ').replace(/\s+/g, ' ').trim();
  return cutText(clean, MCP_CLIENT_NAME_MAX) || 'client inconnu';
}

export function normalizeMcpScopes(scopes: unknown): McpScope[] {
  return Array.isArray(scopes) ? MCP_SCOPES.filter((scope) => scopes.includes(scope)) : [];
}

/** Also lifts a revocation. A lifetime is kept between a minute and twelve hours. */
export function grantMcpSession(
  { revokedAt: _lifted, ...session }: McpSession,
  scopes: unknown,
  lifetime: number | undefined,
  now: number,
): McpSession {
  const wished = Math.round(lifetime ?? 0) || MCP_GRANT_DEFAULT_MS;
  const kept = Math.min(MCP_GRANT_MAX_MS, Math.max(GRANT_MIN_MS, wished));
  return { ...session, scopes: normalizeMcpScopes(scopes), expiresAt: now + kept, calls: 0 };
}

/** What it was allowed is over, and it still wants something: the user decides anew. */
export function askAgain(session: McpSession): McpSession {
  return { ...session, scopes: [], expiresAt: 0, calls: 0 };
}

export function revokeMcpSession(session: McpSession, now: number): McpSession {
  return { ...session, scopes: [], expiresAt: 0, revokedAt: session.revokedAt ?? now };
}

export function mcpSessionState(
  { revokedAt, expiresAt, calls }: McpSession,
  now: number,
): McpSessionState {
  if (revokedAt !== undefined) return 'revoked';
  if (expiresAt === 0) return 'pending';
  if (now >= expiresAt) return 'expired';
  return calls >= MCP_MAX_CALLS ? 'exhausted' : 'active';
}

export type McpCheck = { ok: true } | { ok: false; error: string; suggestion: string };

const STATE_REFUSALS: Readonly<Record<Exclude<McpSessionState, 'active'>, [string, string]>> = {
  revoked: [
    'session_revoked',
    "l'utilisateur a révoqué cet accès dans ORVANE ; demande-lui de le rouvrir",
  ],
  pending: [
    'session_pending',
    "demande à l'utilisateur d'accepter la connexion dans ORVANE (panneau « Assistants IA », Cmd+K → Assistants IA)",
  ],
  expired: [
    'session_expired',
    "l'autorisation a expiré ; demande à l'utilisateur de la renouveler dans ORVANE (panneau « Assistants IA »)",
  ],
  exhausted: [
    `session_exhausted:${MCP_MAX_CALLS}`,
    "demande à l'utilisateur de renouveler l'autorisation dans ORVANE (panneau « Assistants IA »)",
  ],
};

export function checkMcpSession(session: McpSession, type: McpScope, now: number): McpCheck {
  const state = mcpSessionState(session, now);
  if (state !== 'active') {
    const [error, suggestion] = STATE_REFUSALS[state];
    return { ok: false, error, suggestion };
  }
  if (session.scopes.includes(type)) return { ok: true };
  const scopes = session.scopes.join(', ') || 'aucun';
  return {
    ok: false,
    error: `scope_denied:${type}`,
    suggestion: `cette session n'a que « ${scopes} » ; demande à l'utilisateur d'ajouter le scope « ${type} » dans ORVANE`,
  };
}

export function checkMcpToolCall(session: McpSession, tool: string, now: number): McpCheck {
  const spec = findTool(tool);
  if (spec) return checkMcpSession(session, spec.type, now);
  const known = ASSISTANT_TOOLS.map(({ name }) => name).join(', ');
  return {
    ok: false,
    error: `unknown_tool:${tool.slice(0, 40)}`,
    suggestion: `outils disponibles : ${known}`,
  };
}

/** An assistant goes on after a new start of Orvane, and says in its hello what it had read. */
function pathsIn(value: unknown): string[] {
  if (!Array.isArray(value)) return [];
  const isPath = (path: unknown) => typeof path === 'string' && path.length <= MOST_PATH_CHARS;
  return value.filter(isPath).slice(-MOST_PATHS);
}

export function withPrivateNotes(session: McpSession, paths: readonly string[]): McpSession {
  const privateNotes = [...new Set([...session.privateNotes, ...paths])];
  return { ...session, privateNotes };
}

export function countMcpCalls(session: McpSession, n = 1): McpSession {
  return { ...session, calls: session.calls + n };
}

/** Nothing is approved beforehand: each write asks. */
export function mcpHarnessContext(session: McpSession, webAllowed: boolean): PermissionHarness {
  return {
    vaultRoot: '',
    approvedWrites: [],
    sandbox: false,
    webAllowed: webAllowed && session.scopes.includes('web'),
  };
}

/** Those of `offered` that the session's scopes open. */
export function mcpToolsForSession(
  { scopes }: McpSession,
  webAllowed: boolean,
  offered: readonly AssistantTool[],
): AssistantTool[] {
  return offered.filter(({ type }) => scopes.includes(type) && (type !== 'web' || webAllowed));
}

/** The newest of those that still matter, in their order. */
export function pruneMcpSessions(sessions: readonly McpSession[], now: number): McpSession[] {
  const live = sessions.filter((session) =>
    ['pending', 'active'].includes(mcpSessionState(session, now)),
  );
  if (live.length <= MCP_MAX_SESSIONS) return live;
  return live.sort((a, b) => a.createdAt - b.createdAt).slice(-MCP_MAX_SESSIONS);
}

export function normalizeAutoMode(level: unknown): McpAuto {
  return level === 'create' || level === 'all' ? level : 'off';
}

/** How many of the next calls follow too closely on a page of the web. */
export function webReadCooldown(previous: number, tool: string): number {
  return WEB_READ_TOOLS.includes(tool) ? WEB_READ_COOLDOWN_CALLS : Math.max(0, previous - 1);
}

type Judged = Pick<ToolProposal, 'kind' | 'target' | 'baseHash'>;

/** Whether it changes something that is there. What could not be read may be there. */
export function isEditProposal({ kind, target, baseHash }: Judged): boolean {
  return target.kind !== 'deck' && (kind === 'links' || baseHash !== null);
}

export interface AutoDecision {
  auto: boolean;
  /** Why it waits although the level would allow it. */
  holdReason?: 'web-read' | 'private-note';
}

/**
 * Whether a proposal is carried out without a question. `cooldown` is that before this call; with
 * `repeatsPrivate` it may bring words of a private note into a public one.
 */
export function autoAcceptDecision(
  level: McpAuto,
  proposal: Judged,
  cooldown: number,
  repeatsPrivate = false,
): AutoDecision {
  const isEdit = isEditProposal(proposal);
  const isProfile = proposal.kind === 'identity' || proposal.target.kind === 'identity';
  if (isProfile || level === 'off' || (level === 'create' && isEdit)) return { auto: false };
  if (repeatsPrivate) return { auto: false, holdReason: 'private-note' };
  return isEdit && cooldown > 0 ? { auto: false, holdReason: 'web-read' } : { auto: true };
}
