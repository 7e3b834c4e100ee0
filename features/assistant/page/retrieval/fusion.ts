// One ranking out of several searches: notes that more than one of them finds rise, and so do those
// that cover what the request needs.

import { includesCue } from '#base/common/prose/fold.ts';
import { foldLetters } from '#base/common/prose/letters.ts';
import { basenameTitle } from '#vault/common/header/title.ts';
import { isMd } from '#vault/common/paths/entries.ts';
import { canonicalVaultPath, isKivoBlindPath } from '#vault/common/paths/index-infra.ts';
import type { FolderMap, FolderNote } from './folder-map.ts';
import { isStrong, type Need, type RequestProfile } from './needs.ts';

export interface RetrievalHit {
  path: string;
  /** Defaults to 1. */
  score?: number;
  snippet?: string;
  /** "hot": something remembered of the day, no note. */
  source?: string;
}

/** Where notes are looked for. Any may fail: the others still count. */
export interface RetrievalSources {
  lexicalSearch(query: string, count: number): Promise<readonly RetrievalHit[]>;
  semanticSearch?(query: string, count: number): Promise<readonly RetrievalHit[]>;
  /** What lies near the notes that were found. */
  graphExpand?(
    seeds: readonly { path: string; score: number }[],
  ): Promise<readonly { path: string; score: number; hops: number }[]>;
  wikiHits?(query: string): Promise<readonly RetrievalHit[]>;
}

export type SourceName = keyof typeof SOURCE_WEIGHTS;

export interface RankedNote {
  path: string;
  snippet: string;
  score: number;
  sources: readonly SourceName[];
  /** Keys of the needs that it covers. */
  needs: readonly string[];
  /** Those that its name alone tells. */
  titledNeeds: readonly string[];
  /** Only this need brought it into the ranking. */
  forcedByNeed?: string;
  pivot?: true;
}

export interface FusionResult {
  /** The best first. */
  ranked: readonly RankedNote[];
  /** Strong needs that no note covers. */
  unmetNeeds: readonly Need[];
  /** A search did not take part. */
  degraded: boolean;
  sourcesUsed: Record<SourceName, number>;
  /** How much better the last note is than the first one left out; null when nothing was. */
  frontierGap: number | null;
}

export interface FusionOptions {
  /** Asked of each search. Defaults to 12. */
  topK?: number;
  /** Notes in the ranking. Defaults to 10. */
  topN?: number;
}

const SOURCE_WEIGHTS = { lexical: 1, semantic: 0.85, wiki: 0.7, graph: 0.6, map: 0.5 } as const;
const SOURCES = Object.keys(SOURCE_WEIGHTS) as SourceName[];
const AGREEMENT_BONUS = 0.15;
const NEED_FACTOR = 0.6;
const MOST_NEED_FACTOR = 2.5;
const FRESH_MS = 180 * 86_400_000;
const FRESHNESS_FACTOR = 0.1;
const { compare } = new Intl.Collator('fr');

interface Candidate {
  path: string;
  snippet: string;
  raw: Map<SourceName, number>;
  note: FolderNote | undefined;
}

export async function fuseRetrievalSources(
  query: string,
  { needs }: RequestProfile,
  map: FolderMap,
  sources: RetrievalSources,
  { topK = 12, topN = 10 }: FusionOptions = {},
): Promise<FusionResult> {
  const notes = notesByPath(map);
  const candidates = new Map<string, Candidate>();
  let degraded = notes.size === 0;

  function add(source: SourceName, { path: given, score = 1, snippet = '' }: RetrievalHit): void {
    const path = canonicalVaultPath(given);
    if (!isRetrievableNotePath(path, notes)) return;
    const known = candidates.get(path);
    const candidate = known ?? { path, snippet, raw: new Map(), note: notes.get(path) };
    candidate.raw.set(source, Math.max(score, candidate.raw.get(source) ?? score));
    candidate.snippet ||= snippet;
    candidates.set(path, candidate);
  }
  async function ask<Hit>(search: Promise<readonly Hit[]> | undefined): Promise<readonly Hit[]> {
    try {
      return (await search) ?? [];
    } catch {
      degraded = true;
      return [];
    }
  }

  const found = scoredByRank(await ask(sources.lexicalSearch(query, topK)));
  for (const hit of found) add('lexical', hit);
  for (const hit of scoredByRank(await ask(sources.semanticSearch?.(query, topK)))) {
    add('semantic', hit);
  }
  const seeds = found
    .map(({ path, score }) => ({ path: canonicalVaultPath(path), score }))
    .filter(({ path }) => isRetrievableNotePath(path, notes));
  if (seeds.length > 0) {
    const isSeed = new Set(seeds.map(({ path }) => path));
    for (const { path, score, hops } of await ask(sources.graphExpand?.(seeds))) {
      if (hops > 0 && !isSeed.has(canonicalVaultPath(path))) add('graph', { path, score });
    }
  }
  for (const hit of await ask(sources.wikiHits?.(query))) add('wiki', hit);
  for (const note of needs.length > 0 ? notes.values() : []) {
    const { path } = note;
    const covered = coveredNeeds(needs, haystackOf({ path, note, snippet: '' }));
    if (covered.length > 0) add('map', { path, score: Math.max(...covered.map(weightOf)) });
  }

  const ranked = rank([...candidates.values()], needs);
  const [top, reserve] = [ranked.slice(0, topN), ranked.slice(topN)];
  const frontierGap = gapBetween(top.at(-1), reserve[0]);
  const unmetNeeds = coverStrongNeeds(top, reserve, needs);
  const kept = sortRanked(dropWeakest(top, needs, topN));
  const countOf = (name: SourceName) => kept.filter(({ sources }) => sources.includes(name)).length;
  const counts = SOURCES.map((name) => [name, countOf(name)]);
  const sourcesUsed = Object.fromEntries(counts) as Record<SourceName, number>;
  return { ranked: kept, unmetNeeds, degraded, sourcesUsed, frontierGap };
}

export function notesByPath({ folders }: FolderMap): ReadonlyMap<string, FolderNote> {
  return new Map(folders.flatMap(({ notes }) => notes.map((note) => [note.path, note] as const)));
}

/** A note that Kivo may see, and that the index knows once there is one. */
export function isRetrievableNotePath(
  path: string,
  notes: ReadonlyMap<string, FolderNote>,
): boolean {
  const isNote = isMd(path) && !path.startsWith('..') && !isKivoBlindPath(path);
  return isNote && (notes.size === 0 || notes.has(path));
}

/** Strong needs first: for each, the note whose name tells that it covers it. */
export function orderPivotsByNeeds(
  ranked: readonly RankedNote[],
  needs: readonly Need[],
): string[] {
  const strong = needs.filter(isStrong);
  strong.sort((a, b) => b.weight - a.weight || compare(a.key, b.key));
  const chosen = new Set<string>();
  for (const { key } of strong) {
    const covering = ranked.filter(({ path, needs }) => !chosen.has(path) && needs.includes(key));
    const best = covering.find(({ titledNeeds }) => titledNeeds.includes(key)) ?? covering[0];
    if (best) chosen.add(best.path);
  }
  for (const { path } of ranked) chosen.add(path);
  return [...chosen];
}

/**
 * 1 for the first, more than half for the last: by the scores of a search, one note that repeats a word
 * would hide all others behind its neighbours.
 */
function scoredByRank(hits: readonly RetrievalHit[]) {
  return hits
    .filter((hit) => !isHotItem(hit))
    .map((hit, index, { length }) => ({ ...hit, score: 1 - index / (2 * length) }));
}

function isHotItem({ path, source }: RetrievalHit): boolean {
  return source === 'hot' || /^hot:\/\//i.test(path);
}

function rank(candidates: readonly Candidate[], needs: readonly Need[]): RankedNote[] {
  const most = new Map<SourceName, number>();
  for (const { raw } of candidates) {
    for (const [source, score] of raw) most.set(source, Math.max(score, most.get(source) ?? 0));
  }
  const newest = candidates.reduce((time, { note }) => Math.max(time, note?.mtime ?? 0), 0);
  return sortRanked(
    candidates.map((candidate): RankedNote => {
      const { path, snippet, raw, note } = candidate;
      const sources = SOURCES.filter((source) => raw.has(source));
      const shares = sources.map((source) => {
        const highest = most.get(source)!;
        const share = highest > 0 ? Math.max(0, raw.get(source)!) / highest : 1;
        return share * SOURCE_WEIGHTS[source];
      });
      const base = Math.max(...shares) + AGREEMENT_BONUS * (sources.length - 1);
      const covered = coveredNeeds(needs, haystackOf(candidate));
      const weights = covered.reduce((sum, { weight }) => sum + weight, 0);
      // Prices are no reason to put a note into a guide on sleep, unless a search found it too.
      const isFound = sources.some((source) => source !== 'map');
      const coverage = isFound ? Math.min(MOST_NEED_FACTOR, 1 + NEED_FACTOR * weights) : 1;
      const freshness = note ? 1 - Math.min(1, (newest - note.mtime) / FRESH_MS) : 0.5;
      return {
        path,
        snippet,
        sources,
        score: base * coverage * (1 + FRESHNESS_FACTOR * (freshness - 0.5) * 2),
        needs: covered.map(({ key }) => key),
        titledNeeds: coveredNeeds(needs, titlesOf(candidate)).map(({ key }) => key),
      };
    }),
  );
}

function sortRanked(notes: readonly RankedNote[]): RankedNote[] {
  return notes.toSorted((a, b) => b.score - a.score || compare(a.path, b.path));
}

/** Moves the best note for each uncovered need into `top`; returns the needs without any. */
function coverStrongNeeds(
  top: RankedNote[],
  reserve: RankedNote[],
  needs: readonly Need[],
): Need[] {
  const strong = needs.filter(isStrong).toSorted((a, b) => b.weight - a.weight);
  return strong.filter(({ key }) => {
    if (top.some(({ needs }) => needs.includes(key))) return false;
    const at = reserve.findIndex(({ needs }) => needs.includes(key));
    if (at === -1) return true;
    top.push({ ...reserve.splice(at, 1)[0]!, forcedByNeed: key });
    return false;
  });
}

/** Never the only note for a strong need, even if too many stay. */
function dropWeakest(top: RankedNote[], needs: readonly Need[], most: number): RankedNote[] {
  const strong = needs.filter(isStrong);
  const kept = sortRanked(top);
  while (kept.length > most) {
    const at = kept.findLastIndex(
      (note) =>
        note.forcedByNeed === undefined &&
        !strong.some(
          ({ key }) =>
            note.needs.includes(key) &&
            kept.every((other) => other === note || !other.needs.includes(key)),
        ),
    );
    if (at === -1) break;
    kept.splice(at, 1);
  }
  return kept;
}

function gapBetween(last: RankedNote | undefined, next: RankedNote | undefined): number | null {
  return last && next && last.score > 0 ? (last.score - next.score) / last.score : null;
}

function coveredNeeds(needs: readonly Need[], folded: string): Need[] {
  return needs.filter(({ cues }) => includesCue(folded, cues));
}

function haystackOf({ path, snippet, note }: Omit<Candidate, 'raw'>): string {
  const { title = '', summary = '', tags = [] } = note ?? {};
  const parts = [path, basenameTitle(path), title, summary, ...tags, snippet];
  return foldLetters(parts.filter(Boolean).join(' · '));
}

function titlesOf({ path, note }: Candidate): string {
  return foldLetters([basenameTitle(path), note?.title].filter(Boolean).join(' · '));
}

function weightOf({ weight }: Need): number {
  return weight;
}
