// The settings that the assistant asks for at every moment: which vault is open, and whether it may
// use the web.

import { ipcErrorMessage } from '#base/page/ipc-errors.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';

export interface FollowedSettings {
  /** The root of the open vault; empty until it is known. */
  vaultId(): string;
  webAllowed(): boolean;
  /** Once both are known, or cannot be. */
  ready: Promise<void>;
  setWebAllowed(on: boolean): Promise<{ ok: boolean; enabled: boolean; error?: string }>;
}

export function followSettings(): FollowedSettings {
  const { app, settings } = getOrvane() ?? {};
  let vaultId = '';
  let webAllowed = false;
  let isChanging = false;
  let latest = 0;

  settings?.onChanged?.(({ settings: { privacy }, changed }) => {
    webAllowed = privacy.kivoWebEnabled === true;
    if (changed.includes('data')) void askVault();
  });
  const ready = Promise.all([askVault(), askWeb()]).then(() => {});

  return {
    vaultId: () => vaultId,
    webAllowed: () => webAllowed,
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

  async function askWeb(): Promise<void> {
    const stored = await settings?.read?.().catch(() => undefined);
    webAllowed = stored?.privacy.kivoWebEnabled === true;
  }
}
