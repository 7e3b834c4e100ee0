// Settings that cannot be read: the user hears of it, and may begin anew. The file itself is kept.

import { appConsentLang, askNativeConsent } from '#base/main/consent/ask.ts';
import { announceSettings } from '#base/main/settings/announce.ts';
import { settingsStore } from '#base/main/settings/settings.ts';
import { userDataPath } from '#base/main/user-data.ts';
import type { Settings } from '#contract/channels/settings.ts';
import { chosenVaultPath } from '#vault/main/universe/boot.ts';

/** The new settings; undefined when the old ones can be read, or stay as they are. */
export async function offerNewSettings(): Promise<Settings | undefined> {
  const problem = await settingsStore().findProblem();
  if (!problem) return undefined;
  const path = userDataPath('settings.json');
  if (!(await askNativeConsent({ kind: 'settings-unreadable', path, problem }))) return undefined;
  const settings = await settingsStore().beginAnew(`${path}.bad-${Date.now()}`, keepingPlace());
  return announceSettings(settings);
}

/** Puts into new settings what the next start needs to find the same vault and speak the same language. */
export function keepingPlace(): (defaults: Settings) => Settings {
  const [vaultPath = '', uiLanguage] = [chosenVaultPath(), appConsentLang()];
  return (defaults) => ({
    ...defaults,
    general: { ...defaults.general, uiLanguage },
    data: { ...defaults.data, vaultPath },
  });
}
