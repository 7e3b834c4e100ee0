// Which of the pages that were found are read: each part of the question gets one, and no site speaks
// twice while others could.

import { questionOverlapScore } from '../page-text.ts';
import { hostOf, sourceAuthority } from './hosts.ts';
import { RESEARCH_LIMITS } from './limits.ts';
import type { ResearchLens } from './plan.ts';
import type { Candidate, DroppedSource } from './search.ts';

const LENS_STANCE: Readonly<Record<ResearchLens, number>> = {
  adversarial: 3,
  depth: 2,
  breadth: 1,
};
const NOVELTY = 3;
const COVERAGE = 3;
const HIGHEST = 12;

export interface KeptSource {
  candidate: Candidate;
  score: number;
}

/** Among equals the earlier candidate is kept. */
export function selectSources(
  candidates: readonly Candidate[],
  subQuestions: readonly string[],
  budget: number,
): { kept: KeptSource[]; dropped: DroppedSource[] } {
  const kept: KeptSource[] = [];
  const left = new Set(candidates);
  const keepBest = (serves: (candidate: Candidate) => boolean = () => true): boolean => {
    if (kept.length >= budget) return false;
    const hosts = new Set(kept.map(({ candidate }) => hostOf(candidate.url)));
    let best: KeptSource | undefined;
    for (const candidate of left) {
      if (!serves(candidate)) continue;
      const asked = subQuestions[candidate.subQuestion] ?? subQuestions[0] ?? '';
      const score = scoreCandidate(candidate, asked, hosts);
      if (!best || score > best.score) best = { candidate, score };
    }
    if (!best) return false;
    left.delete(best.candidate);
    kept.push(best);
    return true;
  };

  for (let round = 0; round < RESEARCH_LIMITS.coverageQuota; round++) {
    for (const index of subQuestions.keys()) keepBest(({ subQuestion }) => subQuestion === index);
  }
  while (keepBest());
  const dropped = Array.from(left, ({ sourceId, url }) => ({
    sourceId,
    url,
    reason: 'low_score' as const,
  }));
  return { kept, dropped };
}

function scoreCandidate(
  { url, title, snippet, lens, isNamed }: Candidate,
  subQuestion: string,
  keptHosts: ReadonlySet<string>,
): number {
  if (isNamed) return HIGHEST;
  const novelty = keptHosts.has(hostOf(url)) ? 0 : NOVELTY;
  const coverage = Math.round(COVERAGE * questionOverlapScore(subQuestion, `${title} ${snippet}`));
  return sourceAuthority(url) + novelty + coverage + LENS_STANCE[lens];
}
