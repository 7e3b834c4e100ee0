// What a web research tells while it goes on. Whoever shows a research knows nothing else of it.

import type { Language } from '#contract/texts/languages.ts';
import type { WebClaim } from './evidence.ts';
import type { EvidenceChunk } from './page-text.ts';
import type { CitationFix } from './pipeline/citations.ts';
import type { PlannedQuery, ResearchLens } from './pipeline/plan.ts';
import type { SearchHit } from './pipeline/search.ts';

/** Why a page was not read. Each has its words: `crawler.reason.<reason>`. */
export type SkipReason =
  | 'fetch_failed'
  | 'empty'
  | 'blocked'
  | 'invalid_url'
  | 'not_selected'
  | 'low_score'
  | 'junk_domain'
  | 'junk_botwall'
  | 'junk_error'
  | 'junk_cookie'
  | 'junk_short';

export interface SelectedSource {
  sourceId: string;
  url: string;
  score: number;
  subQuestion: number;
  lens: ResearchLens;
}

export interface SkippedSource {
  sourceId: string;
  url: string;
  reason: SkipReason;
}

type PageRead = { outcome: 'read'; title: string; score: number; chunks: number };
type PageSkipped = { outcome: 'skip'; reason: SkipReason };

/** What is optional in a plan or a query is known only of a research that was planned. */
export type ResearchStep =
  | {
      type: 'plan';
      question: string;
      lang: Language;
      tier?: 'light' | 'full';
      subQuestions?: readonly string[];
      planned?: readonly PlannedQuery[];
    }
  | {
      type: 'query_sent';
      queryId: string;
      query: string;
      limit: number;
      lens?: ResearchLens;
      subQuestion?: number;
    }
  | { type: 'query_results'; queryId: string; hits: readonly SearchHit[]; ms: number }
  | { type: 'select'; kept: readonly SelectedSource[]; dropped: readonly SkippedSource[] }
  | { type: 'fetch_start'; sourceId: string; url: string }
  | ({ type: 'fetch_done'; sourceId: string; url: string; ms: number } & (PageRead | PageSkipped))
  | { type: 'extract'; sourceId: string; chunks: readonly EvidenceChunk[] }
  | {
      type: 'evidence';
      sourceId: string;
      claims: readonly WebClaim[];
      rejected: number;
      independence?: number;
    }
  | { type: 'synth' }
  | { type: 'citecheck'; total: number; ok: number; fixes: readonly CitationFix[] }
  | { type: 'done'; stopped: boolean; degraded?: string | undefined }
  | { type: 'error'; message: string };

/** `at` in milliseconds since 1970. */
export type CrawlerEvent = ResearchStep & { researchId: string; at: number };
