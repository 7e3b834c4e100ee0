// Answers what pages ask of the network: from the application, or not at all.

import type { Protocol } from 'devtools-protocol';
import type { Connection } from '../browser/connection.ts';
import type { PageResponse, ServeRequest } from '../types.ts';
import { allowSchemes, readBody } from './responses.ts';

export interface RequestRules {
  /** False refuses a document that the application does not expect in this frame. */
  mayLoad(url: string, frameId: string): boolean;
  /** Requests to this path of any origin are the shell's own. */
  ownPath: string;
  answerOwn(body: string, frameId: string): Promise<string>;
}

export type Requests = ReturnType<typeof serveRequests>;

export function serveRequests(rules: RequestRules) {
  const origins = new Map<string, ServeRequest>();
  const schemes = new Map<string, ServeRequest>();

  async function answer(
    connection: Connection,
    { requestId, request, resourceType, frameId }: Protocol.Fetch.RequestPausedEvent,
  ): Promise<void> {
    const url = new URL(request.url);
    const scheme = url.protocol.slice(0, -1);
    const serve = origins.get(url.origin) ?? schemes.get(scheme) ?? schemes.get(schemeOfTwin(url));
    const isDocument = resourceType === 'Document';
    const fail = (errorReason: Protocol.Network.ErrorReason) =>
      connection.send('Fetch.failRequest', { requestId, errorReason }).catch(() => {});
    if (!serve || (isDocument && !rules.mayLoad(request.url, frameId))) {
      // An aborted document leaves the page that stands there.
      return fail(isDocument ? 'Aborted' : 'BlockedByClient');
    }

    const headers = lowerCased(request.headers);
    let response: PageResponse;
    try {
      if (url.pathname === rules.ownPath) {
        const body = (request.postDataEntries ?? []).map(({ bytes }) => bytes ?? '').join('');
        const text = await rules.answerOwn(Buffer.from(body, 'base64').toString(), frameId);
        response = { status: 200, headers: { 'content-type': 'application/json' }, body: text };
      } else if (schemes.has(scheme) && resourceType === 'Media') {
        // Players ask for ranges of web addresses only.
        response = { status: 307, headers: { location: twinOf(url) } };
      } else {
        const asked = schemes.size > 0 ? withScheme(url) : request.url;
        response = await serve({ method: request.method, url: asked, headers, kind: resourceType });
      }
      const { status, headers: given, body } = await readBody(response, headers.range);
      const answered = isDocument ? allowSchemes(given, [...schemes.keys()]) : given;
      if (schemeOfTwin(url)) answered['access-control-allow-origin'] = '*';
      await connection
        .send('Fetch.fulfillRequest', {
          requestId,
          responseCode: status,
          responseHeaders: Object.entries(answered).map(([name, value]) => ({ name, value })),
          body: body.toString('base64'),
        })
        .catch(() => {}); // the page went on without it
    } catch (error) {
      console.warn('[shell] request failed:', request.url, error);
      await fail('Failed');
    }
  }

  /** The scheme's own address behind its twin. */
  function withScheme(url: URL): string {
    const scheme = schemeOfTwin(url);
    return schemes.has(scheme) ? `${scheme}:/${url.pathname}${url.search}` : url.href;
  }

  return {
    serve: (origin: string, answer: ServeRequest) => void origins.set(origin, answer),
    serveScheme: (name: string, answer: ServeRequest) => void schemes.set(name, answer),
    schemes: () => [...schemes.keys()],
    /** Takes over every request of the browser, workers and frames included. */
    async start(connection: Connection): Promise<void> {
      connection.on('Fetch.requestPaused', (paused) => void answer(connection, paused));
      await connection.send('Fetch.enable', { patterns: [{ urlPattern: '*' }] });
    },
  };
}

/** A scheme's twin is a web address that the engine treats in full: `a://b/c` is `https://a.invalid/b/c`. */
function twinOf(url: URL): string {
  return `https://${url.protocol.slice(0, -1)}.invalid/${url.host}${url.pathname}${url.search}`;
}

function schemeOfTwin(url: URL): string {
  return /^([a-z][a-z0-9+-]*)\.invalid$/.exec(url.protocol === 'https:' ? url.host : '')?.[1] ?? '';
}

function lowerCased(headers: Record<string, string>): Record<string, string> {
  return Object.fromEntries(
    Object.entries(headers).map(([name, value]) => [name.toLowerCase(), value]),
  );
}
