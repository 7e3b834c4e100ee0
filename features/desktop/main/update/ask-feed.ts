// One request to the place where releases lie.

import { systemFetch } from '#base/main/system-fetch.ts';

export interface FeedRequest {
  signal: AbortSignal;
  headers?: Record<string, string>;
  /** Past every cache. */
  fresh?: boolean;
}

/** The address may carry a name and a password. */
export function askFeed(feed: URL, request: FeedRequest): Promise<Response> {
  const { signal, headers, fresh } = request;
  const url = new URL(feed);
  if (fresh) url.searchParams.set('t', String(Date.now()));
  const { username, password } = url;
  url.username = url.password = '';
  const credentials = `${decodeURIComponent(username)}:${decodeURIComponent(password)}`;
  const authorization = `Basic ${Buffer.from(credentials).toString('base64')}`;
  return systemFetch(url.href, {
    headers: { ...headers, ...((username || password) && { authorization }) },
    signal,
  });
}
