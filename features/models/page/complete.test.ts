import { afterEach, expect, test, vi } from 'vitest';
import type { LlmRequest } from '../common/types.ts';
import { createModelChooser } from './chooser.ts';
import { LlmError, llmFailureMessage } from './client.ts';
import { completeQuick, streamSynthesis } from './complete.ts';

afterEach(() => {
  globalThis.orvane = undefined;
});

const ANSWERED = { ok: true, provider: 'qwen-local', model: 'qwen', latencyMs: 1 } as const;

test('a short decision says who took it, and its parts stay apart', async () => {
  const complete = vi.fn(async (_request: LlmRequest) => ({ ...ANSWERED, text: ' vault\n' }));
  globalThis.orvane = { llm: { complete } };
  const structured = { name: 'kivo_decision', schema: {} };
  const asked = { system: ['a', 'b'], user: 'q', structured, allowReasoning: true };
  expect(await completeQuick(asked)).toEqual({ ...ANSWERED, text: 'vault' });
  expect(complete.mock.lastCall?.[0]).toEqual({
    origin: 'user',
    tier: 'quick',
    temperature: 0,
    messages: [
      { role: 'system', content: 'a' },
      { role: 'system', content: 'b' },
      { role: 'user', content: 'q' },
    ],
    structured,
    allowReasoning: true,
    callId: expect.any(String),
  });
});

test('a refused call keeps its code, whichever way it failed', async () => {
  const quota = {
    ...ANSWERED,
    ok: false,
    error: 'no',
    code: 'quota_exceeded',
    scope: 'daily',
  } as const;
  const ask = () => completeQuick({ system: 's', user: 'q' });
  const failure = (facts: object) => expect.objectContaining({ name: 'LlmError', ...facts });
  await expect(ask()).rejects.toEqual(failure({ code: 'bridge_unavailable' }));
  globalThis.orvane = { llm: { complete: async () => quota } };
  await expect(ask()).rejects.toEqual(failure({ code: 'quota_exceeded', scope: 'daily' }));
  const nobody = "Error invoking remote method 'llm:complete': Error: No AI chosen yet";
  globalThis.orvane = { llm: { complete: () => Promise.reject(new Error(nobody)) } };
  await expect(ask()).rejects.toEqual(failure({ code: 'no_ai_choice' }));
});

test('whoever stops a turn stops the model', async () => {
  const running = new Map<string, (end: { ok: false } & Omit<typeof ANSWERED, 'ok'>) => void>();
  globalThis.orvane = {
    llm: {
      complete: ({ callId }) =>
        new Promise((resolve) => {
          running.set(callId!, (end) => resolve({ ...end, error: 'cancelled', code: 'cancelled' }));
        }),
      async cancel(id) {
        running.get(id)?.({ ...ANSWERED, ok: false });
        return { ok: running.delete(id) };
      },
    },
  };
  const turn = new AbortController();
  const decision = completeQuick({ system: 's', user: 'q', signal: turn.signal });
  turn.abort();
  await expect(decision).rejects.toBeInstanceOf(LlmError);
  expect(running.size).toBe(0);
});

test('an answer comes word by word, and tells when it was cut', async () => {
  const listeners = { chunk: (_: { id: string; delta: string }) => {}, end: (_: never) => {} };
  globalThis.orvane = {
    llm: {
      onStreamChunk(listener) {
        listeners.chunk = listener;
        return () => {};
      },
      onStreamEnd(listener) {
        listeners.end = listener;
        return () => {};
      },
      async streamStart({ temperature, escalate }) {
        expect([temperature, escalate]).toEqual([0.3, true]);
        for (const delta of ['Un ', 'deux ']) listeners.chunk({ id: 's', delta });
        listeners.end({ ...ANSWERED, id: 's', code: 'truncated' } as never);
        return { id: 's', provider: 'qwen-local', model: 'qwen' };
      },
    },
  };
  const heard: string[] = [];
  const asked = { system: 's', user: 'q', escalate: true };
  const answer = await streamSynthesis(asked, { onDelta: (delta) => heard.push(delta) });
  expect(answer).toEqual({ ...ANSWERED, text: 'Un deux ', code: 'truncated' });
  expect(heard).toEqual(['Un ', 'deux ']);
});

test('people choose among the providers that they can call', async () => {
  const models = {
    gone: { provider: 'openai', model: 'gpt' },
    local: { provider: 'qwen-local', model: 'qwen' },
    claude: { provider: 'anthropic', model: 'claude-x' },
  };
  const write = vi.fn();
  const settings = {
    models,
    qwenLocal: { url: ' http://localhost:1 ' },
    apiKeys: { anthropic: 'set' },
    routing: { synthesis: ['retired', 'claude'] },
  };
  globalThis.orvane = { settings: { read: async () => settings as never, write } };
  const chooser = createModelChooser({ openSettings() {} });
  expect(await chooser.current()).toEqual({ label: 'claude-x', provider: 'anthropic' });
  expect(await chooser.providers()).toEqual([
    { id: 'qwen-local', label: 'Ollama' },
    { id: 'anthropic', label: 'Claude (Anthropic)' },
  ]);
  expect(await chooser.choose('openai')).toBe(false);
  expect(write).not.toHaveBeenCalled();
  expect(await chooser.choose('qwen-local')).toBe(true);
  expect(write.mock.lastCall?.[0]).toMatchObject({ routing: { synthesis: ['local'] } });
});

test.each([
  ['deepseek', 'network_error', 'The provider can’t be reached. Check your connection.'],
  [
    'qwen-local',
    'network_error',
    'Your local model does not answer. Start its server, then try again.',
  ],
  ['qwen-local', 'model_unavailable', 'No model of your local server can answer.'],
  ['qwen-local', 'rate_limited', 'Too many requests at once.'],
])('who asked %s in vain reads what helps there: %s', (provider, code, told) => {
  const failure = new LlmError({ provider, model: 'qwen', code, error: 'fetch failed' });
  expect(llmFailureMessage(failure, 'en')).toContain(told);
});

test('without a key, one sentence in the language of the user is enough', () => {
  const error = 'No provider with API key configured. Open Settings (Ctrl+,) to add one.';
  const told = llmFailureMessage({ code: 'no_api_key', error }, 'fr');
  expect(told).toBe('Aucune clé API n’est configurée. Ajoute-la dans les réglages.');
});

test.each([
  [
    'Multiple API providers are configured. Choose one in Settings → Routing.',
    'Tienes claves de varios proveedores.',
  ],
  [
    'Local models require a loopback URL (localhost, 127.0.0.1 or ::1). No data was sent.',
    'Ningún modelo local está listo.',
  ],
  [
    'Le modèle gpt-x n’est pas déclaré capable de lire une image. Aucune image n’a été envoyée.',
    'No consta que el modelo gpt-x lea imágenes.',
  ],
])(
  'what is refused before it is sent is told in the language of the user: %s',
  async (said, told) => {
    const refused = new Error(`Error invoking remote method 'llm:complete': Error: ${said}`);
    globalThis.orvane = { llm: { complete: () => Promise.reject(refused) } };
    const error = await completeQuick({ system: '', user: 'q' }).catch((error: LlmError) => error);
    expect(llmFailureMessage(error as LlmError, 'es')).toContain(told);
  },
);
