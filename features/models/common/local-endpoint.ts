// Where the user's local model answers: on this machine, or nowhere.

import { NOT_LOCAL } from './refusals.ts';

const LOOPBACK_HOSTS = new Set(['localhost', '127.0.0.1', '[::1]']);

/** The address under which the local server speaks the providers' protocol. */
export function localModelEndpoint(raw: unknown): string {
  const url = URL.parse(String(raw));
  const isLocal =
    url !== null &&
    (url.protocol === 'http:' || url.protocol === 'https:') &&
    LOOPBACK_HOSTS.has(url.hostname) &&
    url.username + url.password === '' &&
    !/[?#]/.test(url.href);
  if (!isLocal) throw new Error(NOT_LOCAL);
  if (url.hostname === 'localhost') url.hostname = '127.0.0.1'; // no look-up can lead elsewhere
  return `${url.href.replace(/\/$/, '')}/v1`;
}
