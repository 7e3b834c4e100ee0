// What connectors keep in the settings. Pages hear of each change at once, so that none writes an older
// token back.

import { announceSettings } from '#base/main/settings/announce.ts';
import { updateSettings } from '#base/main/settings/settings.ts';
import type { Connectors } from '#contract/channels/settings.ts';

type ServiceName = {
  [Name in keyof Connectors]: Connectors[Name] extends readonly unknown[]
    ? never
    : Connectors[Name] extends object
      ? Name
      : never;
}[keyof Connectors];

export async function changeConnectors(
  change: (connectors: Connectors) => Connectors,
): Promise<void> {
  const saved = await updateSettings((settings) => ({
    ...settings,
    connectors: change(settings.connectors),
  }));
  announceSettings(saved, ['connectors']);
}

/**
 * Saves these members of a service's record. With `isStill`, only as long as it holds: whoever asks a
 * service may be overtaken by the user. False when nothing was saved.
 */
export async function keepConnector<Name extends ServiceName>(
  name: Name,
  fields: Partial<Connectors[Name]>,
  isStill: (service: Connectors[Name]) => boolean = () => true,
): Promise<boolean> {
  let isKept = false;
  await changeConnectors((connectors) => {
    isKept = isStill(connectors[name]);
    return isKept ? { ...connectors, [name]: { ...connectors[name], ...fields } } : connectors;
  });
  return isKept;
}
