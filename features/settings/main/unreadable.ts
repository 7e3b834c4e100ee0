// Settings that cannot be read: the user hears of it, and may begin anew. The file itself is kept.

import { appConsentLang, askNativeConsent } from '#base/main/consent/ask.ts';
import { settingsStore } from '#base/main/settings/settings.ts';
import { userDataPath } from '#base/main/user-data.ts';
import type { Settings } from '#contract/channels/settings.ts';
import { chosenVaultPath } from '#vault/main/universe/boot.ts';
import { announceSettings } from './announce.ts';

/** The new settings; undefined when the old ones can be read, or stay as they are. */
export async function offerNewSettings(): Promise<Settings | undefined> {
  const problem = await settingsStore().findProblem();
  if (!problem) return undefined;
  const path = userDataPath('settings.json');
  if (!(await askNativeConsent({ kind: 'settings-unreadable', path, problem }))) return undefined;
  // The next start finds the same vault and speaks the same language.
  const [vaultPath = '', uiLanguage] = [chosenVaultPath(), appConsentLang()];
  const settings = await settingsStore().beginAnew(`${path}.bad-${Date.now()}`, (defaults) => ({
    ...defaults,
    general: { ...defaults.general, uiLanguage },
    data: { ...defaults.data, vaultPath },
  }));
  return announceSettings(settings);
}
