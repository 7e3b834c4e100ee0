// Reading the public web: links that people paste, and the assistant's own searches.

export interface ReachRequest {
  url: string;
  /** `page`: its readable text. */
  as: 'json' | 'text' | 'page';
  /** `kivo` needs the assistant's web access to be switched on. */
  purpose: 'user' | 'kivo';
  /** Defaults to GET. */
  method?: 'GET' | 'POST';
  /** Of a POST, and only of one. */
  body?: string;
}

export type ReachError =
  | 'bad_request'
  | 'web_disabled'
  | 'bad_url'
  | 'post_not_allowed'
  | 'too_large'
  /** A PDF, for instance. */
  | 'not_text'
  | 'network';

export interface ReachedPage {
  title: string;
  text: string;
  author?: string;
  date?: string;
}

export interface ReachAnswer {
  ok: true;
  /** Also one that tells of a failure. */
  status: number;
  /** After redirects. */
  url: string;
  contentType: string;
  rateLimit: {
    remaining?: number | undefined;
    /** Seconds since the epoch. */
    reset?: number | undefined;
    /** Seconds. */
    retryAfter?: number | undefined;
  };
  page?: ReachedPage;
  /** The body as it came, where there is no page. */
  text?: string;
}

export type ReachResponse = ReachAnswer | { ok: false; error: ReachError };

export type FetchLinkResult =
  | { ok: true; kind: 'article' | 'video'; title: string; author?: string; text: string }
  | { ok: false; kind: 'unknown' | 'video' | 'podcast' | 'article'; reason: string };

export interface WebHit {
  title: string;
  url: string;
  /** May be empty. */
  snippet: string;
}

export type WebSearchAnswer =
  { ok: true; results: WebHit[] } | { ok: false; error: 'web_disabled' | 'empty_query' };

export type WebFetchAnswer =
  | { ok: true; url: string; title: string; text: string }
  | { ok: false; error: 'web_disabled' | 'bad_url' | 'fetch_failed' };

export interface WebChannels {
  'reach:request': (request: ReachRequest) => ReachResponse;
  'ingest:fetchLink': (url: string) => FetchLinkResult;
  /** At most `limit` results, from 1 to 8. Defaults to 5. */
  'kivoWeb:search': (payload: { query: string; limit?: number }) => WebSearchAnswer;
  'kivoWeb:fetch': (payload: { url: string }) => WebFetchAnswer;
}
