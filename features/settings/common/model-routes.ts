// Which models each kind of call may use, as the settings offer and change it.

import { type Configured, isProviderConfigured } from '#features/models/common/configured.ts';
import { LOCAL_PROVIDER } from '#features/models/common/profiles.ts';
import { writesArtifacts } from '#features/models/common/routing.ts';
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
