// Which models each kind of call may use, as the settings offer and change it.

import type { Settings } from '#contract/channels/settings.ts';
import { API_KEY_PROVIDERS, localModelUrl } from '#features/models/common/labels.ts';
import { LOCAL_PROVIDER, writesArtifacts } from '#features/models/common/routing.ts';
import type { LlmTier } from '#features/models/common/types.ts';

/** In display order. */
export const ROUTING_TIERS = [
  'quick',
  'synthesis',
  'artifact',
  'reasoning',
  'vision',
  'local',
] as const satisfies readonly LlmTier[];

type Configured = Pick<Settings, 'apiKeys' | 'qwenLocal' | 'models'>;

export function isProviderConfigured({ apiKeys, qwenLocal }: Configured, id: string): boolean {
  if (id === LOCAL_PROVIDER) return localModelUrl({ qwenLocal }) !== '';
  return Boolean(apiKeys[id]?.trim());
}

/** The providers that can be called, in the order of the catalogue. */
export function providersWithKeys(settings: Configured): string[] {
  const providers = new Set(Object.values(settings.models).map(({ provider }) => provider));
  return [...providers].filter((provider) => isProviderConfigured(settings, provider));
}

/** The ids that may be added to the tier's chain. */
export function routingCandidates(settings: Configured, tier: LlmTier): string[] {
  return Object.entries(settings.models)
    .filter(([, entry]) => {
      if (!isProviderConfigured(settings, entry.provider)) return false;
      if (tier === 'local') return entry.provider === LOCAL_PROVIDER;
      if (tier === 'vision') return entry.vision === true;
      return tier !== 'artifact' || writesArtifacts(entry);
    })
    .map(([id]) => id);
}

export function providerDisplayName(id: string): string {
  const entry = API_KEY_PROVIDERS.find((known) =>
    known.local ? id === LOCAL_PROVIDER : id === known.id,
  );
  return entry?.label ?? id;
}
