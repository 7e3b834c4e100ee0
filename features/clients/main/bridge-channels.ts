// The door for outside assistants, as the pages know it, and its setting.

import { recordOf } from '#base/common/records.ts';
import { handleTrusted } from '#base/main/ipc/guard.ts';
import { getMainWindow, pushToMain } from '#base/main/ipc/main-window.ts';
import { announceSettings } from '#base/main/settings/announce.ts';
import {
  loadSettings,
  onSettingsReset,
  onSettingsSaved,
  updateSettings,
} from '#base/main/settings/settings.ts';
import type { BridgeStart } from '#contract/channels/clients.ts';
import { createBridge } from './bridge.ts';
import { BRIDGE_FILE } from './bridge-file.ts';
import { registerKivoMcpClientHandlers } from './client-channels.ts';

const bridge = createBridge({
  file: BRIDGE_FILE,
  isEnabled: isBridgeEnabled,
  push(request) {
    if (!getMainWindow()) return false;
    pushToMain('kivoMcp:request', request);
    return true;
  },
});

/** Does nothing while the setting is off. Never rejects. */
export const startMcpBridge = bridge.start;
export const stopMcpBridge = bridge.stop;

export function registerKivoMcpHandlers(): void {
  onSettingsSaved(({ privacy }) => {
    if (privacy.mcpBridgeEnabled !== true) void bridge.stop();
  });
  onSettingsReset(() => void bridge.stop());
  handleTrusted('kivoMcp:reply', (_event, answer) => {
    const { rid, result } = recordOf(answer);
    return { ok: bridge.reply(rid, result) };
  });
  handleTrusted('kivoMcp:start', bridge.start);
  handleTrusted('kivoMcp:stop', bridge.stop);
  handleTrusted('kivoMcp:status', bridge.status);
  registerKivoMcpClientHandlers({
    isEnabled: isBridgeEnabled,
    enable: enableBridge,
    start: bridge.start,
  });
}

/** Settings that cannot be read allow nothing. */
async function isBridgeEnabled(): Promise<boolean> {
  const settings = await loadSettings().catch(() => undefined);
  return settings?.privacy.mcpBridgeEnabled === true;
}

/** Only for whoever has just asked the user in a native box. */
async function enableBridge(): Promise<BridgeStart> {
  if (!(await isBridgeEnabled())) {
    const settings = await updateSettings((current) => ({
      ...current,
      privacy: { ...current.privacy, mcpBridgeEnabled: true },
    }));
    // Else a page would write back the old value with its next change.
    announceSettings(settings, ['privacy']);
  }
  return bridge.start();
}
