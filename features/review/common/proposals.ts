// What the journals say of a proposal of the assistant: what it touches, and how much could go wrong.

import type { Decision } from '#base/common/decisions.ts';
import { linkedNames } from '#vault/common/links/wikilinks.ts';
import { parentPath } from '#vault/common/paths/entries.ts';
import type { ProposalKind, TargetRole } from '#vault/common/registry/proposal-events.ts';

export interface AssistantProposal {
  tool: string;
  kind: 'note' | 'links' | 'tension' | 'flashcards' | 'identity';
  target:
    | { kind: 'vault'; path: string }
    | { kind: 'deck'; deckId: string }
    | { kind: 'identity'; domain: string; line: string };
  summary: string;
  /** Of the note that it changes. */
  baseHash?: string | null | undefined;
}

export type RiskClass = 'safe' | 'review' | 'destructive';

export interface RiskOp {
  op: 'create' | 'modify' | 'append' | 'delete' | 'rename' | 'move';
  target: 'note' | 'deck' | 'profile' | 'folder';
  count?: number;
}

type Params = Readonly<Record<string, unknown>>;

const TOOL_KINDS: Readonly<Record<string, ProposalKind>> = {
  propose_note: 'note',
  propose_links: 'links',
  propose_tension_note: 'tension',
  propose_flashcards: 'flashcards',
  propose_quiz: 'note',
  propose_edit: 'note',
  propose_identity: 'identity',
};

/** Undefined for a tool whose proposals are not written down. */
export function proposalKind({ tool }: AssistantProposal): ProposalKind | undefined {
  return Object.hasOwn(TOOL_KINDS, tool) ? TOOL_KINDS[tool] : undefined;
}

/** `params` are what the model asked of the tool. */
export function proposalTargets(
  proposal: AssistantProposal,
  params: Params = {},
): { role: TargetRole; value: string }[] {
  const { target, summary } = proposal;
  const path = target.kind === 'vault' ? target.path : '';
  const param = (name: string) => (typeof params[name] === 'string' ? params[name].trim() : '');
  const all: Partial<Record<ProposalKind, [TargetRole, string][]>> = {
    note: path
      ? [
          ['note', path],
          ['dir', parentPath(path) || '/'],
        ]
      : [],
    links: [
      ['src', path],
      ...linkedNames(summary).map((name): [TargetRole, string] => ['dst', name.toLowerCase()]),
    ],
    tension: [
      ['a', param('a')],
      ['b', param('b')],
      ['note', path],
    ],
    flashcards: [
      [
        'src',
        param('path') || (target.kind === 'deck' ? target.deckId.replace(/^kivo-chat:/, '') : ''),
      ],
    ],
    identity:
      target.kind === 'identity'
        ? [
            ['domain', target.domain],
            ['line', target.line.replace(/\s+/g, ' ').trim().toLowerCase()],
          ]
        : [],
  };
  return (all[proposalKind(proposal) ?? 'page'] ?? [])
    .filter(([, value]) => value !== '')
    .map(([role, value]) => ({ role, value }));
}

export function proposalRiskOp({ kind, baseHash }: AssistantProposal): RiskOp {
  if (kind === 'links') return { op: 'append', target: 'note' };
  if (kind === 'flashcards') return { op: 'append', target: 'deck' };
  if (kind === 'identity') return { op: 'append', target: 'profile' };
  return { op: kind === 'note' && baseHash ? 'modify' : 'create', target: 'note' };
}

export function actionRiskClass({ op, target, count = 1 }: RiskOp): RiskClass {
  if (op === 'delete') return 'destructive';
  if (target === 'folder' && (op === 'rename' || op === 'move')) return 'destructive';
  if (op === 'move' && count >= 3) return 'destructive';
  return op === 'create' || op === 'append' ? 'safe' : 'review';
}

/** Nothing follows from it: only later does one see whether the rules were right. */
export function riskDecision(
  engine: string,
  choice: RiskClass,
  meta: NonNullable<Decision['meta']>,
): Decision {
  return {
    task: 'action-risk',
    engine,
    choice,
    p: 1,
    threshold: 0.9,
    mode: 'shadow',
    meta,
    admissible: ['safe', 'review'],
  };
}
