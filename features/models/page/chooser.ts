// Which model answers in the conversation, and another choice of it.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import { providerDisplayName, providersWithKeys } from '../common/configured.ts';
import { LOCAL_PROVIDER } from '../common/profiles.ts';
import { routingForModel } from '../common/routing.ts';

/** `openSettings` shows where people set their models. */
export function createModelChooser({ openSettings }: { openSettings(): void }) {
  const read = async () => getOrvane()?.settings?.read?.();

  return {
    /** Null when the user's route names no model. */
    async current(): Promise<{ label: string; provider: string } | null> {
      const { models = {}, routing } = (await read()) ?? {};
      const id = routing?.synthesis?.find((id) => Object.hasOwn(models, id));
      const entry = id === undefined ? undefined : models[id];
      if (!entry) return null;
      const { provider, model } = entry;
      const isLocal = provider === LOCAL_PROVIDER;
      return { label: isLocal ? providerDisplayName(provider) : model || id!, provider };
    },
    async providers(): Promise<{ id: string; label: string }[]> {
      const settings = await read();
      const ids = settings ? providersWithKeys(settings) : [];
      return ids.map((id) => ({ id, label: providerDisplayName(id) }));
    },
    /** False when the provider cannot be called. */
    async choose(provider: string): Promise<boolean> {
      const settings = await read();
      if (!settings || !providersWithKeys(settings).includes(provider)) return false;
      const routing = routingForModel(settings.models, provider, settings.routing);
      await getOrvane()?.settings?.write?.({ routing });
      return true;
    },
    openSettings,
  };
}
