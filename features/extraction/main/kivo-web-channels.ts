// The assistant's two ways into the web, open only while its user allows them: a search, and the text of
// one page.

import { recordOf } from '#base/common/records.ts';
import { handleTrusted } from '#base/main/ipc/guard.ts';
import type { WebFetchAnswer, WebHit, WebSearchAnswer } from '#contract/channels/web.ts';
import { inPageThread, SEARCH_RESULTS, WEB_TEXT } from './page-thread.ts';
import { fetchPublicText, isHttpUrl } from './public-web.ts';
import { mayKivoBrowse } from './web-access.ts';

const TIMEOUT_MS = 10_000;
const MAX_BYTES = 1_500_000;
const QUERY_MAX_CHARS = 300;
const TEXT_MAX_CHARS = 6000;
const SEARCH_MAX_RESULTS = 8;
const USUAL_RESULTS = 5;

/** The next one is asked when one gives nothing. */
const ENGINES = [
  {
    address: (query: string) => `https://lite.duckduckgo.com/lite/?q=${query}`,
    parse: 'parseDuckLite',
  },
  {
    address: (query: string) => `https://search.brave.com/search?q=${query}&source=web`,
    parse: 'parseBrave',
  },
  {
    address: (query: string) => `https://html.duckduckgo.com/html/?q=${query}`,
    parse: 'parseDuckHtml',
  },
] as const;

export function registerKivoWebHandlers(): void {
  handleTrusted('kivoWeb:search', (_event, payload) => searchWeb(payload));
  handleTrusted('kivoWeb:fetch', (_event, payload) => readWebPage(payload));
}

export async function searchWeb(
  payload: unknown,
  fetchText = fetchPublicText,
): Promise<WebSearchAnswer> {
  if (!(await mayKivoBrowse())) return { ok: false, error: 'web_disabled' };
  const { query: sent, limit } = recordOf(payload);
  const query = typeof sent === 'string' ? sent.trim() : '';
  if (query === '') return { ok: false, error: 'empty_query' };
  const count = Number.isFinite(limit)
    ? Math.min(SEARCH_MAX_RESULTS, Math.max(1, Math.round(limit as number)))
    : USUAL_RESULTS;
  const encoded = encodeURIComponent(query.slice(0, QUERY_MAX_CHARS).toWellFormed());
  for (const { address, parse } of ENGINES) {
    const results = await fetchText(address(encoded), TIMEOUT_MS, MAX_BYTES)
      .then((html) => inPageThread(SEARCH_RESULTS, parse, [html, count]))
      .catch((): WebHit[] => []);
    if (results.length > 0) return { ok: true, results };
  }
  return { ok: true, results: [] };
}

export async function readWebPage(
  payload: unknown,
  fetchText = fetchPublicText,
): Promise<WebFetchAnswer> {
  if (!(await mayKivoBrowse())) return { ok: false, error: 'web_disabled' };
  const { url: sent } = recordOf(payload);
  const url = typeof sent === 'string' ? sent.trim() : '';
  if (!isHttpUrl(url)) return { ok: false, error: 'bad_url' };
  try {
    const html = await fetchText(url, TIMEOUT_MS, MAX_BYTES);
    const { title, text } = await inPageThread(WEB_TEXT, 'plainPage', [html]);
    return { ok: true, url, title: title || url, text: text.slice(0, TEXT_MAX_CHARS) };
  } catch {
    return { ok: false, error: 'fetch_failed' };
  }
}
