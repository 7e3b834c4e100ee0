// Which model may work in the background, and how it is asked.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { Settings } from '#contract/channels/settings.ts';
import { isProviderConfigured } from '#features/models/common/configured.ts';
import { API_KEY_PROVIDERS } from '#features/models/common/labels.ts';
import { LOCAL_PROVIDER } from '#features/models/common/profiles.ts';
import { LlmError } from '#features/models/page/client.ts';
import { readBudgetUsage, recordLlmUsage } from '#features/models/page/token-budget.ts';
import type { AskModel } from './builder.ts';

/** `byok`: a key or a local model of the user's own; `hosted`: the maker's AI, which they agreed to. */
export type FicheAiMode = 'none' | 'byok' | 'hosted';

export async function resolveFicheAiMode(): Promise<FicheAiMode> {
  const { settings, hostedAi } = getOrvane() ?? {};
  const known = await settings?.read?.().catch(() => undefined);
  const limit = known?.budget.monthlyTokenLimit ?? 0;
  if (limit > 0 && readBudgetUsage().total >= limit) return 'none';
  if (known && hasConfiguredAi(known)) return 'byok';
  const state = await hostedAi?.getState?.().catch(() => undefined);
  return state?.consent === 'granted' ? 'hosted' : 'none';
}

function hasConfiguredAi(settings: Settings): boolean {
  return API_KEY_PROVIDERS.some(({ id, local }) =>
    isProviderConfigured(settings, local ? LOCAL_PROVIDER : id),
  );
}

/** Undefined where no model can be called. */
export function backgroundModel(): AskModel | undefined {
  const complete = getOrvane()?.llm?.complete;
  if (!complete) return undefined;
  return async ({ system, user }) => {
    const result = await complete({
      tier: 'quick',
      origin: 'background',
      temperature: 0.1,
      messages: [
        { role: 'system', content: system },
        { role: 'user', content: user },
      ],
    });
    if (!result.ok) throw new LlmError(result);
    recordLlmUsage(result, 'quick');
    if (result.text === '') throw new LlmError({ code: 'empty_response' });
    return result.text;
  };
}
