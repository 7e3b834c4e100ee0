// A source in small, for tests.

import type { ConceptPlan } from './concept-plan.ts';
import type { Claim } from './ideas.ts';

export function claim(title: string, more: Partial<Claim> = {}): Claim {
  return {
    title,
    body: `${title}, dit le texte.`,
    evidence: '',
    evidences: [],
    fromChunks: [0],
    chunkIndex: 0,
    chunkTitle: 'Un',
    ...more,
  };
}

/** A concept for each title, made of one idea of the same name. */
export function planOf(...titles: string[]): ConceptPlan {
  return {
    version: 1,
    lang: 'fr',
    sourceTitle: 'Essai',
    exclusions: [],
    notices: [],
    calls: 1,
    inputChars: 10,
    evidence: titles.map((title, at) => ({ id: `c${at + 1}`, claim: claim(title) })),
    concepts: titles.map((title, at) => ({
      id: `n-c${at + 1}`,
      title,
      aliases: [],
      claimIds: [`c${at + 1}`],
      sections: [],
      relations: [],
      chapters: [0],
      family: null,
      ambiguities: [],
    })),
  };
}
