// What a tension between two notes is, in the light of what the user decided and saw since.

import { basenameTitle } from '#vault/common/header/title.ts';
import type { TensionRecord } from '#vault/common/tensions.ts';
import type { EpisodeEvent } from '../../common/episodes.ts';
import { memoryKeywords, newestMatchingEpisode } from '../keywords.ts';

export type TensionClass = 'contradiction' | 'evolution' | 'context-dependent' | 'correction';

export interface TensionEvidence {
  decisions: readonly EpisodeEvent[];
  corrections: readonly EpisodeEvent[];
  outcomes: readonly EpisodeEvent[];
}

const LABELS = {
  contradiction: null,
  evolution: 'évolution',
  'context-dependent': 'dépend du contexte',
  correction: 'déjà corrigé',
} as const;

/** `evidence` is what tells; a contradiction has none. */
export function classifyTension(
  tension: Pick<TensionRecord, 'a' | 'b' | 'reason'>,
  { decisions, corrections, outcomes }: TensionEvidence,
): { klass: TensionClass; evidence?: EpisodeEvent } {
  const keywords = memoryKeywords(tensionText(tension));
  const change = newestMatchingEpisode(keywords, decisions, ({ supersedes }) => !!supersedes);
  if (change) return { klass: 'evolution', evidence: change };
  const mixed = newestMatchingEpisode(keywords, outcomes, ({ verdict }) => verdict === 'mixed');
  if (mixed) return { klass: 'context-dependent', evidence: mixed };
  const correction = newestMatchingEpisode(keywords, corrections);
  return correction ? { klass: 'correction', evidence: correction } : { klass: 'contradiction' };
}

/** Null for a plain contradiction. */
export function tensionClassLabel(klass: TensionClass): string | null {
  return LABELS[klass];
}

/** The names of both notes, and why they contradict each other. */
export function tensionText({ a, b, reason }: Pick<TensionRecord, 'a' | 'b' | 'reason'>): string {
  return `${basenameTitle(a)} ${basenameTitle(b)} ${reason}`;
}
