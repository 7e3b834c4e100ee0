// Keeps of a model's answer what the note says: the main process takes nothing else.

import { cutText, oneLine } from '#base/common/prose/cuts.ts';
import { IDEA_MERGE_SIMILARITY, isLabelTitle } from '#base/common/prose/idea-rules.ts';
import { hasPromptInjection } from '#base/common/prose/injection.ts';
import { type KeyIdea, parseKeyIdeas, RECALL_LIMITS } from '#base/common/prose/key-ideas.ts';
import {
  type LocatedText,
  locatePassage,
  quotableText,
  rangesOverlap,
} from '#base/common/prose/quotes.ts';
import { tokenOverlap, tokenSet } from '#base/common/prose/tokens.ts';
import { countPartedWords } from '#base/common/prose/unparted.ts';
import { isRecord, type UnknownRecord } from '#base/common/records.ts';
import type { FicheClaim } from '../../common/fiche.ts';

export const CARD_LIMITS = {
  claims: 4,
  claimLeastWords: 4,
  claimWords: 30,
  claimChars: 260,
  summaryChars: 200,
  /** A summary that is longer is no summary. */
  summaryMostChars: 300,
} as const;

export interface ParsedCard {
  ideas: KeyIdea[];
  claims: FicheClaim[];
  summary: string | null;
  /** Ideas and claims that were thrown away. */
  dropped: number;
}

export function parseFicheAnswer(answer: UnknownRecord | null, body: string): ParsedCard {
  const { ideas, dropped } = parseKeyIdeas(answer, body);
  const found = validateFicheClaims(answer?.claims, body, ideas);
  const summary = normalizeFicheSummary(answer?.summary);
  return { ideas, claims: found.claims, summary, dropped: dropped + found.dropped };
}

/** A claim says something that neither the ideas nor the claims before it say. */
function validateFicheClaims(candidates: unknown, body: string, ideas: readonly KeyIdea[]) {
  const source = quotableText(body);
  const known = ideas.map(({ idea }) => tokenSet(idea));
  const taken: LocatedText[] = [];
  const claims: FicheClaim[] = [];
  let dropped = 0;
  for (const candidate of Array.isArray(candidates) ? candidates : []) {
    if (claims.length === CARD_LIMITS.claims) break;
    const { claim: said, evidence } = isRecord(candidate) ? candidate : {};
    const claim = typeof said === 'string' ? oneLine(said) : '';
    const located =
      isClaim(claim) && typeof evidence === 'string'
        ? locatePassage(source, evidence, RECALL_LIMITS.PASSAGE_MIN_CHARS)
        : null;
    const words = tokenSet(claim);
    if (
      located === null ||
      located.text.length > RECALL_LIMITS.PASSAGE_MAX_CHARS ||
      hasPromptInjection(located.text) ||
      known.some((other) => tokenOverlap(words, other) >= IDEA_MERGE_SIMILARITY) ||
      taken.some((other) => rangesOverlap(other, located))
    ) {
      dropped++;
      continue;
    }
    known.push(words);
    taken.push(located);
    claims.push({ id: `c${claims.length + 1}`, claim, evidence: oneLine(located.text) });
  }
  return { claims, dropped };
}

function isClaim(text: string): boolean {
  const words = countPartedWords(text);
  return (
    text.length <= CARD_LIMITS.claimChars &&
    words >= CARD_LIMITS.claimLeastWords &&
    words <= CARD_LIMITS.claimWords &&
    !isLabelTitle(text) &&
    !hasPromptInjection(text)
  );
}

/** One line that ends with a whole word; null when it is none. */
export function normalizeFicheSummary(value: unknown): string | null {
  const line = typeof value === 'string' ? oneLine(value) : '';
  if (line === '' || line.length > CARD_LIMITS.summaryMostChars) return null;
  if (hasPromptInjection(line)) return null;
  if (line.length <= CARD_LIMITS.summaryChars) return line;
  const cut = cutText(line, CARD_LIMITS.summaryChars - 1);
  const blank = cut.lastIndexOf(' ');
  return `${(blank > CARD_LIMITS.summaryChars / 2 ? cut.slice(0, blank) : cut).trimEnd()}…`;
}
