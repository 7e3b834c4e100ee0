// How likely a proposed link is to be accepted, to learn how good such guesses are.

import { buildDecisionRecord, type DecisionRecord } from '#base/common/decisions.ts';

export interface LinkFacts {
  /** Compared with the best candidate, from 0 to 1; null when nobody knows. */
  score: number | null;
  hasReason: boolean;
  /** It leads to a note that exists. */
  resolved: boolean;
  sameFolder: boolean;
  /** Its place among the links proposed for the note, from 0. */
  rank: number;
  groupSize: number;
  srcDegree: number;
}

export function linkAcceptRecord(facts: LinkFacts, now: number): DecisionRecord {
  const likely = likelihoodOf(facts);
  const isLikely = likely >= 0.5;
  return buildDecisionRecord(
    {
      task: 'link-accept',
      engine: 'heur-v0',
      threshold: 0.9,
      mode: 'shadow',
      choice: isLikely ? 'accepted' : 'rejected',
      p: isLikely ? likely : 1 - likely,
      meta: { ...facts, pAccept: likely, surface: 'weave' },
    },
    now,
  );
}

function likelihoodOf({ score, hasReason, resolved, sameFolder, rank }: LinkFacts): number {
  const sum =
    (score ?? 0.4) +
    (hasReason ? 0.1 : 0) -
    (resolved ? 0 : 0.25) +
    (sameFolder ? 0.05 : 0) -
    Math.min(0.2, 0.04 * rank);
  return Math.min(0.98, Math.max(0.02, sum));
}
