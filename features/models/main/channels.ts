// How pages ask a language model: one answer at once, or word by word.

import { setImmediate } from 'node:timers/promises';
import { recordOf } from '#base/common/records.ts';
import { getDeviceId } from '#base/main/device-id.ts';
import { diagLog } from '#base/main/diag-log.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { announceSettings } from '#base/main/settings/announce.ts';
import { loadSettings, updateSettings } from '#base/main/settings/settings.ts';
import type { Settings } from '#contract/channels/settings.ts';
import type { ShellWindow } from '#shell/types.ts';
import type { LlmCompleteResult, LlmModelName } from '../common/types.ts';
import { readHostedConsent } from './consent.ts';
import { createHostedGate, registerHostedConsentHandlers } from './consent-channels.ts';
import { type AddIdentity, createGateway, type PreparedCall } from './gateway.ts';
import { createHostedClient, ULMAR_PROXY_URL } from './hosted.ts';
import { createSender } from './http.ts';
import { formatIngestDiag } from './ingest-line.ts';
import { createLocalModels } from './local-models.ts';
import { createLocalMeter, type DailyCosts } from './metering.ts';
import { PROVIDER_ENDPOINTS } from './providers.ts';
import { createRunningCalls } from './running-calls.ts';
import { createTransport } from './transport.ts';

/**
 * `addIdentity` puts what is known of the user before the prompts; `costs` keeps what each day cost. Returns the client of the maker's hosted
 * services, which know the user by one account.
 */
/** `settleCosts` is for the end of the run. */
export function registerLlmHandlers(addIdentity: AddIdentity, costs: DailyCosts) {
  const send = createSender();
  const hosted = createHostedClient({
    base: ULMAR_PROXY_URL,
    send,
    deviceId: getDeviceId,
    credential: async () => '', // accounts do not exist yet
  });
  const { meter, settle: settleCosts } = createLocalMeter(costs);
  const gateway = createGateway({
    hosted,
    transport: createTransport(
      PROVIDER_ENDPOINTS,
      hosted,
      send,
      createLocalModels(rememberLocalModel),
    ),
    gate: createHostedGate(),
    loadSettings,
    addIdentity,
    meter,
  });

  const running = createRunningCalls();

  registerHostedConsentHandlers({ proxyEnabled: hosted.enabled });
  handleTyped('llm:streamStart', ({ window }, request) => {
    const id = `s${Date.now()}-${Math.random().toString(36).slice(2, 8).padEnd(6, '0')}`;
    const started = Promise.withResolvers<{ id: string } & LlmModelName>();
    const ended = running.run(window, id, async (signal) => {
      const call = await gateway.prepare(request, { stream: true });
      started.resolve({ id, provider: call.provider, model: call.model });
      await setImmediate(); // the page must know the id before it hears of it
      await streamTo(window, id, call, signal);
    });
    ended.catch(started.reject);
    return started.promise;
  });
  handleTyped('llm:complete', ({ window }, request) =>
    running.run(window, recordOf(request).callId, async (signal) => {
      const call = await gateway.prepare(request, { stream: false });
      return call.run({ onRetry: (notice) => window.push('llm:retry', notice), signal });
    }),
  );
  handleTyped('llm:cancel', ({ window }, id) => ({
    ok: typeof id === 'string' && running.cancel(window, id),
  }));
  handleTyped('llm:ingestDiag', (_event, tally) => {
    const line = formatIngestDiag(tally);
    if (line !== null) diagLog('ingest', line);
    return { ok: line !== null };
  });
  handleTyped('llm:usage', async () => {
    const isAllowed = hosted.enabled && readHostedConsent(await loadSettings()) === 'granted';
    return isAllowed ? hosted.usage() : null;
  });
  return { hosted, settleCosts };
}

/** A stream ends once, whatever happens to it. */
async function streamTo(
  window: ShellWindow,
  id: string,
  call: PreparedCall,
  signal: AbortSignal,
): Promise<void> {
  const startedAt = Date.now();
  const result = await call
    .run({
      onDelta: (delta) => window.push('llm:streamChunk', { id, delta }),
      onRetry: (notice) => window.push('llm:retry', notice),
      signal,
    })
    .catch((error): LlmCompleteResult => {
      console.warn('[orvane] flux interrompu par une erreur interne :', error);
      const { provider, model } = call;
      return {
        ok: false,
        provider,
        model,
        error: 'stream failed',
        latencyMs: Date.now() - startedAt,
      };
    });
  const { text: _text, ...end } = { text: '', ...result };
  window.push('llm:streamEnd', { id, ...end });
}

/** Unless the user has given another address meanwhile. */
async function rememberLocalModel({ url, model }: Required<Settings['qwenLocal']>): Promise<void> {
  try {
    const saved = await updateSettings((settings) =>
      settings.qwenLocal.url === url ? { ...settings, qwenLocal: { url, model } } : settings,
    );
    announceSettings(saved, ['qwenLocal']);
  } catch (error) {
    console.warn('[llm] modèle local non retenu :', error);
  }
}
