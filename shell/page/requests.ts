// Answers what pages ask of the network: from the application, or not at all.

import type { Protocol } from 'devtools-protocol';
import { type Connection, ignoreGone } from '../browser/connection.ts';
import type { PageResponse, ServeRequest } from '../types.ts';
import { allowSchemes, readBody } from './responses.ts';

export interface RequestRules {
  /** False refuses a document that the application does not expect in this frame. */
  mayLoad(url: string, frameId: string): boolean;
  /** Answers what concerns the shell alone; undefined leaves the request to the application. */
  answerOwn(url: URL, frameId: string, body: string): Response | undefined;
}

export type Requests = ReturnType<typeof serveRequests>;

export function serveRequests(rules: RequestRules) {
  const origins = new Map<string, ServeRequest>();
  const schemes = new Map<string, ServeRequest>();

  /** Undefined when nobody answers the request. */
  function respond({ request, resourceType, frameId }: Paused): Response | undefined {
    const url = new URL(request.url);
    const own = rules.answerOwn(url, frameId, bodyOf(request));
    if (own) return own;
    if (resourceType === 'Document' && !rules.mayLoad(url.href, frameId)) return undefined;
    const scheme = url.protocol.slice(0, -1);
    if (schemes.has(scheme) && resourceType === 'Media') {
      // Players ask for ranges of web addresses only.
      return { status: 307, headers: { location: twinOf(url) } };
    }
    const serve = origins.get(url.origin) ?? schemes.get(scheme) ?? schemes.get(schemeOfTwin(url));
    return serve?.({
      method: request.method,
      url: withScheme(url),
      headers: lowerCased(request.headers),
      kind: resourceType,
    });
  }

  async function answer(connection: Connection, paused: Paused): Promise<void> {
    const { requestId, request, resourceType } = paused;
    const isDocument = resourceType === 'Document';
    const fail = (errorReason: Protocol.Network.ErrorReason) =>
      connection.send('Fetch.failRequest', { requestId, errorReason }).catch(ignoreGone);
    try {
      const response = await respond(paused);
      // An aborted document leaves the page that stands there.
      if (!response) return await fail(isDocument ? 'Aborted' : 'BlockedByClient');
      const range = lowerCased(request.headers).range;
      const { status, headers, body } = await readBody(response, range);
      const allowed = isDocument ? allowSchemes(headers, [...schemes.keys()]) : headers;
      const shared = schemeOfTwin(new URL(request.url)) && { 'access-control-allow-origin': '*' };
      await connection.send('Fetch.fulfillRequest', {
        requestId,
        responseCode: status,
        responseHeaders: Object.entries({ ...allowed, ...shared }).map(([name, value]) => ({
          name,
          value,
        })),
        body: body.toString('base64'),
      });
    } catch (error) {
      if (/Invalid InterceptionId/.test(String(error))) return; // the page went on without it
      ignoreGone(error);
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
    isServed(address: string): boolean {
      const { protocol, origin } = new URL(address);
      return protocol !== 'blob:' && origins.has(origin);
    },
    /** Takes over every request of the browser, workers and frames included. */
    async start(connection: Connection): Promise<void> {
      connection.on('Fetch.requestPaused', (paused) => void answer(connection, paused));
      await connection.send('Fetch.enable', { patterns: [{ urlPattern: '*' }] });
    },
  };
}

type Paused = Protocol.Fetch.RequestPausedEvent;
type Response = PageResponse | Promise<PageResponse>;

function bodyOf({ postDataEntries = [] }: Protocol.Network.Request): string {
  return Buffer.concat(
    postDataEntries.map(({ bytes = '' }) => Buffer.from(bytes, 'base64')),
  ).toString();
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
