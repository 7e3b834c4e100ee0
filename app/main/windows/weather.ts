// The weather card's road out: what a page asks the two services, the main process asks for it.

import { fetchPublic, isSuccess } from '#features/extraction/main/public-web.ts';
import { WEATHER_ORIGINS } from '#features/hub/common/weather.ts';
import type { ServeRequest, Shell } from '#shell/types.ts';

const TIMEOUT_MS = 8000;
const MOST_BYTES = 256 * 1024;

/** Engines call what a script fetches by either name. */
const OF_SCRIPTS = new Set(['Fetch', 'XHR']);

export function serveWeather(shell: Shell): void {
  for (const origin of Object.values(WEATHER_ORIGINS)) shell.serve(origin, answer);
}

/** Only to a page's script: a window that goes to such an address finds nothing. */
const answer: ServeRequest = async ({ method, url, kind }) => {
  if (method !== 'GET' || !OF_SCRIPTS.has(kind)) return { status: 404 };
  const headers = { 'access-control-allow-origin': '*', 'Content-Type': 'application/json' };
  try {
    const options = { timeoutMs: TIMEOUT_MS, maxBytes: MOST_BYTES, accept: 'application/json' };
    const { status, text } = await fetchPublic(url, options);
    return { status, headers, body: isSuccess(status) ? text : '' };
  } catch {
    return { status: 502, headers, body: '' };
  }
};
