// For tests: all the services that people connect, on this computer. They hand out tokens as the real ones do,
// and take no others.

import { createHash } from 'node:crypto';
import { createServer, type IncomingHttpHeaders } from 'node:http';
import type { AddressInfo } from 'node:net';
import { text } from 'node:stream/consumers';
import { onTestFinished } from 'vitest';
import { SERVICES, type Services } from './services.ts';

export interface Call {
  path: string;
  query: URLSearchParams;
  form: URLSearchParams;
  headers: IncomingHttpHeaders;
}

/** What a service says: JSON, another status, or nothing at all. */
type Reply = object | { status: number } | 'hang up';
type Answer = Reply | ((call: Call) => Reply | Promise<Reply>);

export async function openTestServices(answers: Record<string, Answer> = {}) {
  const calls: Call[] = [];
  /** By code: what the user's browser was asked to agree to. */
  const consents = new Map<string, URLSearchParams>();
  const living = new Set<string>();
  let handedOut = 0;

  const newToken = (kind: string) => {
    const token = `${kind}-${++handedOut}`;
    living.add(token);
    return token;
  };
  const tokens = () => ({
    access_token: newToken('access'),
    refresh_token: newToken('refresh'),
    expires_in: 3600,
  });

  /** A code works once, and only with the proof that belongs to it. */
  function exchange({ form }: Call): Reply {
    const consent = consents.get(form.get('code') ?? '');
    if (!consent) return refresh(form);
    consents.delete(form.get('code') ?? '');
    const challenge = consent.get('code_challenge');
    const proofs = (['base64url', 'hex'] as const).map((encoding) =>
      createHash('sha256')
        .update(form.get('code_verifier') ?? '')
        .digest(encoding),
    );
    const isProved = challenge === null || proofs.includes(challenge);
    const isSameWay = form.get('redirect_uri') === consent.get('redirect_uri');
    return isProved && isSameWay ? tokens() : { status: 400 };
  }

  /** Ends the token that was sent, as the strictest of them do. */
  function refresh(form: URLSearchParams): Reply {
    return living.delete(form.get('refresh_token') ?? '') ? tokens() : { status: 400 };
  }

  const routes: Record<string, Answer> = {
    '/token': (call) => {
      const { refresh_token, ...fresh } = tokens();
      return call.form.has('code') ? exchange(call) : isLiving(call) ? fresh : { status: 400 };
    },
    '/v2/oauth/token/': exchange,
    '/oauth/access_token': (call) => ({ data: [exchange(call)] }),
    '/revoke': {},
    '/v2/oauth/revoke/': {},
    '/oauth2/v2/userinfo': { email: 'ana@example.org' },
    ...answers,
  };
  const isLiving = ({ form }: Call) => living.has(form.get('refresh_token') ?? '');

  const server = createServer(async (request, response) => {
    const { pathname, searchParams } = new URL(request.url ?? '', 'http://service');
    const form = new URLSearchParams(await text(request));
    const call = { path: pathname, query: searchParams, form, headers: request.headers };
    calls.push(call);
    const route = routes[pathname] ?? { status: 404 };
    const reply = typeof route === 'function' ? await route(call) : route;
    if (reply === 'hang up') return request.socket.destroy();
    const status = 'status' in reply && typeof reply.status === 'number' ? reply.status : 200;
    const headers = { 'content-type': 'application/json', location: '/elsewhere' };
    response.writeHead(status, headers).end(JSON.stringify(reply));
  });
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve));
  onTestFinished(() => {
    server.closeAllConnections();
    server.close();
  });
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;

  return {
    /** Every service has this address. */
    services: Object.fromEntries(
      Object.keys(SERVICES).map((name) => [name, address]),
    ) as unknown as Services,
    calls,
    callsOf: (path: string) => calls.filter((call) => call.path === path),
    /** Takes the place of a service's answer. */
    answer(path: string, reply: Answer): void {
      routes[path] = reply;
    },
    /** What the user's browser does once they agreed: the address that it goes back to. */
    agree(authorizationUrl: string): string {
      const asked = new URL(authorizationUrl).searchParams;
      const code = newToken('code');
      consents.set(code, asked);
      return `${asked.get('redirect_uri')}?${new URLSearchParams({ code, state: asked.get('state')! })}`;
    },
    newToken,
  };
}
