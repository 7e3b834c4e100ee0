// A web research in words: what it does now, and what it did.

import { translate } from '#base/page/i18n.ts';
import type { TextValues } from '#contract/texts/lookup.ts';
import { llmFailureMessage } from '#features/models/page/client.ts';
import type { CrawlerEvent, SkipReason } from './events.ts';
import { siteOf } from './figures.ts';
import type { ResearchState } from './state.ts';

/** What the research does at this moment. */
export function researchLiveLine({ log, sources }: Pick<ResearchState, 'log' | 'sources'>): string {
  const event = log.at(-1);
  const say = (line: string, values?: TextValues) => translate(`crawler.live.${line}`, values);
  switch (event?.type) {
    case undefined:
      return say('idle');
    case 'plan':
    case 'synth':
    case 'error':
      return say(event.type);
    case 'query_sent':
      return say('search', { query: event.query });
    case 'query_results':
      return say('results', { n: event.hits.length });
    case 'select':
      return say('select', { n: event.kept.length });
    case 'fetch_start':
      return say('open', { host: siteOf(event.url) });
    case 'fetch_done': {
      const host = siteOf(event.url);
      if (event.outcome === 'read') return say('read', { host });
      return say('skip', { host, reason: skipReasonText(event.reason) });
    }
    case 'extract': {
      const source = sources.find(({ id }) => id === event.sourceId);
      return say('extract', { n: event.chunks.length, host: source ? siteOf(source.url) : '' });
    }
    case 'evidence':
      return say('evidence', { n: event.claims.length });
    case 'citecheck':
      return say('verify', { ok: event.ok, total: event.total });
    case 'done':
      return say(event.stopped ? 'stopped' : 'done');
  }
}

export function researchLogLine(event: CrawlerEvent): string {
  const say = (line: string, values?: TextValues) => translate(`crawler.log.${line}`, values);
  switch (event.type) {
    case 'plan':
    case 'synth':
      return say(event.type);
    case 'query_sent':
      return say('querySent', { query: event.query });
    case 'query_results':
      return say('queryResults', { n: event.hits.length, ms: event.ms });
    case 'select':
      return say('select', { kept: event.kept.length, dropped: event.dropped.length });
    case 'fetch_start':
      return say('fetchStart', { host: siteOf(event.url) });
    case 'fetch_done': {
      const host = siteOf(event.url);
      if (event.outcome === 'read') {
        return say('fetchRead', { host, n: event.chunks, ms: event.ms });
      }
      return say('fetchSkip', { host, reason: skipReasonText(event.reason) });
    }
    case 'extract':
      return say('extract', { n: event.chunks.length });
    case 'evidence':
      return say('evidence', { n: event.claims.length, rejected: event.rejected });
    case 'citecheck':
      return say('citecheck', { ok: event.ok, total: event.total, fixes: event.fixes.length });
    case 'done':
      if (event.stopped) return say('stopped');
      return event.degraded ? say('doneDegraded', { reason: event.degraded }) : say('done');
    case 'error':
      return say('error', { message: failureText(event.message) });
  }
}

const OWN_FAILURES = ['no_candidates', 'no_page_read'];

/** Why a research came to nothing; a model's failure has words of its own. */
export function failureText(message: string): string {
  return OWN_FAILURES.includes(message)
    ? translate(`crawler.failure.${message}`)
    : llmFailureMessage({ code: message, error: message });
}

export function skipReasonText(reason: SkipReason): string {
  return translate(`crawler.reason.${reason}`);
}
