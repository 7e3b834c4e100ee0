// The language of the interface, and what Orvane does with its window.

import { currentLanguage, translate } from '#base/page/i18n.ts';
import { saveProfilePreferences } from '#vault/page/profile.ts';
import { choice, intro, settingRow, toggle } from '../rows.ts';
import type { SettingsTab } from '../tab.ts';

const LANGUAGES = [
  ['fr', 'Français'],
  ['en', 'English'],
  ['es', 'Español'],
] as const;

export const generalTab: SettingsTab = {
  id: 'general',
  labelKey: 'settings.tab.general',
  render({ pane, getSettings, save, saved }) {
    const { rememberWindowPosition } = getSettings().general;
    const language = choice(LANGUAGES, currentLanguage(), async (id) => {
      if (!(await save({ general: { uiLanguage: id } }))) return false;
      saveProfilePreferences({ outputLanguage: id });
      saved(); // said again, in the new language
    });
    const position = toggle(rememberWindowPosition !== false, (isOn) =>
      save({ general: { rememberWindowPosition: isOn } }),
    );
    pane.replaceChildren(
      intro('settings.general.intro'),
      settingRow(translate('settings.general.language'), language),
      settingRow(translate('settings.general.rememberWindow'), position),
    );
  },
};
