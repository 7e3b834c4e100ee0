// Follows what the assistant and outside clients propose, from its card to the user's answer, for the
// journals. Nothing that happens depends on it.

import { buildDecisionRecord } from '#base/common/decisions.ts';
import { boundedEditDistance } from '#base/common/prose/edit-distance.ts';
import { logDecision, settleDecision } from '#base/page/decision-journal.ts';
import { currentLanguage } from '#base/page/i18n.ts';
import { isJournalRoute } from '#vault/common/registry/proposal-events.ts';
import { type ProposalHandle, proposalTracker } from '#vault/page/proposal-tracker.ts';
import {
  type AssistantProposal,
  actionRiskClass,
  proposalKind,
  proposalRiskOp,
  proposalTargets,
  type RiskClass,
  riskDecision,
} from '../../common/proposals.ts';
import type { ActionTrust } from './risk.ts';

type Verdict = 'accepted' | 'rejected' | 'ignored';
type Scope = 'kivo-chat' | 'mcp';

export interface ProposalContext {
  /** The way that a question took, as its router names it. */
  route?: string;
  lang?: string;
  model?: string | undefined;
  decideId?: string | undefined;
  latencyMs?: number;
  /** What the model asked of the tool. */
  params?: Readonly<Record<string, unknown>> | undefined;
}

interface Shown {
  handle: ProposalHandle;
  riskId: string;
  scope: Scope;
}

const PAGES_REMEMBERED = 8;
const shown = new WeakMap<object, Shown>();
const open = new Set<object>();
/** By slug, the latest last. */
const pages = new Map<string, string>();

function show(proposal: AssistantProposal, scope: Scope, context: ProposalContext): void {
  const kind = proposalKind(proposal);
  if (!kind || shown.has(proposal)) return;
  const { route = 'chat', lang = currentLanguage(), model = 'unknown', decideId } = context;
  const { params, latencyMs } = context;
  const features = {
    kind,
    tool: proposal.tool,
    lang,
    model,
    route: isJournalRoute(route) ? route : ('chat' as const),
    ...(decideId !== undefined && { decideId }),
    targets: proposalTargets(proposal, params),
  };
  const options = { scope, key: proposal, ...(latencyMs !== undefined && { latencyMs }) };
  const handle = proposalTracker.shown(features, options);
  const risk = proposalRiskOp(proposal);
  const meta = { count: 1, ...risk, tool: proposal.tool, surface: scope };
  const decision = riskDecision('rules-v1', actionRiskClass(risk), meta);
  const record = buildDecisionRecord(decision, Date.now());
  logDecision(record);
  shown.set(proposal, { handle, riskId: record.id, scope });
  open.add(proposal);
}

/** Once: what was decided stays so. */
export function proposalDecided(proposal: object, verdict: Verdict): void {
  const known = shown.get(proposal);
  if (!known || !open.delete(proposal)) return;
  known.handle[verdict]();
  settleDecision(known.riskId, verdict);
}

/** An accepted proposal was taken back. */
export function proposalUndone(proposal: object): void {
  shown.get(proposal)?.handle.undone();
}

export function chatProposalShown(proposal: AssistantProposal, context: ProposalContext): void {
  show(proposal, 'kivo-chat', context);
}

export function clientProposalShown(
  proposal: AssistantProposal,
  params?: ProposalContext['params'],
): void {
  show(proposal, 'mcp', { route: 'mcp', model: 'external', params });
}

/** The conversation is over: what nobody answered was ignored. */
export function closeChatProposals(): void {
  for (const proposal of [...open]) {
    if (shown.get(proposal)?.scope === 'kivo-chat') proposalDecided(proposal, 'ignored');
  }
  proposalTracker.closeScope('kivo-chat');
}

/** A page that is made anew while its proposal is open counts as changed. */
export function chatPageShown(slug: string, html: string): void {
  const key = `page:${slug}`;
  const before = pages.get(slug);
  pages.delete(slug);
  pages.set(slug, html);
  if (pages.size > PAGES_REMEMBERED) pages.delete(pages.keys().next().value!);
  const known = proposalTracker.of(key);
  if (known?.state() === 'open') {
    known.modified({ editDistance: boundedEditDistance(before ?? '', html) });
    return;
  }
  proposalTracker.shown(
    {
      kind: 'page',
      tool: 'build_page',
      route: 'page',
      model: 'llm:artifact',
      lang: currentLanguage(),
      targets: [{ role: 'page', value: slug }],
    },
    { scope: 'kivo-chat', key },
  );
}

export function rejectPageProposal(slug: string): void {
  proposalTracker.of(`page:${slug}`)?.rejected();
}

const TRUST_RISKS: Readonly<Record<ActionTrust, RiskClass>> = {
  navigate: 'safe',
  create: 'safe',
  modify: 'review',
  external: 'review',
  destructive: 'destructive',
};

interface PendingAction {
  token: string;
  actionId: string;
  trust: ActionTrust;
  surface: string;
  createdAt: number;
}

/** For actions of the application that wait for a yes. */
export function createShadowRiskLogger() {
  const records = new Map<string, string>();
  return {
    shown({ token, actionId, trust, surface, createdAt }: PendingAction): void {
      if (records.has(token)) return;
      const meta = { actionId, trust, surface };
      const decision = riskDecision('registry-v1', TRUST_RISKS[trust], meta);
      const record = buildDecisionRecord(decision, createdAt);
      logDecision(record);
      records.set(token, record.id);
    },
    decided({ token }: PendingAction, verdict: Verdict): void {
      const id = records.get(token);
      if (id !== undefined) settleDecision(id, verdict);
      records.delete(token);
    },
  };
}
