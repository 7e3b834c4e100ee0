// What a judge says of an answer, and what would mend it.

import type { Language } from '#contract/texts/languages.ts';
import type { AgentStep } from '../loop/types.ts';
import type { AnswerContract } from '../plan/contract.ts';
import type { ScopeItem } from '../request/scope-item.ts';
import type { CitationCheck } from './citations.ts';
import type { CitationFix, EvidenceContext } from './evidence.ts';

export interface Finding {
  /** `skip`: there is nothing of which the judge could tell. */
  status: 'pass' | 'fail' | 'skip';
  reason?: string;
  remedy?: Remedy;
  /** The fault is marked in the answer, or gone from it. */
  repaired?: true;
}

export interface JudgeVerdict extends Finding {
  judge: string;
}

export type Remedy =
  | { kind: 'missing' | 'thin'; items: readonly ScopeItem[] }
  /** The request takes for granted what the notes contradict, or do not say. */
  | { kind: 'premise'; claim: string; found: readonly string[]; contradicted: boolean }
  | { kind: 'language'; expected: Language; detected: Language }
  | { kind: 'citation'; fixes: readonly CitationFix[] };

export interface JudgeInput {
  question: string;
  /** The language of the answer. */
  lang: Language;
  answer: string;
  steps: readonly AgentStep[];
  /** The texts on which the answer may rest. */
  material: readonly string[];
  contract: AnswerContract | null;
  /** The answer only speaks of something that waits for a yes. */
  proposalTurn: boolean;
  canEditNotes: boolean;
  evidence?: EvidenceContext | undefined;
  citations?: CitationCheck | undefined;
  knowledge?: { unknownLinks: readonly string[]; vaultRefusal: boolean; metaTalk: boolean };
  /** What was done about an answer that denied its abilities. */
  writeDenial?: 'regenerated' | 'stripped' | undefined;
}

export function pass(reason?: string): Finding {
  return { status: 'pass', ...(reason !== undefined && { reason }) };
}

export function fail(reason: string, remedy?: Remedy): Finding {
  return { status: 'fail', reason, ...(remedy && { remedy }) };
}

export function skip(reason: string): Finding {
  return { status: 'skip', reason };
}

/** `missing` and `thin` name points; an empty list mends nothing. */
export function pointsTo(
  kind: 'missing' | 'thin',
  items: readonly ScopeItem[],
): Remedy | undefined {
  return items.length > 0 ? { kind, items } : undefined;
}
