// Requests that go where the user's other programs go: through their proxy, trusting the certificates
// that their system trusts.

import { getCACertificates } from 'node:tls';

let opening: Promise<typeof fetch> | undefined;

export async function systemFetch(
  url: string,
  options: Pick<RequestInit, 'method' | 'headers' | 'redirect'> & {
    signal: AbortSignal;
    body?: string;
  },
): Promise<Response> {
  opening ??= open();
  return (await opening)(url, options);
}

/** The library and the certificates come with the first request: they would hold up every start. */
async function open(): Promise<typeof fetch> {
  const { EnvHttpProxyAgent, fetch: fetchWith } = await import('undici');
  const ca = [...new Set([...getCACertificates('default'), ...getCACertificates('system')])];
  const dispatcher = new EnvHttpProxyAgent({
    connect: { ca },
    requestTls: { ca },
    proxyTls: { ca },
  });
  return ((url: string, options: object) =>
    fetchWith(url, { ...options, dispatcher })) as unknown as typeof fetch;
}
