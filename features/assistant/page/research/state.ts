// What is known of a web research, from what it told so far.

import type { Language } from '#contract/texts/languages.ts';
import type { CrawlerEvent, SelectedSource, SkippedSource, SkipReason } from './events.ts';
import type { WebClaim } from './evidence.ts';
import type { EvidenceChunk } from './page-text.ts';
import type { PlannedQuery, ResearchLens } from './pipeline/plan.ts';
import type { SearchHit } from './pipeline/search.ts';
import { advanceStep, finishSteps, PENDING_STEPS, type StepStatuses } from './steps.ts';

export const RESEARCH_LOG_MAX = 200;

export interface ResearchQuery {
  id: string;
  query: string;
  /** 0 while it is only planned. */
  limit: number;
  /** Null while it is only planned. */
  sentAt: number | null;
  /** How many; null until they are there. */
  hits: number | null;
  ms: number | null;
  lens?: ResearchLens | undefined;
  subQuestion?: number | undefined;
}

export interface ResearchSource {
  id: string;
  url: string;
  /** The address until a title is known. */
  title: string;
  snippet: string;
  status: 'listed' | 'fetching' | 'read' | 'skip';
  /** Only of a skipped one. */
  reason?: SkipReason | undefined;
  chunkCount: number;
  chunks: readonly EvidenceChunk[];
  /** The queries that found it. */
  queryIds: readonly string[];
  claims: readonly WebClaim[];
  rejectedClaims: number;
  /** Its place among all, from 0. */
  order: number;
  fetchedAt?: number;
  /** How much of the question it holds, from 0 to 1. */
  score?: number;
  ms?: number;
  /** What the selection gave it. */
  utility?: number;
  subQuestion?: number;
  lens?: ResearchLens;
  independence?: number;
}

export interface ResearchState {
  researchId: string;
  question: string;
  lang?: Language;
  status: 'running' | 'done' | 'error';
  steps: StepStatuses;
  plan?:
    | {
        tier: 'light' | 'full';
        subQuestions: readonly string[];
        planned: readonly PlannedQuery[];
      }
    | undefined;
  queries: readonly ResearchQuery[];
  sources: readonly ResearchSource[];
  selection?: { kept: readonly SelectedSource[]; dropped: readonly SkippedSource[] };
  citecheck?: Pick<Extract<CrawlerEvent, { type: 'citecheck' }>, 'total' | 'ok' | 'fixes'>;
  /** The page that was opened last, as long as pages are read. */
  currentSourceId: string | null;
  /** The last ones, oldest first. */
  log: readonly CrawlerEvent[];
  startedAt: number;
  finishedAt: number | null;
  stopped: boolean;
  degraded?: string | undefined;
  error?: string;
}

export function newResearchState(researchId: string, at: number): ResearchState {
  return {
    researchId,
    question: '',
    status: 'running',
    steps: PENDING_STEPS,
    queries: [],
    sources: [],
    currentSourceId: null,
    log: [],
    startedAt: at,
    finishedAt: null,
    stopped: false,
  };
}

/** The state after `event`. What another research tells changes nothing. */
export function reduceResearch(state: ResearchState, event: CrawlerEvent): ResearchState {
  if (event.researchId !== state.researchId) return state;
  const log = [...state.log, event].slice(-RESEARCH_LOG_MAX);
  return { ...state, log, ...changesOf(state, event) };
}

function changesOf(state: ResearchState, event: CrawlerEvent): Partial<ResearchState> {
  const { steps, sources, queries } = state;
  switch (event.type) {
    case 'plan': {
      const { question, lang, tier = 'full', subQuestions = [], planned } = event;
      return {
        question,
        lang,
        steps: advanceStep(steps, 'plan'),
        plan: planned && { tier, subQuestions, planned },
        queries: withPlanned(queries, planned ?? []),
        startedAt: Math.min(state.startedAt, event.at),
      };
    }
    case 'query_sent':
      return { steps: advanceStep(steps, 'queries'), queries: withSent(queries, event) };
    case 'query_results': {
      const { queryId, hits, ms } = event;
      return {
        queries: queries.map((query) =>
          query.id === queryId ? { ...query, hits: hits.length, ms } : query,
        ),
        sources: hits.reduce((all, hit) => withHit(all, hit, queryId), sources),
      };
    }
    case 'select': {
      const { kept, dropped } = event;
      const chosen = kept.reduce(
        (all, { score, subQuestion, lens, ...page }) =>
          withSource(all, page, () => ({ utility: score, subQuestion, lens })),
        sources,
      );
      return {
        selection: { kept, dropped },
        sources: dropped.reduce(
          (all, { reason, ...page }) =>
            withSource(all, page, ({ status }) =>
              status === 'listed' ? { status: 'skip', reason } : {},
            ),
          chosen,
        ),
      };
    }
    case 'fetch_start':
      return {
        steps: advanceStep(steps, 'explore'),
        currentSourceId: event.sourceId,
        sources: withSource(sources, event, () => ({
          status: 'fetching',
          reason: undefined,
          fetchedAt: event.at,
        })),
      };
    case 'fetch_done':
      return {
        steps: advanceStep(steps, 'explore'),
        sources: withSource(sources, event, ({ title }) =>
          event.outcome === 'skip'
            ? { status: 'skip', reason: event.reason, ms: event.ms }
            : {
                status: 'read',
                reason: undefined,
                title: event.title || title,
                score: event.score,
                chunkCount: event.chunks,
                ms: event.ms,
              },
        ),
      };
    case 'extract': {
      const { sourceId, chunks } = event;
      return {
        steps: advanceStep(steps, 'extract'),
        sources: withChanges(sources, sourceId, { chunks, chunkCount: chunks.length }),
      };
    }
    case 'evidence': {
      const { sourceId, claims, rejected, independence } = event;
      return {
        steps: advanceStep(steps, 'evidence'),
        sources: withChanges(sources, sourceId, {
          claims,
          rejectedClaims: rejected,
          ...(independence !== undefined && { independence }),
        }),
      };
    }
    case 'synth':
      return { steps: advanceStep(steps, 'synth'), currentSourceId: null };
    case 'citecheck': {
      const { total, ok, fixes } = event;
      return { steps: advanceStep(steps, 'verify'), citecheck: { total, ok, fixes } };
    }
    case 'done': {
      const { stopped, degraded } = event;
      return { ...ended(state, event.at, false), status: 'done', stopped, degraded };
    }
    case 'error':
      return { ...ended(state, event.at, true), status: 'error', error: event.message };
  }
}

function ended(
  { steps, sources }: ResearchState,
  at: number,
  hasFailed: boolean,
): Partial<ResearchState> {
  const left = { listed: 'not_selected', fetching: 'fetch_failed' } as const;
  return {
    finishedAt: at,
    currentSourceId: null,
    steps: finishSteps(steps, hasFailed),
    sources: sources.map((source) =>
      source.status === 'listed' || source.status === 'fetching'
        ? { ...source, status: 'skip', reason: left[source.status] }
        : source,
    ),
  };
}

function withPlanned(
  queries: readonly ResearchQuery[],
  planned: readonly PlannedQuery[],
): ResearchQuery[] {
  const known = new Set(queries.map(({ id }) => id));
  const added = planned.filter(({ queryId }) => !known.has(queryId));
  return [
    ...queries,
    ...added.map(({ queryId, query, lens, subQuestion }) => ({
      id: queryId,
      query,
      lens,
      subQuestion,
      limit: 0,
      sentAt: null,
      hits: null,
      ms: null,
    })),
  ];
}

function withSent(
  queries: readonly ResearchQuery[],
  { queryId: id, query, limit, at, ...sent }: Extract<CrawlerEvent, { type: 'query_sent' }>,
): ResearchQuery[] {
  const index = queries.findIndex((known) => known.id === id);
  const known = queries[index];
  const next: ResearchQuery = {
    id,
    query,
    limit,
    sentAt: at,
    hits: null,
    ms: null,
    lens: sent.lens ?? known?.lens,
    subQuestion: sent.subQuestion ?? known?.subQuestion,
  };
  return known ? queries.with(index, next) : [...queries, next];
}

function withHit(
  sources: readonly ResearchSource[],
  { sourceId, url, title, snippet }: SearchHit,
  queryId: string,
): readonly ResearchSource[] {
  const isKnown = sources.some(({ id }) => id === sourceId);
  return withSource(sources, { sourceId, url }, ({ queryIds }) => ({
    ...(!isKnown && { title: title || url, snippet }),
    queryIds: queryIds.includes(queryId) ? queryIds : [...queryIds, queryId],
  }));
}

/** Changes a source, which may be met here for the first time. */
function withSource(
  sources: readonly ResearchSource[],
  { sourceId: id, url }: { sourceId: string; url: string },
  change: (source: ResearchSource) => Partial<ResearchSource>,
): readonly ResearchSource[] {
  const index = sources.findIndex((source) => source.id === id);
  const source: ResearchSource = sources[index] ?? {
    id,
    url,
    title: url,
    snippet: '',
    status: 'listed',
    order: sources.length,
    chunkCount: 0,
    chunks: [],
    queryIds: [],
    claims: [],
    rejectedClaims: 0,
  };
  const next = { ...source, ...change(source) };
  return index < 0 ? [...sources, next] : sources.with(index, next);
}

function withChanges(
  sources: readonly ResearchSource[],
  id: string,
  changes: Partial<ResearchSource>,
): ResearchSource[] {
  return sources.map((source) => (source.id === id ? { ...source, ...changes } : source));
}
