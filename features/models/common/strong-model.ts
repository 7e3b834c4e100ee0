// The strong model that may be asked when the usual one has failed.

import type { Settings } from '#contract/channels/settings.ts';
import { isProviderConfigured } from './configured.ts';
import { HOSTED_PROVIDER, LOCAL_PROVIDER, modelProfile } from './profiles.ts';
import { pickModelFrom } from './routing.ts';
import type { LlmModelName } from './types.ts';

export interface StrongModel extends LlmModelName {
  id: string;
  /** Dollars for a million tokens. */
  inPer1M: number;
  outPer1M: number;
}

const WITHOUT_PRICE = [HOSTED_PROVIDER, LOCAL_PROVIDER];

/** The first one of the user's route for reasoning that has a key and a price; null for none. */
export function pickEscalationModel(
  settings: Pick<Settings, 'apiKeys' | 'qwenLocal' | 'models' | 'routing'>,
  current: LlmModelName | null,
): StrongModel | null {
  // What was meant for this machine stays on it.
  if (pickModelFrom(settings, 'synthesis')?.provider === LOCAL_PROVIDER) return null;
  for (const id of settings.routing.reasoning ?? []) {
    const entry = Object.hasOwn(settings.models, id) ? settings.models[id] : undefined;
    if (!entry || entry.status === 'retired') continue;
    const { provider, model, priceInPer1M: inPer1M, priceOutPer1M: outPer1M } = entry;
    const isCurrent = current?.provider === provider && current.model === model;
    if (isCurrent || WITHOUT_PRICE.includes(provider)) continue;
    if (modelProfile(provider, model).size !== 'strong') continue;
    if (!isProviderConfigured(settings, provider)) continue;
    if (typeof inPer1M !== 'number' || typeof outPer1M !== 'number') continue;
    return { id, provider, model, inPer1M, outPer1M };
  }
  return null;
}
