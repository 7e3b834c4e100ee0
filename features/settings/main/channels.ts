// How pages read, change and reset the settings. What they may not do alone is asked natively.

import { recordOf } from '#base/common/records.ts';
import { omitSecretSentinels, publicSettings } from '#base/common/storage/secrets.ts';
import { askNativeConsent } from '#base/main/consent/ask.ts';
import { handleTyped } from '#base/main/ipc/handle-typed.ts';
import { announceSettings } from '#base/main/settings/announce.ts';
import { assertSettingsPatch, assertSettingsSize } from '#base/main/settings/check.ts';
import { mergeSettings } from '#base/main/settings/merge.ts';
import { loadSettings, settingsStore, updateSettings } from '#base/main/settings/settings.ts';
import type { Settings } from '#contract/channels/settings.ts';
import { MCP_BRIDGE_DECLINED_ERROR, SETTINGS_RESET_DECLINED_ERROR } from '#contract/error-codes.ts';
import { stripConsent } from '#features/models/main/consent.ts';
import {
  assertNotUniversesRoot,
  ORVANE_UNIVERSES_DIR,
} from '#vault/main/universe/parent-folder.ts';
import { approveVaultRootChange, isVaultRootChange } from '#vault/main/universe/vault-root.ts';
import { keepingPlace, offerNewSettings } from './unreadable.ts';

/** A reset itself leaves no file. */
const SAVE_AFTER_RESET = 1000; // ms

export function registerSettingsHandlers(): void {
  handleTyped('settings:read', async () => publicSettings(await settingsStore().loadReadable()));
  handleTyped('settings:reset', async () => {
    const isUnreadable = (await settingsStore().findProblem()) !== undefined;
    const settings = isUnreadable ? await offerNewSettings() : await resetSettings();
    if (!settings) throw new Error(SETTINGS_RESET_DECLINED_ERROR);
    return settings;
  });
  handleTyped('settings:write', (_event, patch) => writeSettings(patch));
}

async function resetSettings(): Promise<Settings | undefined> {
  if (!(await askNativeConsent({ kind: 'settings-reset' }))) return undefined;
  const settings = announceSettings(await settingsStore().reset(keepingPlace()));
  setTimeout(saveWhatStayed, SAVE_AFTER_RESET).unref();
  return settings;
}

/** Where the notes are and their reader's language outlive even a run that is killed. */
async function saveWhatStayed(): Promise<void> {
  try {
    await settingsStore().settle();
  } catch (error) {
    console.warn('[settings] not saved after the reset:', error);
  }
}

async function writeSettings(sent: unknown): Promise<Settings> {
  const root = recordOf(recordOf(sent).data).vaultPath;
  if (root !== undefined && typeof root !== 'string') throw new Error('invalid vaultPath');
  assertSettingsPatch(sent);
  assertNotUniversesRoot(root, ORVANE_UNIVERSES_DIR);
  const { mcp, ...patch } = omitSecretSentinels(sent);
  if (mcp !== undefined) {
    console.warn('[settings] settings:write does not change mcp; the mcp: channels do');
  }

  // All questions come before the change, which then lies over the settings as they are by then.
  const current = await loadSettings();
  const [privacy, connectors] = [recordOf(patch.privacy), recordOf(patch.connectors)];
  if (privacy.mcpBridgeEnabled === true && current.privacy.mcpBridgeEnabled !== true) {
    if (!(await askNativeConsent({ kind: 'mcp-bridge' })))
      throw new Error(MCP_BRIDGE_DECLINED_ERROR);
  }
  if (
    connectors.eventkitWriteEnabled === true &&
    current.connectors.eventkitWriteEnabled !== true
  ) {
    if (!(await askNativeConsent({ kind: 'eventkit-write' }))) {
      throw new Error('eventkit-write-declined');
    }
  }
  if (isVaultRootChange(current.data.vaultPath, root)) {
    patch.data = { ...recordOf(patch.data), vaultPath: await approveVaultRootChange(root) };
  }
  const saved = await updateSettings((settings) => {
    const next = mergeSettings(settings, { ...patch, privacy: stripConsent(privacy) });
    assertSettingsSize(next, settings);
    return next;
  });
  return announceSettings(saved, Object.keys(patch));
}
