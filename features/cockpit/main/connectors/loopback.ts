// Signing in to an outside service: the user agrees in their own browser, which brings the answer back to
// this computer. Nothing is stored here.

import { createHash, randomBytes } from 'node:crypto';
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { refusal } from '#base/main/ipc/errors.ts';
import type { OAuthFailure } from '#contract/channels/cockpit.ts';
import { openInBrowser } from '#shell/index.ts';
import { exchangeCode, type OAuthProviderSpec, type OAuthTokens } from './tokens.ts';

const AUTH_TIMEOUT = 120_000; // ms
const LAST_WORDS = 500; // ms: the browser has its page by then

type OAuthResult = { ok: true; tokens: OAuthTokens } | { ok: false; error: OAuthFailure };

/** Ends the one that runs; there is never a second one in the whole application. */
let endRunning: (() => void) | undefined;

/** Resolves when the user has answered, or has not for two minutes. Never rejects. */
export async function runLoopbackOAuth(spec: OAuthProviderSpec): Promise<OAuthResult> {
  if (!spec.clientId || !spec.clientSecret) return refusal('missing_client');
  if (endRunning) return refusal('already_in_progress');
  const { promise, resolve } = Promise.withResolvers<OAuthResult>();
  endRunning = () => resolve(refusal('timeout'));
  const timer = setTimeout(endRunning, AUTH_TIMEOUT);
  const server = createServer();
  server.on('error', () => {}); // one that comes later must not end the application
  try {
    server.listen(spec.redirectPort ?? 0, '127.0.0.1');
    await once(server, 'listening');
  } catch {
    clearTimeout(timer);
    endRunning = undefined;
    return refusal('loopback_failed');
  }

  const redirectUri = `http://127.0.0.1:${(server.address() as AddressInfo).port}/callback`;
  const state = randomBytes(16).toString('base64url');
  const verifier = randomBytes(32).toString('base64url');
  let isExchanging = false;
  server.on('request', ({ url = '' }, response) => {
    const called = URL.parse(url, redirectUri);
    if (called?.pathname !== '/callback') return response.writeHead(404).end();
    const answer = readAnswer(called.searchParams, state);
    const headers = { 'content-type': 'text/html; charset=utf-8', connection: 'close' };
    response.writeHead(200, headers).end(callbackPage(answer));
    if (isExchanging) return; // a page that was loaded again: the code works once
    if ('error' in answer) return resolve(refusal(answer.error));
    isExchanging = true;
    clearTimeout(timer);
    exchangeCode(spec, { code: answer.code, redirectUri, verifier }).then(resolve, () =>
      resolve(refusal('exchange_failed')),
    );
  });
  openInBrowser(authorizationUrl(spec, { redirectUri, state, verifier })).catch(() => {
    console.warn('[connectors] aucun navigateur ne s’est ouvert');
  });

  const result = await promise;
  clearTimeout(timer);
  endRunning = undefined;
  server.close();
  // Browsers keep idle connections, which would keep the port.
  setTimeout(() => server.closeAllConnections(), LAST_WORDS).unref();
  return result;
}

/** Before the application ends: no port stays open behind it. */
export function cleanupOAuthLoopback(): void {
  endRunning?.();
}

type Answer = { code: string } | { error: 'access_denied' | 'bad_callback' };

function readAnswer(query: URLSearchParams, state: string): Answer {
  if (query.has('error')) return { error: 'access_denied' };
  const code = query.get('code');
  return code && query.get('state') === state ? { code } : { error: 'bad_callback' };
}

function authorizationUrl(
  { authorizeUrl, clientIdParamName = 'client_id', clientId, scope, ...spec }: OAuthProviderSpec,
  { redirectUri, state, verifier }: { redirectUri: string; state: string; verifier: string },
): string {
  const { extraAuthParams, pkce = 'base64url' } = spec;
  const query = new URLSearchParams({
    [clientIdParamName]: clientId,
    redirect_uri: redirectUri,
    response_type: 'code',
    scope,
    ...extraAuthParams,
    ...(pkce !== 'none' && {
      code_challenge: createHash('sha256').update(verifier).digest(pkce),
      code_challenge_method: 'S256',
    }),
    state,
  });
  return `${authorizeUrl}?${query}`;
}

const CALLBACK_TEXTS = {
  access_denied: 'Autorisation refusée.',
  bad_callback: 'Réponse invalide — réessaie depuis Settings.',
};

/** Nothing of what the address says stands in it. */
function callbackPage(answer: Answer): string {
  const [sign, text] =
    'error' in answer
      ? ['✗', CALLBACK_TEXTS[answer.error]]
      : ['✓', 'Connecté — tu peux fermer cet onglet.'];
  return `<!doctype html>
<html lang="fr">
<meta charset="utf-8">
<title>Orvane</title>
<style>
  :root { color-scheme: light dark; }
  body { display: grid; place-content: center; min-height: 90vh; font: 1rem/1.5 system-ui, sans-serif; text-align: center; }
</style>
<h2>${sign} Orvane</h2>
<p>${text}</p>
</html>
`;
}
