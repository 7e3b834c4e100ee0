// Whether a note that was found may be shown at all: the best of a bad lot is no answer.

import type { SearchLimits } from './limits.ts';

export interface WeightedTerm {
  term: string;
  idf: number;
}

/** What speaks for a note. */
export interface RelevanceSignals {
  /** How much of the question it holds, rare words counting more: 0 to 1. */
  coverage: number;
  /** How close it is in meaning, if that was asked. */
  cosine?: number | undefined;
  /** Its name holds the whole question. */
  titleMatch: boolean;
  clearLexicalWinner: boolean;
  queryTermCount: number;
  /** Share of the question's terms that stand in some note of the vault. */
  knownShare: number;
  matchedTerms: number;
  termInTitle: boolean;
}

/** Never negative. */
export function idf(notes: number, notesWithTerm: number): number {
  const found = Math.max(notesWithTerm, 1);
  const all = Math.max(notes, found);
  return Math.log(1 + (all - found + 0.5) / (found + 0.5));
}

/** A term that no note holds is often another word for one that notes do hold: half a weight. */
export function queryTermWeight(notes: number, notesWithTerm: number): number {
  return notesWithTerm > 0 ? idf(notes, notesWithTerm) : idf(notes, 1) / 2;
}

/** `credits` says how well a note holds each term, from 0 to 1. */
export function weightedCoverage(
  terms: readonly WeightedTerm[],
  credits: ReadonlyMap<string, number>,
): number {
  let held = 0;
  let total = 0;
  for (const { term, idf } of terms) {
    const weight = Math.max(idf, 0);
    total += weight;
    held += weight * Math.min(Math.max(credits.get(term) ?? 0, 0), 1);
  }
  return total === 0 ? 0 : held / total;
}

export function passesRelevance(signals: RelevanceSignals, limits: SearchLimits): boolean {
  const { coverage, cosine, queryTermCount, matchedTerms } = signals;
  if (signals.titleMatch) return true;
  if (signals.clearLexicalWinner && coverage >= limits.clearWinnerMinCoverage) return true;
  if (cosine !== undefined && cosine >= limits.vectorMinCosine) return true;
  if (coverage >= limits.coverageMin) {
    // One word alone makes no note relevant, unless the note is about it.
    const needed = Math.min(limits.coverageMinMatchedTerms, queryTermCount);
    return matchedTerms >= needed || signals.termInTitle;
  }
  // The right note rarely holds half of a long question.
  return (
    queryTermCount >= limits.longQueryMinTerms &&
    signals.knownShare >= limits.longQueryMinKnownShare &&
    matchedTerms >= 2 &&
    coverage >= limits.longQueryCoverageMin
  );
}
