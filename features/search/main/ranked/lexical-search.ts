// What the words of a question find: each way to ask it gives a ranking of notes.

import { compareIds } from '#base/common/compare-ids.ts';
import { DECISION_TERM, type QueryTerm } from '../text.ts';
import type { LexicalIndex } from './lexical-index.ts';
import { SEARCH_LIMITS } from './limits.ts';
import { type Ranking, rrf, sortByScore } from './rank-fusion.ts';
import type { ChunkHit } from './text-index.ts';
import { buildQueryVariants, changeVerbTerms } from './variants.ts';

/** How well a note holds a term: as it is, as the beginning of a word, or with an error in it. */
const [EXACT_CREDIT, WEAK_CREDIT] = [1, 0.5] as const;
export const STRONG_CREDIT = 0.8;

export interface FoundNote {
  /** Its best passage. */
  chunk: number;
  score: number;
  /** Whether the passage was found by the question as it was asked. */
  isFromBase: boolean;
  credits: Map<string, number>;
  /** Terms that it holds only by being a decision. */
  decided: Set<string>;
}

export interface LexicalFindings {
  /** The best first. */
  ranking: string[];
  notes: ReadonlyMap<string, FoundNote>;
  /** The note far ahead of all others, if its name has to do with that. */
  clearWinner: string | undefined;
}

/** `terms` are those of the question. */
export function searchLexically(
  index: LexicalIndex,
  query: string,
  terms: readonly QueryTerm[],
): LexicalFindings {
  const notes = new Map<string, FoundNote>();
  const rankings: Ranking[] = [];
  let clearWinner: string | undefined;
  for (const { kind, text, combineWith, weight } of buildQueryVariants(query)) {
    const isBase = kind === 'base';
    const scores = new Map<string, { best: number; second: number }>();
    const inTitle = new Set<string>();
    for (const hit of index.searchChunks(text, combineWith)) {
      const path = index.pathOfChunk(hit.id);
      if (path === undefined) continue;
      const score = scores.get(path);
      if (score)
        score.second ||= hit.score; // passages come the best first
      else scores.set(path, { best: hit.score, second: 0 });
      if (hit.match.values().some((fields) => fields.includes('title'))) inTitle.add(path);
      takeIn(notes, path, hit, isBase);
    }
    const ranked = Array.from(scores, ([path, { best, second }]) => ({
      path,
      score: best + SEARCH_LIMITS.secondChunkWeight * second,
    })).sort((a, b) => b.score - a.score || compareIds(a.path, b.path));
    if (isBase) {
      const [first, second] = ranked;
      const isAhead = (first?.score ?? 0) >= SEARCH_LIMITS.clearWinnerRatio * (second?.score ?? 0);
      if (first && isAhead && inTitle.has(first.path)) clearWinner = first.path;
    }
    const paths = ranked.slice(0, SEARCH_LIMITS.lexicalNoteCandidates).map(({ path }) => path);
    rankings.push({ paths, weight });
  }
  const verbs = changeVerbTerms(query);
  const changes = terms.filter(({ term }) => verbs.has(term)).map(({ term }) => term);
  creditDecisions(index, notes, changes);
  const fused = sortByScore(rrf(rankings, SEARCH_LIMITS.rrfK));
  return { ranking: fused.slice(0, SEARCH_LIMITS.lexicalNoteCandidates), notes, clearWinner };
}

function takeIn(notes: Map<string, FoundNote>, path: string, hit: ChunkHit, isBase: boolean): void {
  const { id: chunk, score } = hit;
  const known = notes.get(path);
  const note = known ?? {
    chunk,
    score,
    isFromBase: isBase,
    credits: new Map(),
    decided: new Set(),
  };
  notes.set(path, note);
  const isBetter = score > note.score;
  if (isBase ? !note.isFromBase || isBetter : !note.isFromBase && isBetter) {
    Object.assign(note, { chunk, score, isFromBase: isBase });
  }
  for (const term of hit.queryTerms) {
    const credit = creditOf(term, hit);
    if (credit > (note.credits.get(term) ?? 0)) note.credits.set(term, credit);
  }
}

function creditOf(term: string, { match }: ChunkHit): number {
  if (match.has(term)) return EXACT_CREDIT;
  return match.keys().some((found) => found.startsWith(term)) ? STRONG_CREDIT : WEAK_CREDIT;
}

/** The title of a decision stands for the verb of change, never for what the question is about. */
function creditDecisions(
  index: LexicalIndex,
  notes: ReadonlyMap<string, FoundNote>,
  verbs: readonly string[],
): void {
  if (verbs.length === 0) return;
  for (const [path, { credits, decided }] of notes) {
    if (!index.entry(path)?.titleTerms.includes(DECISION_TERM)) continue;
    for (const verb of verbs) {
      if ((credits.get(verb) ?? 0) >= SEARCH_LIMITS.decisionVerbCredit) continue;
      credits.set(verb, SEARCH_LIMITS.decisionVerbCredit);
      decided.add(verb);
    }
  }
}
