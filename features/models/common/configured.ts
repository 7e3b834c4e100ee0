// The providers that people can call: those with a key, and a model server of their own.

import type { Settings } from '#contract/channels/settings.ts';
import { API_KEY_PROVIDERS, localModelUrl } from './labels.ts';
import { LOCAL_PROVIDER } from './profiles.ts';
import { apiKeyOf } from './routing.ts';

export type Configured = Pick<Settings, 'apiKeys' | 'qwenLocal' | 'models'>;

export function isProviderConfigured(settings: Configured, id: string): boolean {
  return (id === LOCAL_PROVIDER ? localModelUrl(settings) : apiKeyOf(settings, id)) !== '';
}

/** In the order of the catalogue. */
export function providersWithKeys(settings: Configured): string[] {
  const providers = new Set(Object.values(settings.models).map(({ provider }) => provider));
  return [...providers].filter((provider) => isProviderConfigured(settings, provider));
}

export function providerDisplayName(id: string): string {
  const entry = API_KEY_PROVIDERS.find((known) =>
    known.local ? id === LOCAL_PROVIDER : id === known.id,
  );
  return entry?.label ?? id;
}
