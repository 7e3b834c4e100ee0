import type { ServerResponse } from 'node:http';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { createHostedClient, SESSION_TOKEN_PREFIX } from './hosted.ts';
import { createSender } from './http.ts';
import { type ReceivedRequest, sendJson, startStandInProvider } from './testing-provider.ts';

const HOUR = 3_600_000;

let service: Awaited<ReturnType<typeof startStandInProvider>>;
let answer: (request: ReceivedRequest, response: ServerResponse) => unknown;
let now: number;
let lifetime: number;
beforeEach(async () => {
  now = Date.parse('2026-12-01T12:00:00Z');
  lifetime = HOUR;
  let tokens = 0;
  answer = (_request, response) => sendJson(response, {});
  service = await startStandInProvider((request, response) => {
    if (request.path !== '/billing/session') return answer(request, response);
    const expiresAt = new Date(now + lifetime).toISOString();
    return sendJson(response, { token: `${SESSION_TOKEN_PREFIX}${++tokens}`, expiresAt });
  });
});
afterEach(() => service.close());

function openClient(credential = ' account ') {
  return createHostedClient({
    base: service.url,
    send: createSender(),
    deviceId: async () => 'device',
    credential: async () => credential,
    now: () => now,
  });
}
const exchanges = () => service.requests.filter(({ path }) => path === '/billing/session').length;

test('one exchange serves the calls of the next half minute', async () => {
  const client = openClient();
  const [first, second] = await Promise.all([client.auth(), client.auth()]);
  expect(first).toEqual({ bearer: 'os1.1', deviceId: 'device', credential: 'account' });
  expect(second).toEqual(first);
  now += 29_000;
  expect((await client.auth()).bearer).toBe('os1.1');
  now += 2000;
  expect((await client.auth()).bearer).toBe('os1.2');
  expect(exchanges()).toBe(2);
});

test('a token that is no longer taken is renewed once, for the same request', async () => {
  const client = openClient();
  answer = ({ headers }, response) =>
    sendJson(response, {}, headers.authorization === 'Bearer os1.2' ? 200 : 401);
  const response = await client.request('/chat', { method: 'POST' }, await client.auth());
  expect(response.status).toBe(200);
  const sent = service.requests.filter(({ path }) => path === '/chat');
  expect(sent).toHaveLength(2);
  expect(sent[0]?.headers['idempotency-key']).toBe(sent[1]?.headers['idempotency-key']);
});

test('without an account nothing is exchanged, nor tried again', async () => {
  const client = openClient('');
  answer = (_request, response) => sendJson(response, {}, 401);
  const response = await client.request('/chat', { method: 'POST' }, await client.auth());
  expect(response.status).toBe(401);
  expect(service.requests).toHaveLength(1);
  expect(service.requests[0]?.headers.authorization).toBe('Bearer');
});

test('what is left is told only by a whole answer', async () => {
  const quota = { used: 1, limit: 2, remaining: 1, resetAt: '2026-12-02T00:00:00Z' };
  const snapshot = { tier: 'free', ...quota, daily: quota, global: quota };
  answer = (_request, response) => sendJson(response, snapshot);
  expect(await openClient('').usage()).toEqual(snapshot);
  answer = (_request, response) => sendJson(response, { ...snapshot, global: { used: 1 } });
  expect(await openClient('').usage()).toBeNull();
  answer = (_request, response) => response.destroy();
  expect(await openClient('').usage()).toBeNull();
});
