// The maker's hosted AI: who asks, and how much is left to ask.

import { randomUUID } from 'node:crypto';
import { parseJson } from '#base/common/parse-json.ts';
import { recordOf } from '#base/common/records.ts';
import type { HostedUsageSnapshot } from '../common/types.ts';
import { readWhole, type SendRequest } from './http.ts';

/** Empty: there is no hosted AI. Unless one is named, the address is one that never resolves. */
export const ULMAR_PROXY_URL = (
  process.env.ULMAR_PROXY_URL ?? 'https://hosted-ai.orvane.invalid/v1'
).trim();

export const HOSTED_MODEL = 'deepseek-v4-flash';

/** What every session token begins with. */
export const SESSION_TOKEN_PREFIX = 'os1.';

const TIMEOUT_MS = 8000;
const SESSION_MS = 60_000;
const SESSION_MARGIN_MS = 30_000;

/** Who asks, for the length of one call. */
export interface HostedAuth {
  /** A session token; empty for a user without an account. */
  bearer: string;
  deviceId: string;
  /** The account's credential behind the token. */
  credential?: string;
}

export interface HostedClientOptions {
  base: string;
  send: SendRequest;
  deviceId(): Promise<string>;
  /** Empty for a user without an account. */
  credential(): Promise<string>;
  now?(): number;
}

export type HostedClient = ReturnType<typeof createHostedClient>;

export function createHostedClient({
  base,
  send,
  deviceId,
  credential,
  now = Date.now,
}: HostedClientOptions) {
  let session: { key: string; token: string; expiresAt: number } | undefined;
  let pending: { key: string; token: Promise<string> } | undefined;

  /** Calls that start together share one exchange; `force` asks for a new token all the same. */
  async function sessionToken(id: string, account: string, force = false): Promise<string> {
    const key = `${id}\n${account}`;
    if (!force && session?.key === key && session.expiresAt - now() > SESSION_MARGIN_MS) {
      return session.token;
    }
    if (!force && pending?.key === key) return pending.token;
    const exchange = { key, token: exchangeCredential(id, account) };
    pending = exchange;
    try {
      return await exchange.token;
    } finally {
      if (pending === exchange) pending = undefined;
    }
  }

  async function exchangeCredential(id: string, account: string): Promise<string> {
    const response = await send(`${base}/billing/session`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', 'X-Orvane-Device': id },
      body: JSON.stringify({ key: account }),
      signal: AbortSignal.timeout(TIMEOUT_MS),
    });
    const { token, expiresAt } = recordOf(await readJson(response));
    if (!response.ok) {
      throw new Error(
        'Orvane AI unavailable. Your notes remain accessible. Add a BYOK key in Settings → API keys.',
      );
    }
    const end = typeof expiresAt === 'string' ? Date.parse(expiresAt) : Number.NaN;
    if (typeof token !== 'string' || !token.startsWith(SESSION_TOKEN_PREFIX) || Number.isNaN(end)) {
      throw new Error('Invalid billing session');
    }
    session = { key: `${id}\n${account}`, token, expiresAt: Math.min(end, now() + SESSION_MS) };
    return token;
  }

  /** `force` asks for a new token: the last one was refused. */
  async function auth(force = false): Promise<HostedAuth> {
    const [id, account] = await Promise.all([deviceId(), credential()]);
    if (account.trim() === '') return { bearer: '', deviceId: id };
    const known = account.trim();
    return { bearer: await sessionToken(id, known, force), deviceId: id, credential: known };
  }

  /** Sends as `who`. A token that is no longer taken is renewed once, in `who` as well. */
  async function request(path: string, init: RequestInit, who: HostedAuth): Promise<Response> {
    const once = init.method === 'POST' ? { 'Idempotency-Key': randomUUID() } : {};
    const ask = () =>
      send(base + path, {
        ...init,
        headers: {
          ...(init.headers as Record<string, string>),
          ...once,
          Authorization: `Bearer ${who.bearer}`,
          'X-Orvane-Device': who.deviceId,
        },
      });
    const response = await ask();
    if (response.status !== 401 || who.credential === undefined) return response;
    void response.body?.cancel();
    session = undefined;
    who.bearer = await sessionToken(who.deviceId, who.credential, true);
    return ask();
  }

  /** Null whenever the service does not tell. */
  async function usage(): Promise<HostedUsageSnapshot | null> {
    try {
      const signal = AbortSignal.timeout(TIMEOUT_MS);
      const response = await request('/usage', { signal }, await auth());
      const snapshot: unknown = response.ok ? await readJson(response) : undefined;
      return isUsageSnapshot(snapshot) ? snapshot : null;
    } catch {
      return null;
    }
  }

  return { enabled: base !== '', auth, request, usage };
}

async function readJson({ body }: Response): Promise<unknown> {
  return parseJson((await readWhole(body)).text);
}

function isUsageSnapshot(value: unknown): value is HostedUsageSnapshot {
  const { tier, daily, global } = recordOf(value);
  return typeof tier === 'string' && [value, daily, global].every(isQuota);
}

function isQuota(value: unknown): boolean {
  const { used, limit, remaining, resetAt } = recordOf(value);
  return (
    [used, limit, remaining].every((count) => typeof count === 'number') &&
    typeof resetAt === 'string'
  );
}
