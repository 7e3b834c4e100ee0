// Tells of the searches and reads that a turn makes with its web tools, as one research.

import { cutText } from '#base/common/prose/cuts.ts';
import { eventBus } from '#base/page/event-bus.ts';
import type { Language } from '#contract/texts/languages.ts';
import { TOOL_LIMITS } from '#features/commands/common/tools.ts';
import type { FailureCode } from '#features/extraction/page/reach/outcomes.ts';
import type { TurnEvent } from '../loop/events.ts';
import type { ToolSet } from '../tools/tool-set.ts';
import type { CrawlerEvent, ResearchStep, SkipReason } from './events.ts';
import { newResearchId, sourceIdForUrl } from './identity.ts';
import { questionOverlapScore, splitEvidenceChunks } from './page-text.ts';
import { distinctHits } from './pipeline/search.ts';

export interface InstrumentationOptions {
  question: string;
  lang: Language;
  /** Defaults to a new research. */
  researchId?: string;
  now?(): number;
  /** Defaults to the page's bus. */
  emit?(event: CrawlerEvent): void;
}

type WebTools = Pick<ToolSet, 'webSearch' | 'webFetch' | 'readUrl'>;

const MOST_MESSAGE_CHARS = 300;

const READ_URL_SKIP_REASONS: Readonly<Record<FailureCode, SkipReason>> = {
  'not-found': 'junk_error',
  private: 'junk_error',
  blocked: 'junk_botwall',
  'too-long': 'fetch_failed',
  'not-text': 'fetch_failed',
  network: 'fetch_failed',
};

/** Numbers the searches of the whole page. */
let queries = 0;

/** Nothing is told of a turn that leaves the web alone. */
export function instrumentWebTools<Tools extends WebTools>(
  tools: Tools,
  {
    question,
    lang,
    researchId = newResearchId(),
    now = Date.now,
    emit = (event) => eventBus.emit('crawler:event', event),
  }: InstrumentationOptions,
) {
  let [isStarted, isOver, hasFound] = [false, false, false];
  const tell = (step: ResearchStep, at = now()) => emit({ ...step, researchId, at });

  function start(): void {
    if (isStarted) return;
    isStarted = true;
    tell({ type: 'plan', question, lang });
  }

  function end(step: ResearchStep): void {
    if (!isStarted || isOver) return;
    isOver = true;
    tell(step);
  }

  /** Starts the read of a page; what is answered tells how it went. */
  function startRead(url: string) {
    start();
    const [sourceId, started] = [sourceIdForUrl(url), now()];
    tell({ type: 'fetch_start', sourceId, url }, started);
    const done = () => ({ type: 'fetch_done', sourceId, ms: now() - started }) as const;
    return {
      skip: (reason: SkipReason) => tell({ ...done(), url, outcome: 'skip', reason }),
      read(page: { url: string; title: string }, text: string): void {
        hasFound = true;
        const chunks = splitEvidenceChunks(text, sourceId);
        tell({
          ...done(),
          url: page.url || url,
          outcome: 'read',
          title: page.title,
          score: questionOverlapScore(question, text),
          chunks: chunks.length,
        });
        tell({ type: 'extract', sourceId, chunks });
      },
    };
  }

  const { webSearch, webFetch, readUrl } = tools;
  const told: WebTools = {
    ...(webSearch && {
      async webSearch(query, limit) {
        start();
        const [queryId, started] = [`q-${++queries}`, now()];
        tell({ type: 'query_sent', queryId, query, limit }, started);
        let hits: Awaited<ReturnType<typeof webSearch>> = [];
        try {
          hits = await webSearch(query, limit);
          hasFound ||= hits.length > 0;
          return hits;
        } finally {
          const ms = now() - started;
          tell({ type: 'query_results', queryId, hits: distinctHits(hits), ms });
        }
      },
    }),
    ...(webFetch && {
      async webFetch(url) {
        const reading = startRead(url);
        const page = await webFetch(url).catch((error) => {
          reading.skip('fetch_failed');
          throw error;
        });
        const text = cutText(page?.text ?? '', TOOL_LIMITS.webFetchChars);
        if (!page) reading.skip('fetch_failed');
        else if (text.trim() === '') reading.skip('empty');
        else reading.read(page, text);
        return page;
      },
    }),
    ...(readUrl && {
      async readUrl(url) {
        const reading = startRead(url);
        const answer = await readUrl(url).catch((error) => {
          reading.skip('fetch_failed');
          throw error;
        });
        if (answer.ok) reading.read(answer, answer.text);
        else reading.skip(READ_URL_SKIP_REASONS[answer.code]);
        return answer;
      },
    }),
  };

  return {
    tools: { ...tools, ...told },
    researchId,
    active: () => isStarted,
    /** Whether the web gave anything to answer from. */
    hasFound: () => hasFound,
    /** Calls that were refused never reach the tools: they are known from the turn alone. */
    observe(event: TurnEvent): void {
      if (isOver) return;
      if (event.type === 'tool-call' && isWebTool(event.call.tool)) start();
      if (event.type === 'answer-start' && isStarted) tell({ type: 'synth' });
      const refused = event.type === 'tool-outcome' && refusedRead(event);
      if (!refused) return;
      start();
      const { url, reason } = refused;
      const sourceId = sourceIdForUrl(url);
      tell({ type: 'fetch_done', sourceId, url, outcome: 'skip', reason, ms: 0 });
    },
    finish({ stopped, degraded }: { stopped?: boolean; degraded?: string | undefined }): void {
      end({ type: 'done', stopped: stopped === true, degraded });
    },
    fail(error: unknown): void {
      const message = (error instanceof Error && error.message) || String(error);
      end({ type: 'error', message: cutText(message, MOST_MESSAGE_CHARS) });
    },
  };
}

function isWebTool(tool: string): boolean {
  return tool.startsWith('web_') || tool === 'read_url';
}

function refusedRead({
  call: { tool, params },
  outcome,
}: Extract<TurnEvent, { type: 'tool-outcome' }>): { url: string; reason: SkipReason } | undefined {
  if (outcome.status !== 'error' || !['web_fetch', 'read_url'].includes(tool)) return undefined;
  const { url } = params;
  if (typeof url !== 'string' || url === '') return undefined;
  if (outcome.error.startsWith('web_blocked')) return { url, reason: 'blocked' };
  if (outcome.error.startsWith('invalid_params')) return { url, reason: 'invalid_url' };
  return undefined;
}
