import { readFile } from 'node:fs/promises';
import type { ServerResponse } from 'node:http';
import { join } from 'node:path';
import { setTimeout as delay } from 'node:timers/promises';
import { expect, onTestFinished, test } from 'vitest';
import type { LlmMessage, LlmStreamEnd } from '#features/models/common/types.ts';
import {
  openAIAnswer,
  openAIDelta,
  type ReceivedRequest,
  sendEvents,
  sendJson,
  startStandInProvider,
} from '#features/models/main/testing-provider.ts';
import { launchOrvane, until } from './launch.ts';

const M: LlmMessage[] = [{ role: 'user', content: 'Ping' }];

/** Orvane beside a server that stands in for the local model and for the hosted AI. */
async function launch(answer: (request: ReceivedRequest, response: ServerResponse) => unknown) {
  const provider = await startStandInProvider(answer);
  onTestFinished(provider.close);
  const app = await launchOrvane({
    settings: { legal: undefined, general: { uiLanguage: 'en' } }, // nothing runs behind the terms
    env: { ULMAR_PROXY_URL: `${provider.url}/v1` },
  });
  onTestFinished(app.close);
  return { ...app, provider };
}

test('a local model answers without a key', async () => {
  const { ask, provider } = await launch((_request, response) =>
    sendJson(response, openAIAnswer('Pong', { prompt_tokens: 3, completion_tokens: 1 })),
  );
  const url = `${provider.url.replace('127.0.0.1', 'localhost')}/`;
  await ask(
    (orvane, url) =>
      orvane.settings.write({ qwenLocal: { url }, routing: { quick: ['qwen-local'] } }),
    url,
  );
  const result = await ask(
    (orvane, messages) =>
      orvane.llm.complete({ origin: 'user', messages, temperature: 0, maxTokens: 5 }),
    M,
  );
  expect(result).toMatchObject({ ok: true, provider: 'qwen-local', model: 'qwen', text: 'Pong' });
  expect(result.code).toBeUndefined();
  expect(provider.requests).toHaveLength(1);
  const { method, path, headers, body } = provider.requests[0]!;
  expect([method, path, headers.authorization]).toEqual(['POST', '/v1/chat/completions', 'Bearer']);
  expect(JSON.stringify(body)).toBe(
    '{"model":"qwen","messages":[{"role":"user","content":"Ping"}],"temperature":0,"max_tokens":4096,"stream":false}',
  );
});

test('what is local stays local, whatever else is allowed', async () => {
  const { ask, provider } = await launch((_request, response) => response.end());
  await ask(async (orvane) => {
    await orvane.hostedAi.setConsent('granted');
    await orvane.settings.write({
      qwenLocal: { url: 'http://192.168.1.5:11434' },
      routing: { quick: ['qwen-local'], local: [] },
    });
  });
  await expect(ask((orvane, messages) => orvane.llm.complete({ messages }), M)).rejects.toThrow(
    'Local models require a loopback URL (localhost, 127.0.0.1 or ::1). No data was sent.',
  );
  await expect(
    ask((orvane, messages) => orvane.llm.complete({ tier: 'local', messages }), M),
  ).rejects.toThrow(
    'Local model unavailable. Configure a local model in Settings → Routing. No data was sent.',
  );
  expect(provider.requests).toEqual([]);
});

test('the shipped catalogue wins over what a page writes', async () => {
  const { ask } = await launch((_request, response) => response.end());
  const { models } = await ask((orvane) =>
    orvane.settings.write({
      models: {
        'claude-sonnet': { provider: 'anthropic', model: 'old' },
        mine: { provider: 'openai', model: 'gpt-test' },
      },
    }),
  );
  expect(models['claude-sonnet']?.model).toBe('claude-sonnet-5-5');
  expect(models['claude-haiku-5-5']).toMatchObject({ priceInPer1M: 0.1, priceOutPer1M: 0.5 });
  expect(Object.keys(models).slice(-2)).toEqual(['qwen-local', 'mine']);
  const choose = (modelId: string) =>
    ask((orvane, request) => orvane.llm.complete(request), { modelId, messages: M });
  await expect(choose('mine')).rejects.toThrow('no api key for provider openai');
  await expect(choose('nope')).rejects.toThrow('unknown modelId: nope');
});

test('the hosted AI waits for a yes, then its words reach the page as they come', async () => {
  const sentAt: number[] = [];
  const { ask, folders, provider } = await launch(async (_request, response) => {
    for (let at = 0; at < 100; at++) {
      sentAt.push(Date.now());
      sendEvents(response, openAIDelta(`${at} `));
      await delay(5);
    }
    sendEvents(response, '[DONE]');
  });
  const stream = () =>
    ask(async (orvane, messages) => {
      const chunks: { id: string; delta: string; at: number }[] = [];
      orvane.llm.onStreamChunk((chunk) => chunks.push({ ...chunk, at: Date.now() }));
      const ended = Promise.withResolvers<unknown>();
      orvane.llm.onStreamEnd(ended.resolve);
      const { id } = await orvane.llm.streamStart({ messages, tier: 'synthesis' });
      return { id, end: await ended.promise, chunks };
    }, M);

  await expect(stream()).rejects.toThrow('No AI chosen yet');
  expect(provider.requests).toEqual([]);
  const state = await ask((orvane) => orvane.hostedAi.setConsent('granted'));
  expect(state).toMatchObject({ consent: 'granted', active: true });

  const { id, end, chunks } = await stream();
  expect(end).toMatchObject({ id, ok: true, provider: 'ulmar-hosted' });
  expect(chunks.map(({ delta }) => delta).join('')).toBe(
    Array.from(Array(100).keys(), (at) => `${at} `).join(''),
  );
  expect(new Set(chunks.map((chunk) => chunk.id))).toEqual(new Set([id]));
  const delays = chunks.map(({ at }, index) => at - sentAt[index]!).sort((a, b) => a - b);
  expect(delays[50]).toBeLessThan(50); // 1 ms or 2, with nothing else running
  expect(await readFile(join(folders.data, 'diagnostic.log'), 'utf8')).toContain(
    'consent: granted',
  );
});

test('a model stops when it is told to, and when the page that asked is gone', async () => {
  let closed = 0;
  const { ask, page, provider } = await launch((_request, response) => {
    response.on('close', () => void closed++);
    sendEvents(response, openAIDelta('Once')); // and never an end
  });
  await ask((orvane) => orvane.hostedAi.setConsent('granted'));

  const ended = await ask(async (orvane, messages) => {
    const end = Promise.withResolvers<LlmStreamEnd>();
    orvane.llm.onStreamEnd(end.resolve);
    orvane.llm.onStreamChunk(({ id }) => void orvane.llm.cancel(id));
    await orvane.llm.streamStart({ messages });
    return end.promise;
  }, M);
  expect(ended).toMatchObject({ ok: false, code: 'cancelled' });

  const answer = ask((orvane, messages) => orvane.llm.complete({ messages, callId: 'turn' }), M);
  await until(() => provider.requests.length === 2);
  expect(await ask((orvane) => orvane.llm.cancel('turn'))).toEqual({ ok: true });
  expect(await answer).toMatchObject({ ok: false, code: 'cancelled' });
  expect(await ask((orvane) => orvane.llm.cancel('turn'))).toEqual({ ok: false });

  await ask((orvane, messages) => void orvane.llm.complete({ messages }), M);
  await until(() => provider.requests.length === 3);
  await page.reload();
  await until(() => closed === 3);
});
