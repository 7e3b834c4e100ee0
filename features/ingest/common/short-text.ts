// A text that is too short to hold ideas for notes of their own: it is the note itself.

import { countPartedWords } from '#base/common/prose/unparted.ts';
import { countWords } from '#base/common/prose/white-space.ts';
import type { Language } from '#contract/texts/languages.ts';
import type { SourceOrigin } from '#vault/common/sources/sheets.ts';
import { LEAST_PIECE } from './chunks.ts';
import { normalizeForCompare } from './compare.ts';
import { type ConceptPlan, emptyPlan } from './concept-plan.ts';
import { isIngestImage } from './file-types.ts';
import { type Claim, IDEA_LIMITS } from './ideas.ts';
import type { NotionInput } from './placement.ts';

export function isShortText(text: string): boolean {
  return text.trim().length < LEAST_PIECE;
}

/** No rule on ideas could be kept: there is nothing to ask a model. */
export function isShorterThanIdeas(text: string): boolean {
  const { leastWords } = IDEA_LIMITS;
  const start = text.slice(0, 50 * leastWords); // it may be a book
  return countWords(text) < leastWords && countPartedWords(start) < leastWords;
}

/** The user's own words, as far as one can tell: of no document, and of no author. */
export function isOwnText({
  origin,
  author,
}: {
  origin: SourceOrigin;
  author?: string | undefined;
}): boolean {
  return origin.kind === 'text' && !author && !isIngestImage(origin.ref ?? '');
}

export function planOwnText(
  text: string,
  { lang, label }: { lang: Language; label: string },
): { plan: ConceptPlan; notions: NotionInput[] } {
  const [first = '', ...rest] = text.trim().split('\n');
  const isTitle = /^#/.test(first) && normalizeForCompare(first) === normalizeForCompare(label);
  const body = (isTitle && rest.join('\n').trim()) || text.trim();
  const claim: Claim = {
    ...{ title: label, body, evidence: '', evidences: [] },
    ...{ chunkIndex: 0, chunkTitle: '', fromChunks: [0] },
  };
  const lists = { aliases: [], sections: [], relations: [], ambiguities: [] };
  const concept = { id: 'n-c1', title: label, claimIds: ['c1'], chapters: [0], family: null };
  return {
    plan: {
      ...emptyPlan(lang, label),
      evidence: [{ id: 'c1', claim }],
      concepts: [{ ...concept, ...lists }],
    },
    notions: [{ title: label, body, claims: [claim], aliases: [], isVerbatim: true }],
  };
}
