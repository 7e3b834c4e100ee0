// The settings that the assistant asks for at every moment: which vault is open, whether it may use the
// web, and whether others may ask it.

import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import type { Settings } from '#contract/channels/settings.ts';

export interface FollowedSettings {
  /** The root of the open vault; empty until it is known. */
  vaultId(): string;
  webAllowed(): boolean;
  /** Whether other assistants may ask at all. */
  clientsAllowed(): boolean;
  /** Once both are known, or cannot be. */
  ready: Promise<void>;
  setWebAllowed(on: boolean): Promise<{ ok: boolean; enabled: boolean; error?: string }>;
}

export function followSettings(): FollowedSettings {
  const { app, settings } = getOrvane() ?? {};
  let vaultId = '';
  let webAllowed = false;
  let clientsAllowed = false;
  let isChanging = false;
  let latest = 0;

  settings?.onChanged?.(({ settings: { privacy }, changed }) => {
    takePrivacy(privacy);
    if (changed.includes('data')) void askVault();
  });
  const ready = Promise.all([askVault(), askPrivacy()]).then(() => {});

  return {
    vaultId: () => vaultId,
    webAllowed: () => webAllowed,
    clientsAllowed: () => clientsAllowed,
    ready,
    async setWebAllowed(on) {
      const answer = (ok: boolean, error?: string) => ({
        ok,
        enabled: webAllowed,
        ...(error !== undefined && { error }),
      });
      if (isChanging) return answer(false, 'busy');
      if (!settings?.write) return answer(false, 'no_bridge');
      isChanging = true;
      try {
        const { privacy } = await settings.write({ privacy: { kivoWebEnabled: on } });
        webAllowed = privacy.kivoWebEnabled === true;
        return answer(webAllowed === on);
      } catch (error) {
        return answer(false, ipcErrorMessage(error));
      } finally {
        isChanging = false;
      }
    },
  };

  async function askVault(): Promise<void> {
    const turn = ++latest;
    const info = await app?.info?.().catch(() => undefined);
    if (turn === latest) vaultId = info?.vaultRoot ?? '';
  }

  async function askPrivacy(): Promise<void> {
    takePrivacy((await settings?.read?.().catch(() => undefined))?.privacy);
  }

  function takePrivacy(privacy?: Settings['privacy']): void {
    webAllowed = privacy?.kivoWebEnabled === true;
    clientsAllowed = privacy?.mcpBridgeEnabled === true;
  }
}
