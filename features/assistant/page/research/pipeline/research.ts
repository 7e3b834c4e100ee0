// From a question to an answer out of the public web, in fixed steps: plan, search, choose, read, find
// proof, write, check.

import { mapWithConcurrency } from '#base/common/concurrency.ts';
import { cutText } from '#base/common/prose/cuts.ts';
import type { Language } from '#contract/texts/languages.ts';
import type { ToolCall, ToolOutcome } from '#features/commands/common/tool-records.ts';
import type { TurnEvent } from '../../loop/events.ts';
import type { ToolSet } from '../../tools/tool-set.ts';
import { evidenceExtractionPrompt, mergeEvidence, type WebSource } from '../evidence.ts';
import { questionOverlapScore, splitEvidenceChunks } from '../page-text.ts';
import { type ReadSource, researchAnswerPrompt } from './answer-prompt.ts';
import { checkCitations } from './citations.ts';
import { sourceIndependence } from './independence.ts';
import { junkPageReason } from './junk.ts';
import { RESEARCH_LIMITS } from './limits.ts';
import { parseResearchPlan, type ResearchPlan, researchPlanPrompt } from './plan.ts';
import { type Candidate, namedPages, searchCandidates } from './search.ts';
import { selectSources } from './select.ts';

export interface ResearchEvent {
  type: string;
  researchId: string;
  at: number;
  [detail: string]: unknown;
}

export interface ResearchOptions {
  question: string;
  lang: Language;
  researchId: string;
  tools: Pick<ToolSet, 'webSearch' | 'webFetch'>;
  /** One reply of a model; rejects when there is none. */
  complete(system: string, user: string): Promise<string>;
  /** The streamed answer, whole at the end. Rejects when there is none. */
  answer(system: string, user: string, onChunk: (text: string) => void): Promise<string>;
  onChunk(text: string): void;
  /** Hears each step, for those who show the research. */
  emit(event: ResearchEvent): void;
  /** Hears searches and reads as calls of tools. */
  onAgentEvent?(event: TurnEvent): void;
  shouldStop?(): boolean;
  now?(): number;
}

export interface ResearchResult {
  /** What counts, whatever was streamed. */
  answer: string;
  sources: readonly ReadSource[];
  plan: ResearchPlan;
  stopped: boolean;
  /** Why the answer failed, and what it failed on. */
  degraded?: string;
  failure?: unknown;
  citecheck: { total: number; ok: number; fixes: number };
}

/** Null when the web gave nothing to answer from: the question is still open. */
export async function runWebResearch(options: ResearchOptions): Promise<ResearchResult | null> {
  const { question, lang, researchId, complete, onAgentEvent } = options;
  const { shouldStop = () => false, now = Date.now } = options;
  const { webSearch, webFetch } = options.tools;
  if (!webSearch || !webFetch) return null;
  const emit = (type: string, details: Readonly<Record<string, unknown>> = {}) =>
    options.emit({ type, researchId, at: now(), ...details });
  const startCall = createCallLog(onAgentEvent);

  const plan = await planResearch(question, lang, complete);
  if (!plan || shouldStop()) return null;
  const { tier, subQuestions, queries } = plan;
  emit('plan', { question, lang, tier, subQuestions, planned: queries });
  const stopped = (sources: readonly ReadSource[] = []): ResearchResult => {
    emit('done', { stopped: true });
    const citecheck = { total: 0, ok: 0, fixes: 0 };
    return { answer: '', sources, plan, stopped: true, citecheck };
  };

  const limit = RESEARCH_LIMITS.resultsPerQuery;
  const searches = new Map<string, EndCall>();
  const found = await searchCandidates(queries, {
    webSearch,
    now,
    onQuerySent({ queryId, query, lens, subQuestion }) {
      searches.set(queryId, startCall({ tool: 'web_search', params: { query, limit } }));
      emit('query_sent', { queryId, query, limit, lens, subQuestion });
    },
    onQueryResults({ queryId }, hits, ms) {
      emit('query_results', { queryId, hits, ms });
      const lines = hits.map(({ title, url }) => `- ${title} — ${url}`);
      const observation = lines.join('\n') || 'Aucun résultat.';
      searches.get(queryId)?.({ status: 'ok', tool: 'web_search', observation });
    },
  });
  if (shouldStop()) return stopped();

  const named = namedPages(question);
  const namedIds = new Set(named.map(({ sourceId }) => sourceId));
  const others = found.candidates.filter(({ sourceId }) => !namedIds.has(sourceId));
  const candidates = [...named, ...others];
  if (candidates.length === 0) {
    emit('error', { message: 'no_candidates' });
    return null;
  }
  const { fetchBudget, lightFetchBudget, fetchConcurrency } = RESEARCH_LIMITS;
  const budget = tier === 'light' ? lightFetchBudget : fetchBudget;
  const { kept, dropped } = selectSources(candidates, subQuestions, budget);
  emit('select', {
    kept: kept.map(({ candidate: { sourceId, url, subQuestion, lens }, score }) => ({
      sourceId,
      url,
      score,
      subQuestion,
      lens,
    })),
    dropped: [...found.dropped, ...dropped],
  });

  const read = await mapWithConcurrency(kept, fetchConcurrency, ({ candidate }) =>
    shouldStop()
      ? Promise.resolve(null)
      : readPage(candidate, { question, webFetch, now, emit, startCall }),
  );
  if (shouldStop()) return stopped();
  const pages = read
    .filter((page) => page !== null)
    .map((page, index): NumberedPage => ({ ...page, n: index + 1 }));
  if (pages.length === 0) {
    emit('error', { message: 'no_page_read' });
    return null;
  }

  const independence = sourceIndependence(pages);
  const request = evidenceExtractionPrompt(question, subQuestions, pages, lang);
  const reply = await complete(request.system, request.user).catch(() => '');
  const evidence = mergeEvidence(reply, pages);
  const sources = pages.map(({ id, n, url, title }): ReadSource => {
    const { claims, rejected } = evidence.get(id)!;
    const voice = independence.get(id)!;
    emit('evidence', { sourceId: id, claims, rejected, independence: voice });
    return { n, url, title, claims, independence: voice };
  });
  if (shouldStop()) return stopped(sources);

  emit('synth');
  onAgentEvent?.({ type: 'answer-start' });
  const prompt = researchAnswerPrompt(question, subQuestions, sources, lang);
  let written = '';
  let failed: Pick<ResearchResult, 'degraded' | 'failure'> = {};
  try {
    written = await options.answer(prompt.system, prompt.user, options.onChunk);
  } catch (failure) {
    if (shouldStop()) return stopped(sources); // a stop ends the call
    failed = { degraded: (failure as Error)?.message || 'answer_failed', failure };
  }
  const { answer, total, ok, fixes } = checkCitations(written, pages);
  emit('citecheck', { total, ok, fixes });
  emit('done', { stopped: false, degraded: failed.degraded });
  const citecheck = { total, ok, fixes: fixes.length };
  return { answer, sources, plan, stopped: false, ...failed, citecheck };
}

type NumberedPage = WebSource & { title: string };
type EndCall = (outcome: ToolOutcome) => void;

async function planResearch(
  question: string,
  lang: Language,
  complete: ResearchOptions['complete'],
): Promise<ResearchPlan | null> {
  const { system, user } = researchPlanPrompt(question, lang);
  const reply = await complete(system, user).catch(() => null);
  return reply === null ? null : parseResearchPlan(reply, question);
}

/** Tells of a call when it starts, and of its outcome when that is known. */
function createCallLog(onAgentEvent: ResearchOptions['onAgentEvent']) {
  let calls = 0;
  return (call: ToolCall): EndCall => {
    const index = calls++;
    onAgentEvent?.({ type: 'tool-call', index, call });
    return (outcome) => onAgentEvent?.({ type: 'tool-outcome', index, call, outcome });
  };
}

interface Reading {
  question: string;
  webFetch: NonNullable<ToolSet['webFetch']>;
  now(): number;
  emit(type: string, details: Readonly<Record<string, unknown>>): void;
  startCall(call: ToolCall): EndCall;
}

/** Null when the page cannot be read, or says nothing. */
async function readPage(
  { sourceId, url, title: foundTitle }: Candidate,
  { question, webFetch, now, emit, startCall }: Reading,
): Promise<Omit<NumberedPage, 'n'> | null> {
  const started = now();
  const tool = 'web_fetch';
  const endCall = startCall({ tool, params: { url } });
  emit('fetch_start', { sourceId, url });
  const page = await webFetch(url).catch(() => null);
  const text = cutText(page?.text ?? '', RESEARCH_LIMITS.pageChars);
  const reason = page ? junkPageReason({ title: page.title, text }) : 'fetch_failed';
  const ms = now() - started;
  if (!page || reason) {
    emit('fetch_done', { sourceId, url, outcome: 'skip', reason, ms });
    endCall({ status: 'error', tool, error: `skip:${reason}` });
    return null;
  }
  const title = page.title || foundTitle || url;
  const chunks = splitEvidenceChunks(text, sourceId);
  const score = questionOverlapScore(question, text);
  emit('fetch_done', {
    sourceId,
    url: page.url || url,
    outcome: 'read',
    title,
    score,
    chunks: chunks.length,
    ms,
  });
  emit('extract', { sourceId, chunks });
  const observation = `Page ${title} (${url}) : ${text.length} caractères`;
  endCall({ status: 'ok', tool, observation });
  return { id: sourceId, url, title, text };
}
