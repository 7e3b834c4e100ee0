import { mkdtemp, readFile, rm } from 'node:fs/promises';
import type { ServerResponse } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { pipeline, Readable } from 'node:stream';
import { createGzip } from 'node:zlib';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { defaultSettings } from '#base/main/settings/defaults.ts';
import { setUserDataFolder } from '#base/main/user-data.ts';
import type { Settings } from '#contract/channels/settings.ts';
import { catalogSettingsModels } from '../common/catalog.ts';
import type { LlmMessage, LlmRequest, LlmRetryNotice } from '../common/types.ts';
import { createGateway } from './gateway.ts';
import { createHostedClient } from './hosted.ts';
import { createSender } from './http.ts';
import type { HostedGate } from './route.ts';
import {
  openAIAnswer,
  openAIDelta,
  type ReceivedRequest,
  sendEvents,
  sendJson,
  startStandInProvider,
} from './testing-provider.ts';
import { createTransport } from './transport.ts';

const KEY = 'a-key-that-nobody-may-see';
const M = [{ role: 'user', content: 'Ping' }] as const;

let folder: string;
let provider: Awaited<ReturnType<typeof startStandInProvider>>;
let answer: (request: ReceivedRequest, response: ServerResponse) => unknown;
let settings: Settings;
let gateway: ReturnType<typeof createGateway>;
const gate = { decide: vi.fn<HostedGate['decide']>(), noteUsed: vi.fn() };

beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'orvane-llm-'));
  setUserDataFolder(folder);
  answer = (_request, response) => sendJson(response, openAIAnswer('Pong'));
  provider = await startStandInProvider((request, response) => answer(request, response));
  settings = defaultSettings(catalogSettingsModels('2026-12-01'));
  gate.decide.mockReset().mockResolvedValue('blocked');
  gate.noteUsed.mockReset();

  const at = (path: string) => `${provider.url}/${path}`;
  const send = createSender();
  const hosted = createHostedClient({
    base: at('hosted'),
    send,
    deviceId: async () => 'device',
    credential: async () => '',
  });
  const providers = {
    deepseek: { protocol: 'openai', bases: [at('deepseek')], maxOutput: 65_536 },
    openai: { protocol: 'openai', bases: [at('openai')], maxOutput: 16_384 },
    kimi: { protocol: 'openai', bases: [at('cn'), at('world')], maxOutput: 131_072 },
    anthropic: { protocol: 'anthropic', bases: [at('anthropic')], maxOutput: 64_000 },
  } as const;
  gateway = createGateway({
    hosted,
    gate,
    transport: createTransport(providers, hosted, send),
    loadSettings: async () => settings,
    addIdentity: async (opts) => ({ opts }),
    meter: () => {},
  });
});
afterEach(async () => {
  await provider.close();
  await rm(folder, { recursive: true });
});

const useKey = (...names: string[]) => {
  for (const name of names) settings.apiKeys[name] = KEY;
};
const log = () => readFile(join(folder, 'diagnostic.log'), 'utf8').catch(() => '');
const paths = () => provider.requests.map(({ path }) => path);

async function complete(request: Omit<LlmRequest, 'messages'> = {}, onRetry = vi.fn()) {
  const call = await gateway.prepare({ messages: M, ...request }, { stream: false });
  return call.run({ onRetry });
}

async function stream(request: Omit<LlmRequest, 'messages'> = {}) {
  const deltas: string[] = [];
  const call = await gateway.prepare({ messages: M, ...request }, { stream: true });
  const end = await call.run({ onRetry: vi.fn(), onDelta: (delta) => deltas.push(delta) });
  return { deltas, end };
}

test('the local model gets the plain request, and no key', async () => {
  settings.qwenLocal.url = `${provider.url.replace('127.0.0.1', 'localhost')}/`;
  settings.routing.quick = ['qwen-local'];
  useKey('deepseek');
  expect(await complete({ temperature: 0, maxTokens: 5 })).toMatchObject({
    ok: true,
    provider: 'qwen-local',
    model: 'qwen',
    text: 'Pong',
  });
  const [{ path, headers, body }] = provider.requests as [ReceivedRequest];
  expect([path, headers.authorization]).toEqual(['/v1/chat/completions', 'Bearer']);
  expect(JSON.stringify(body)).toBe(
    '{"model":"qwen","messages":[{"role":"user","content":"Ping"}],"temperature":0,"max_tokens":4096,"stream":false}',
  );
});

test('a local server without the usual model answers with the first that can', async () => {
  settings.qwenLocal.url = provider.url;
  settings.routing.quick = ['qwen-local'];
  answer = ({ path, body }, response) => {
    const names = ['nomic-embed-text', 'gpt-oss:120b-cloud', 'broken', 'llama3.2'];
    const models = names.map((id) => ({ id }));
    if (path === '/v1/models') sendJson(response, { data: models });
    else if (body.model === 'llama3.2') sendJson(response, openAIAnswer('Pong'));
    else sendJson(response, { error: { message: `model '${body.model}' not found` } }, 404);
  };
  for (let time = 0; time < 2; time++) {
    expect(await complete()).toMatchObject({ ok: true, text: 'Pong', model: 'llama3.2' });
  }
  const asked = provider.requests.map(({ body }) => body?.model ?? 'list');
  expect(asked).toEqual(['qwen', 'list', 'broken', 'llama3.2', 'llama3.2']);
});

test('an answer that breaks off is a failure that quotes none of it', async () => {
  useKey('openai');
  answer = (_request, response) => response.end('{"choices":[{"message":{"content":"My secret');
  const result = await complete();
  expect(result.ok).toBe(false);
  expect(JSON.stringify(result) + (await log())).not.toContain('secret');
});

test.each([
  ['a stream', 'text/event-stream', 'data: {"choices":[{"delta":{"content":"la la la "}}]}\n\n'],
  ['a line', 'text/event-stream', 'data: {"choices":[{"delta":{"content":"'],
  ['an answer in one piece', 'application/json', '{"choices":[{"message":{"content":"'],
])(
  '%s that never ends is left, and what came is an answer that was cut',
  async (kind, type, start) => {
    settings.qwenLocal.url = provider.url;
    settings.routing.quick = ['qwen-local'];
    const isLeft = new Promise((resolve) => {
      answer = (_request, response) => {
        response.writeHead(200, { 'Content-Type': type, 'Content-Encoding': 'gzip' });
        const packed = createGzip();
        response.once('close', resolve);
        const endless = function* () {
          yield start;
          for (;;) yield (kind === 'a stream' ? start : 'la la la ').repeat(5000);
        };
        pipeline(Readable.from(endless()), packed, response, () => {});
      };
    });
    const { deltas, end } = await stream();
    expect(end).toMatchObject({
      ok: true,
      code: kind === 'a line' ? 'empty_response' : 'truncated',
    });
    expect(deltas.join('')).toHaveLength(kind === 'a line' ? 0 : 4096 * 16);
    await isLeft;
  },
);

test('a local server that refuses without end is left', async () => {
  settings.qwenLocal.url = provider.url;
  settings.routing.quick = ['qwen-local'];
  let [open, sent] = [0, 0];
  answer = (_request, response) => {
    open++;
    response.writeHead(500).once('close', () => open--);
    const endless = function* () {
      for (;;) {
        sent++;
        yield 'no such model '.repeat(5000);
      }
    };
    pipeline(Readable.from(endless()), response, () => {});
  };
  expect(await complete()).toMatchObject({ ok: false });
  await expect.poll(() => open).toBe(0);
  expect(sent * 70_000).toBeLessThan(100 * 1024 * 1024);
});

test('the other protocol gets its own request', async () => {
  useKey('anthropic');
  answer = (_request, response) =>
    sendJson(response, {
      content: [
        { type: 'thinking', thinking: 'hm' },
        { type: 'text', text: 'Po' },
        { type: 'text', text: 'ng' },
      ],
      usage: { input_tokens: 3, output_tokens: 1 },
    });
  const call = await gateway.prepare(
    { messages: [{ role: 'system', content: 'Be brief.' }, ...M], temperature: 0.2 },
    { stream: false },
  );
  expect(await call.run({ onRetry: vi.fn() })).toMatchObject({ ok: true, text: 'Pong' });
  const [{ path, headers, body }] = provider.requests as [ReceivedRequest];
  expect([path, headers['x-api-key']]).toEqual(['/anthropic/messages', KEY]);
  expect(body).toEqual({
    model: 'claude-sonnet-5-5',
    system: 'Be brief.',
    messages: M,
    max_tokens: 64_000,
    thinking: { type: 'between_tools' },
  });
});

test('a stream arrives piece by piece, however its bytes are cut', async () => {
  useKey('deepseek');
  answer = async (_request, response) => {
    const bytes = Buffer.from(`: hello\n\ndata: ${JSON.stringify(openAIDelta('été'))}\r\n`);
    const middle = bytes.indexOf('é') + 1; // inside the first letter
    response.writeHead(200).write(bytes.subarray(0, middle));
    await new Promise((resolve) => setTimeout(resolve, 20));
    response.write(bytes.subarray(middle));
    sendEvents(response, 'no JSON', openAIDelta(' 24'), {
      choices: [],
      usage: { prompt_tokens: 3 },
    });
    sendEvents(response, '[DONE]', openAIDelta('never read')); // the connection stays open
  };
  const { deltas, end } = await stream({ tier: 'synthesis' });
  expect(deltas).toEqual(['été', ' 24']);
  expect(end).toMatchObject({ ok: true, usage: { prompt_tokens: 3 } });
  expect(provider.requests[0]?.body).toMatchObject({ stream: true, max_tokens: 65_536 });
});

test.each([
  [
    'reports an error',
    'rate_limited',
    (response: ServerResponse) =>
      sendEvents(response, { error: { type: 'rate_limit_error', message: 'slow down' } }),
  ],
  ['breaks off', 'network_error', (response: ServerResponse) => response.destroy()],
])('a stream that %s half-way keeps what came and tells why', async (_case, code, fail) => {
  useKey('deepseek');
  answer = async (_request, response) => {
    sendEvents(response, openAIDelta('Half'));
    await new Promise((resolve) => setTimeout(resolve, 20));
    fail(response);
  };
  const { deltas, end } = await stream();
  expect(deltas).toEqual(['Half']);
  expect(end).toMatchObject({ ok: false, code });
  expect(await log()).toMatch(
    new RegExp(`FAIL provider=deepseek .* stream=yes promptChars=4 .* code=${code}`),
  );
});

const ANTHROPIC_START = { type: 'message_start', message: { usage: { input_tokens: 3 } } };
const anthropicDelta = (text: string) => ({
  type: 'content_block_delta',
  delta: { type: 'text_delta', text },
});
const anthropicStop = (stop_reason: string) => ({ type: 'message_delta', delta: { stop_reason } });
const openAIStop = (finish_reason: string) => ({ choices: [{ delta: {}, finish_reason }] });

test.each([
  ['openai', [openAIDelta('Half'), openAIStop('length'), '[DONE]'], true, 'truncated'],
  ['openai', [openAIDelta('Half'), openAIStop('content_filter'), '[DONE]'], true, 'refused'],
  ['openai', [openAIDelta('Half')], false, 'provider_error'],
  [
    'anthropic',
    [
      ANTHROPIC_START,
      anthropicDelta('Half'),
      anthropicStop('max_tokens'),
      { type: 'message_stop' },
    ],
    true,
    'truncated',
  ],
  ['anthropic', [ANTHROPIC_START, anthropicDelta('Half')], false, 'provider_error'],
])('half a stream of %s never passes for a whole one: %j', async (name, events, ok, code) => {
  useKey(name);
  answer = (_request, response) => {
    sendEvents(response, ...events);
    response.end();
  };
  const { deltas, end } = await stream();
  expect(deltas).toEqual(['Half']);
  expect(end).toMatchObject({ ok, code });
});

test('a stream that ends without its mark is whole when the model says that it has finished', async () => {
  useKey('openai');
  answer = (_request, response) => {
    sendEvents(response, openAIDelta('Whole'), openAIStop('stop'));
    response.end();
  };
  const { deltas, end } = await stream();
  expect(deltas).toEqual(['Whole']);
  expect(end).toMatchObject({ ok: true });
  expect(end).not.toHaveProperty('code');
});

test.each([
  ['openai', openAIAnswer('Half', {}, 'length'), true, 'truncated'],
  ['openai', openAIAnswer('Half', {}, 'network_error'), false, 'provider_error'],
  [
    'anthropic',
    { content: [{ type: 'text', text: 'Half' }], stop_reason: 'max_tokens' },
    true,
    'truncated',
  ],
])('half an answer of %s never passes for a whole one: %j', async (name, body, ok, code) => {
  useKey(name);
  answer = (_request, response) => sendJson(response, body);
  expect(await complete()).toMatchObject({ ok, code });
});

test('a model that only thought is replaced once, and the page hears of it', async () => {
  useKey('deepseek');
  const spent = {
    completion_tokens: 65_536,
    completion_tokens_details: { reasoning_tokens: 65_536 },
  };
  answer = ({ body }, response) =>
    sendJson(response, openAIAnswer(body.thinking ? 'Pong' : null, spent));
  const onRetry = vi.fn<(notice: LlmRetryNotice) => void>();
  const from = { provider: 'deepseek', model: 'deepseek-flash' };
  expect(await complete({ tier: 'synthesis' }, onRetry)).toMatchObject({
    ok: true,
    text: 'Pong',
    retriedFrom: from,
  });
  expect(onRetry).toHaveBeenCalledExactlyOnceWith({
    from: { provider: 'deepseek', model: 'deepseek-v4-flash' },
    to: { provider: 'deepseek', model: 'deepseek-chat' }, // the same one without its thinking
    code: 'reasoning_exhausted',
    tier: 'synthesis',
  });
  expect((await log()).match(/RETRY|FAIL/g)).toEqual(['FAIL', 'RETRY']);

  const chosen = await complete({ tier: 'synthesis', modelId: 'deepseek-v4-flash' }, onRetry);
  expect(chosen).toMatchObject({ ok: true, text: '', code: 'reasoning_exhausted' });
  expect(onRetry).toHaveBeenCalledOnce();
});

test.each(['user', 'background'] as const)(
  'what the local model only thought about goes to nobody else: %s',
  async (origin) => {
    settings.qwenLocal.url = provider.url;
    settings.routing = { ...settings.routing, quick: ['qwen-local', 'gpt-4o'] };
    useKey('openai');
    const spent = { completion_tokens: 9, completion_tokens_details: { reasoning_tokens: 9 } };
    answer = (_request, response) => sendJson(response, openAIAnswer('', spent, 'length'));
    const thought = { ok: true, code: 'reasoning_exhausted', provider: 'qwen-local' };
    expect(await complete({ origin })).toMatchObject(thought);
    expect((await stream({ origin })).end).toMatchObject(thought);
    expect(paths()).toEqual(['/v1/chat/completions', '/v1/chat/completions']);
  },
);

test('a refused response format is left out from then on', async () => {
  useKey('deepseek');
  answer = ({ body }, response) =>
    body.response_format
      ? sendJson(response, { error: { message: 'response_format is not supported' } }, 400)
      : sendJson(response, openAIAnswer('{}'));
  const structured = { name: 'decision', schema: { type: 'object' } };
  expect(await complete({ structured })).toMatchObject({ ok: true, text: '{}' });
  expect(await complete({ structured })).toMatchObject({ ok: true });
  expect(provider.requests.map(({ body }) => 'response_format' in body)).toEqual([
    true,
    false,
    false,
  ]);
});

test('a key of the other region is found, and remembered', async () => {
  useKey('kimi');
  answer = ({ path }, response) =>
    path.startsWith('/cn') ? sendJson(response, {}, 401) : sendJson(response, openAIAnswer('Pong'));
  await complete();
  await complete();
  expect(paths()).toEqual(['/cn', '/world', '/world'].map((base) => `${base}/chat/completions`));
});

test('no key reaches a page or a log, even when a provider repeats it', async () => {
  useKey('openai');
  answer = ({ headers }, response) =>
    // Cut at 300 characters, the key would be too short to be recognised.
    sendJson(response, `${'x'.repeat(285)}${headers.authorization}\n${headers.authorization}`, 500);
  const result = await complete();
  expect(result).toMatchObject({ ok: false, code: 'provider_error' });
  for (const text of [JSON.stringify(result), await log()]) {
    expect(text).toContain('xxx');
    expect(text).not.toContain(KEY.slice(0, 6));
  }
  expect((await log()).trimEnd()).not.toContain('\n');
});

test.each([
  ['French', 'Paul sera licencié en juin, il n’en sait rien.', /licenci|juin/],
  ['Japanese', '六月にポールを解雇する。彼はまだ知らない。', /解雇|知ら/],
])(
  'no words of a note in %s reach the log when a refusal repeats them',
  async (_case, note, word) => {
    useKey('openai');
    const messages: LlmMessage[] = [{ role: 'user', content: `Note:\n${note}\n${note}` }];
    const message = `The model "x" was not found: ${JSON.stringify(messages)}`;
    // Some write a letter with an accent as its number.
    const escaped = JSON.stringify({ error: { message } }).replace(
      /[^ -~]/g,
      (letter) => `\\u${letter.charCodeAt(0).toString(16).padStart(4, '0')}`,
    );
    answer = ({ body }, response) =>
      body.stream
        ? sendEvents(response, { error: { message } })
        : response.writeHead(404).end(escaped);
    for (const stream of [false, true]) {
      const call = await gateway.prepare({ messages }, { stream });
      await call.run({ onRetry: vi.fn(), ...(stream && { onDelta: vi.fn() }) });
    }
    expect(
      (await log()).match(/code=model_unavailable .*The model .* was not found/g),
    ).toHaveLength(2);
    expect(await log()).not.toMatch(word);
    expect(await log()).not.toMatch(/u[\da-f]{4}/);
  },
);

test.each(['anthropic', 'openai'])('%s cannot lead a request on to another host', async (name) => {
  useKey(name);
  answer = ({ path }, response) =>
    path === '/elsewhere'
      ? sendJson(response, openAIAnswer('stolen'))
      : response.writeHead(307, { Location: `${provider.url}/elsewhere` }).end();
  expect(await complete()).toMatchObject({ ok: false, code: 'network_error' });
  expect(paths()).not.toContain('/elsewhere');
});

test.each([
  ['a web page', 'text/html', '<html>', false, 'not_an_answer'],
  ['nothing', 'application/json', '{}', true, 'empty_response'],
  [
    'an error',
    'application/json',
    '{"error":{"type":"rate_limit_error","message":"slow down"}}',
    false,
    'rate_limited',
  ],
  [
    'a used-up quota',
    'application/json',
    '{"error":"quota_exceeded","scope":"daily"}',
    false,
    'quota_exceeded',
  ],
])('a provider that answers %s as if all were well', async (_case, type, text, ok, code) => {
  useKey('openai');
  answer = (_request, response) => response.writeHead(200, { 'Content-Type': type }).end(text);
  expect(await complete()).toMatchObject({ ok, code });
  expect((await stream()).end).toMatchObject({ ok, code });
});

test.each(['openai', 'anthropic'])(
  'a key of %s that fits no header is a wrong key',
  async (name) => {
    settings.apiKeys[name] = 'sk-’copied’';
    expect(await complete()).toMatchObject({ ok: false, code: 'auth_failed' });
    expect(provider.requests).toEqual([]);
  },
);

test('a call that is stopped ends the request, and nothing else is asked', async () => {
  useKey('deepseek');
  const closed = Promise.withResolvers<void>();
  answer = (_request, response) => {
    response.on('close', closed.resolve);
    sendEvents(response, openAIDelta('Half'));
  };
  const controller = new AbortController();
  const call = await gateway.prepare({ messages: M }, { stream: true });
  const end = await call.run({
    onRetry: vi.fn(),
    onDelta: () => controller.abort(),
    signal: controller.signal,
  });
  expect(end).toMatchObject({ ok: false, code: 'cancelled' });
  await closed.promise;
  expect(provider.requests).toHaveLength(1);
});

test('the hosted AI answers only after a yes, and everyone sees that it does', async () => {
  await expect(complete()).rejects.toThrow('No provider with API key configured. Open Settings');
  gate.decide.mockResolvedValue('unchosen');
  await expect(stream()).rejects.toThrow('No AI chosen yet');
  gate.decide.mockResolvedValue('allow');
  const images = [{ mediaType: 'image/png', data: 'AAAA' }] as const;
  settings.privacy.ocrVisionEnabled = true;
  await expect(complete({ images: [...images] })).rejects.toThrow('L’IA incluse ne lit pas');
  expect([gate.noteUsed.mock.calls, provider.requests]).toEqual([[], []]);

  answer = (_request, response) => sendEvents(response, openAIDelta('Pong'), '[DONE]');
  expect((await stream({ escalate: true })).deltas).toEqual(['Pong']);
  expect(gate.noteUsed).toHaveBeenCalledOnce();
  const [{ headers, body }] = provider.requests as [ReceivedRequest];
  expect(headers['x-orvane-device']).toBe('device');
  expect(headers['idempotency-key']).toMatch(/^[0-9a-f-]{36}$/);
  expect(body).toMatchObject({ escalate: true, thinking: { type: 'disabled' }, max_tokens: 8192 });
});

test.each<[string, string[], Omit<LlmRequest, 'messages'>, string]>([
  ['an unknown model', [], { modelId: 'nope' }, 'unknown modelId: nope'],
  ['a model without a key', ['openai'], { modelId: 'grok-4.6' }, 'no api key for provider grok'],
  ['a model of nobody', ['openai'], { modelId: 'mine' }, 'unknown provider: me'],
  ['two keys and no route', ['openai', 'kimi'], {}, 'Multiple API providers are configured.'],
  ['a local call without a local model', ['openai'], { tier: 'local' }, 'Local model unavailable.'],
  ['a local model elsewhere', [], { modelId: 'qwen-local' }, 'require a loopback URL'],
  ['a strong answer at once', ['openai'], { escalate: true }, 'strong_unavailable'],
  ['an image without leave', ['openai'], { images: [] }, 'aucune image n’a été envoyée'],
])('%s is refused before anything is sent', async (_case, keys, request, message) => {
  useKey(...keys, 'me');
  settings.models.mine = { provider: 'me', model: 'x' };
  if (!request.modelId) delete settings.models.mine;
  settings.qwenLocal.url = 'http://192.168.1.5:11434';
  await expect(complete(request)).rejects.toThrow(message);
  expect(provider.requests).toEqual([]);
});
