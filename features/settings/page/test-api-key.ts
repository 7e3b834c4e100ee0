// Tries a provider's key, or one's own server, with one word, and tells in a line how that went.

import { translate } from '#base/page/i18n.ts';
import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { SettingsPatch } from '#contract/channels/settings.ts';
import {
  firstModelForProvider,
  modelLabel,
  modelRetirement,
} from '#features/models/common/labels.ts';
import { localModelEndpoint } from '#features/models/common/local-endpoint.ts';
import { LOCAL_PROVIDER } from '#features/models/common/profiles.ts';
import { llmFailureMessage } from '#features/models/page/client.ts';
import { recordLlmUsage } from '#features/models/page/token-budget.ts';

export interface TestedModel {
  ok: boolean;
  text: string;
}

/** Stores the key first: the marker of a stored one leaves it as it is. */
export function testApiKey(provider: string, key: string): Promise<TestedModel> {
  return testProvider(provider, { apiKeys: { [provider]: key } });
}

export async function testLocalModel(url: string): Promise<TestedModel> {
  try {
    localModelEndpoint(url);
  } catch {
    return { ok: false, text: translate('settings.keys.notLocal') };
  }
  return testProvider(LOCAL_PROVIDER, { qwenLocal: { url } });
}

async function testProvider(provider: string, access: SettingsPatch): Promise<TestedModel> {
  try {
    const { settings, llm } = getOrvane() ?? {};
    const saved = await settings?.write?.(access);
    const id = saved && firstModelForProvider(saved, provider);
    if (!id) return { ok: false, text: translate('settings.keys.noModel') };
    const result = await llm?.complete?.({
      origin: 'user',
      modelId: id,
      messages: [{ role: 'user', content: 'pong' }],
      temperature: 0,
      maxTokens: 8,
    });
    // A server of one's own may have another model than the usual one.
    const isLocal = provider === LOCAL_PROVIDER && result?.model;
    const model = isLocal ? result.model : modelLabel(saved, id);
    if (!result?.ok) {
      if (result?.code === 'model_unavailable' && provider !== LOCAL_PROVIDER) {
        const named = { model: result.model || model };
        return { ok: false, text: translate('settings.keys.testUnavailable', named) };
      }
      const cause = llmFailureMessage(result).slice(0, 160);
      return { ok: false, text: translate('settings.keys.testFail', { model, cause }) };
    }
    recordLlmUsage(result);
    const date = modelRetirement(saved, id, '')?.date;
    const values = { model, ms: result.latencyMs };
    return {
      ok: true,
      text: date
        ? translate('settings.keys.testRetiring', { ...values, date })
        : translate('settings.keys.testOk', values),
    };
  } catch (error) {
    return { ok: false, text: `✗ ${ipcErrorMessage(error)}` };
  }
}
