// Answers one question: by the words of the notes, by their names and, where that is possible, by
// meaning. What is missing or late leaves a mark on the answer, and never spoils it.

import { compareIds } from '#base/common/compare-ids.ts';
import { withDeadline } from '#base/main/with-deadline.ts';
import { parentPath } from '#vault/common/paths/entries.ts';
import type {
  SearchChannel,
  SearchHit,
  VaultSearchRequest,
  VaultSearchResponse,
} from '../../common/types.ts';
import type { SearchBudget } from '../budget.ts';
import type { NoteVectorHit } from '../semantic-provider.ts';
import {
  analyze,
  DECISION_TERM,
  foldText,
  normalizeLinkTarget,
  type QueryTerm,
  queryTerms,
} from '../text.ts';
import type { NoteChunk } from './chunker.ts';
import type { LexicalIndex } from './lexical-index.ts';
import { type LexicalFindings, STRONG_CREDIT, searchLexically } from './lexical-search.ts';
import { SEARCH_LIMITS } from './limits.ts';
import { rrf, sortByScore } from './rank-fusion.ts';
import { passesRelevance, queryTermWeight, weightedCoverage } from './relevance.ts';
import { changeVerbTerms, cleanQuery } from './variants.ts';

/** Help that may be there or not. */
export interface SearchChannels {
  /** The notes closest in meaning, the best first. */
  vector?: (query: string, count: number) => Promise<readonly NoteVectorHit[]>;
  /** Another one when `vector` may answer otherwise. */
  vectorVersion?: number;
  /** How well the first passages answer, from 0 to 1; nothing when it cannot tell in time. */
  rerank?: (
    query: string,
    passages: readonly string[],
    options: { deadlineMs: number; maxTokens: number },
  ) => Promise<readonly number[] | null | undefined>;
}

/** What each way of searching found. */
interface Findings {
  terms: readonly QueryTerm[];
  /**
   * Its `notes` may hold paths that its `ranking` lacks; relevantNotes falls back on those.
   */
  lexical: LexicalFindings;
  /** Notes whose names hold the question, the best first. */
  titled: readonly string[];
  /** Of the notes close in meaning. */
  cosines: ReadonlyMap<string, number>;
}

/**
 * Words and names are searched at once, then meaning within its deadline. The three rankings
 * become one map of scores, which the open note's neighbours raise, the gate filters and the
 * reranker may reorder at the top. The map is changed in place by liftNeighbours and
 * relevantNotes, so the order of these steps matters. `now` only serves to measure the time taken.
 */
export async function runSearch(
  index: LexicalIndex,
  request: VaultSearchRequest,
  channels: SearchChannels,
  budget: SearchBudget,
  now = () => performance.now(),
): Promise<VaultSearchResponse> {
  const start = now();
  const degraded: ('vector' | 'rerank')[] = [];
  // It reads `degraded` and the index version when it is called, so marks added along the way are
  // included. Times keep one decimal: 12.34 ms becomes 12.3.
  const answer = (hits: SearchHit[]): VaultSearchResponse => ({
    engine: 'v2',
    hits,
    noRelevant: hits.length === 0,
    indexVersion: index.version,
    tookMs: Math.round(10 * (now() - start)) / 10,
    ...(degraded.length > 0 && { degraded }),
  });
  const query = request.query.slice(0, SEARCH_LIMITS.queryMaxChars).trim();
  if (query === '') return answer([]);

  const terms = meaningfulTerms(query);
  const lexical = searchLexically(index, query, terms);
  const titled = searchTitles(index, query, terms);
  const near = await searchMeanings(index, query, channels, budget);
  // Only lateness gives undefined. No channel, or one that failed, gives an empty map and no mark.
  if (!near) degraded.push('vector');
  const findings: Findings = { terms, lexical, titled, cosines: near ?? new Map() };

  const { weights, rrfK } = SEARCH_LIMITS;
  // A note that is first by words and third by name gets weights.lexical / (rrfK + 1) +
  // weights.title / (rrfK + 3). An empty ranking adds nothing.
  const rankings = [
    { paths: lexical.ranking, weight: weights.lexical },
    { paths: sortByScore(findings.cosines), weight: weights.vector },
    { paths: titled, weight: weights.title },
  ];
  const scores = rrf(rankings, rrfK);
  // This must come before relevantNotes, which sorts by the scores raised here.
  const contexts = liftNeighbours(index, scores, request.contextPath);
  const passing = relevantNotes(index, query, findings, scores, topKOf(request));
  const head = await rerankHead(index, query, passing, findings, channels, budget);
  if (head === 'declined') degraded.push('rerank');
  const reranked = typeof head === 'string' ? [] : head;

  const hits: SearchHit[] = [];
  // The reranked paths are the first ones of `passing` in another order, so skipping as many of
  // them neither repeats nor loses a note. With 10 passing and 4 reranked, the last 6 follow as
  // they were.
  for (const path of [...reranked, ...passing.slice(reranked.length)].slice(0, topKOf(request))) {
    const entry = index.entry(path);
    if (!entry) continue; // it went while the question waited
    const found = lexical.notes.get(path);
    const context = contexts.get(path);
    const isTitled = titled.includes(path);
    const by: Record<SearchChannel, boolean> = {
      lexical: found !== undefined,
      vector: findings.cosines.has(path),
      title: isTitled,
      context: context !== undefined,
      rerank: reranked.includes(path),
    };
    const { trail, text } = bestChunk(index, path, findings);
    const heading = trail.join(' › ');
    // Each path has a score, since relevantNotes takes its paths from the map or adds them to it.
    // The score stays the fused one after reranking, so it may not fall steadily down the list.
    // `semantic` is set only where no word found the note.
    hits.push({
      path,
      heading,
      content: clip(text, SEARCH_LIMITS.contentMaxChars),
      score: Math.round(1e6 * scores.get(path)!) / 1e6,
      channels: (Object.keys(by) as SearchChannel[]).filter((channel) => by[channel]),
      why: {
        terms: shownTerms(path, findings),
        heading,
        ...(isTitled && { title: true }),
        ...(by.vector && !found && { semantic: true }),
        ...(context && { context }),
      },
      provenance: entry.provenance,
    });
  }
  return answer(hits);
}

/** What the question is about, in its own words. */
function meaningfulTerms(query: string): QueryTerm[] {
  // When cleaning leaves nothing of the question, the folded question is used whole. Twice the
  // limit is asked for next because the filter drops some terms before the final cut.
  const kept = new Set(analyze(cleanQuery(query) || foldText(query)));
  return queryTerms(query, 2 * SEARCH_LIMITS.maxQueryTerms)
    .filter(({ term }) => kept.has(term))
    .slice(0, SEARCH_LIMITS.maxQueryTerms);
}

function topKOf({ topK }: VaultSearchRequest): number {
  // A missing, negative or NaN number fails the comparison below and gets the default. So does
  // 0.4, which rounds to 0, while 0.5 rounds to 1.
  const wanted = Math.round(topK ?? 0);
  return wanted >= 1 ? Math.min(wanted, SEARCH_LIMITS.topKMax) : SEARCH_LIMITS.topKDefault;
}

/** Notes named like the question come first, then those with the shortest names that hold it. */
function searchTitles(index: LexicalIndex, query: string, terms: readonly QueryTerm[]): string[] {
  // The question is tried as typed and cleaned. Empty keys are dropped so that they look up no
  // name.
  const keys = [query, cleanQuery(query)].map(normalizeLinkTarget).filter(Boolean);
  const exact = new Set(keys.flatMap((key) => index.pathsWithTitleKey(key)));
  const found: { path: string; isExact: boolean; length: number }[] = [];
  for (const { path, titleTerms } of index.entries()) {
    const isExact = exact.has(path);
    // `every` is true of an empty list, so without the check on the length a question without
    // terms would match each name.
    const holdsAll = terms.length > 0 && terms.every(({ term }) => titleTerms.includes(term));
    if (isExact || holdsAll) found.push({ path, isExact, length: titleTerms.length });
  }
  return found
    .sort(
      (a, b) =>
        Number(b.isExact) - Number(a.isExact) || a.length - b.length || compareIds(a.path, b.path),
    )
    .slice(0, SEARCH_LIMITS.titleCandidates)
    .map(({ path }) => path);
}

/** Undefined when it took too long. */
async function searchMeanings(
  index: LexicalIndex,
  query: string,
  { vector }: SearchChannels,
  { vectorDeadlineMs }: SearchBudget,
): Promise<Map<string, number> | undefined> {
  if (!vector) return new Map();
  // The catch turns a failure into an empty list, and also handles a rejection that comes after
  // the deadline has passed.
  const asked = vector(query, SEARCH_LIMITS.vectorCandidates).catch(() => []);
  const hits = await withDeadline(asked, vectorDeadlineMs);
  if (!hits) return undefined;
  const cosines = new Map<string, number>();
  for (const { path, score } of hits) {
    // The index is asked after the wait, so notes that left it meanwhile are dropped. Of several
    // hits for one note the first counts, as the best come first.
    if (index.has(path) && !cosines.has(path)) cosines.set(path, score);
  }
  return cosines;
}

/** Notes close to the open one rise; those that nothing else found stay out. */
function liftNeighbours(
  index: LexicalIndex,
  scores: Map<string, number>,
  open: string | undefined,
): Map<string, 'link' | 'folder'> {
  const lifted = new Map<string, 'link' | 'folder'>();
  if (open === undefined || !index.has(open)) return lifted;
  const linked = index.linkNeighbours(open);
  const { contextBoost, contextLinkProximity, contextFolderProximity, rrfK } = SEARCH_LIMITS;
  // Only notes that already have a score are visited, and setting an existing key does not make
  // the loop see it again. A note that is both linked and in the same folder counts as linked.
  for (const [path, score] of scores) {
    const isLinked = linked.has(path);
    if (path === open || !(isLinked || parentPath(path) === parentPath(open))) continue;
    const proximity = isLinked ? contextLinkProximity : contextFolderProximity;
    // The lift is a fraction, contextBoost times the proximity, of what a first place in a ranking
    // of weight 1 would give.
    scores.set(path, score + (contextBoost * proximity) / (rrfK + 1));
    lifted.set(path, isLinked ? 'link' : 'folder');
  }
  return lifted;
}

/** The best first. When they are fewer than wanted, those that came in no ranking get theirs. */
function relevantNotes(
  index: LexicalIndex,
  query: string,
  findings: Findings,
  scores: Map<string, number>,
  wanted: number,
): string[] {
  const isRelevant = createGate(index, query, findings);
  const passing = sortByScore(scores).filter(isRelevant);
  if (passing.length >= wanted) return passing;
  // Many notes with a common word in their names may stand before the one that answers.
  const found = [...findings.lexical.notes.keys()];
  // These were found by words but stand in no ranking, so they have no score yet, and they must
  // pass the same gate.
  const behind = found.filter((path) => !scores.has(path) && isRelevant(path));
  const { weights, rrfK, lexicalNoteCandidates } = SEARCH_LIMITS;
  for (const [place, path] of behind.entries()) {
    // They are scored as if they followed the last lexical candidate: the first gets
    // weights.lexical / (rrfK + lexicalNoteCandidates + 1), the next a little less. runSearch
    // needs a score for each note it shows.
    scores.set(path, weights.lexical / (rrfK + lexicalNoteCandidates + place + 1));
  }
  return [...passing, ...behind];
}

function createGate(
  index: LexicalIndex,
  query: string,
  { terms, lexical, titled, cosines }: Findings,
): (path: string) => boolean {
  // What depends on the question alone is worked out once here; the function returned adds the
  // signals of one note at each call.
  const weighted = terms.map(({ term }) => ({
    term,
    idf: queryTermWeight(index.noteCount, index.docFreq(term)),
  }));
  const known = terms.filter(({ term }) => index.docFreq(term) > 0).length;
  const knownShare = terms.length === 0 ? 0 : known / terms.length;
  // A clear lead counts only if enough of the question is known to the vault. With one known term
  // of three the share is 0.33, and a lead on that single word may say little.
  const isKnown = terms.length > 0 && knownShare >= SEARCH_LIMITS.clearWinnerMinKnownShare;
  const changeVerbs = changeVerbTerms(query);
  return (path) => {
    // A note found only by name or meaning has no credits. Its coverage is then 0 and the other
    // signals must carry it.
    const credits = lexical.notes.get(path)?.credits ?? new Map<string, number>();
    const titleTerms = index.entry(path)?.titleTerms ?? [];
    // In a note named as a decision, a verb of change in the question counts as a term of the
    // name.
    const isDecision = titleTerms.includes(DECISION_TERM);
    return passesRelevance(
      {
        coverage: weightedCoverage(weighted, credits),
        cosine: cosines.get(path),
        titleMatch: titled.includes(path),
        clearLexicalWinner: isKnown && path === lexical.clearWinner,
        queryTermCount: terms.length,
        knownShare,
        matchedTerms: terms.filter(({ term }) => (credits.get(term) ?? 0) > 0).length,
        termInTitle: terms.some(
          ({ term }) => titleTerms.includes(term) || (isDecision && changeVerbs.has(term)),
        ),
      },
      SEARCH_LIMITS,
    );
  };
}

/** The first notes in a better order; "declined" when there could be one, but none came in time. */
async function rerankHead(
  index: LexicalIndex,
  query: string,
  passing: readonly string[],
  findings: Findings,
  { rerank }: SearchChannels,
  budget: SearchBudget,
): Promise<string[] | 'declined'> {
  // An empty list keeps the order and leaves no mark, since nothing was asked; 'declined' makes
  // runSearch add one.
  if (!rerank || budget.reranker === 'off' || passing.length < 2) return [];
  const head = passing.slice(0, budget.rerankTopN);
  const passages = head.map((path) => {
    const { trail, text } = bestChunk(index, path, findings);
    const names = [index.entry(path)?.note.title, trail.join(' › ')].filter(Boolean);
    return clip(`${names.join(' › ')}\n${text}`, SEARCH_LIMITS.rerankPassageChars);
  });
  const { rerankDeadlineMs: deadlineMs, rerankMaxTokens: maxTokens } = budget;
  // A failure ends as undefined and so counts as declined, unlike a failure of the vector channel,
  // which passes unmarked.
  const asked = rerank(query, passages, { deadlineMs, maxTokens }).catch(() => undefined);
  const odds = await withDeadline(asked, deadlineMs);
  if (!odds) return 'declined';
  // Fewer odds than passages are accepted from two on, and only that many first notes are
  // reordered. Too many, or a NaN among them, and the order stays as it was.
  const isSound = odds.length >= 2 && odds.length <= head.length && odds.every(Number.isFinite);
  if (!isSound) return [];
  // Positions are noted before sorting, since the odds alone no longer tell which note they belong
  // to. Odds of 0.1 and 0.9 give head[1], then head[0]; equal odds keep their order.
  return odds
    .map((odd, at) => ({ odd, at }))
    .sort((a, b) => b.odd - a.odd || a.at - b.at)
    .map(({ at }) => head[at]!);
}

/** The passage that stands for a note in the answer. */
function bestChunk(index: LexicalIndex, path: string, { lexical, terms }: Findings): NoteChunk {
  const found = lexical.notes.get(path);
  const nothing: NoteChunk = { ord: 0, trail: [], text: '' };
  if (found) return index.chunk(found.chunk) ?? nothing;
  const chunks = index.entry(path)?.note.chunks ?? [nothing];
  // Starting at -1 lets the first passage with text win even when it holds no term. Later ones
  // must hold strictly more, and if all are blank the first one stands.
  let [best, most] = [chunks[0]!, -1];
  for (const chunk of chunks) {
    if (chunk.text.trim() === '') continue;
    const held = new Set(analyze(chunk.text));
    const count = terms.filter(({ term }) => held.has(term)).length;
    if (count > most) [best, most] = [chunk, count];
  }
  return best;
}

/** Words of the question that explain why the note was found. */
function shownTerms(path: string, { lexical, terms }: Findings): string[] {
  const { credits, decided } = lexical.notes.get(path) ?? {};
  // Terms with a weaker credit still count towards coverage but are not shown. Several verbs of
  // change may all become "décision", which the set reduces to one.
  const words = terms
    .filter(({ term }) => (credits?.get(term) ?? 0) >= STRONG_CREDIT)
    .map(({ term, word }) => (decided?.has(term) ? 'décision' : word));
  return [...new Set(words)].slice(0, SEARCH_LIMITS.whyMaxTerms);
}

/** At a blank where one stands in the second half. */
function clip(text: string, most: number): string {
  if (text.length <= most) return text;
  // With a limit of 10, a blank at 7 cuts the text there, but one at 5 is not past the half, so
  // the cut falls at 10 inside a word.
  const blank = text.lastIndexOf(' ', most);
  return text.slice(0, blank > most / 2 ? blank : most).trimEnd();
}
