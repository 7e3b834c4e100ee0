// The language of the interface, and what Orvane does with its window.

import { currentLanguage, translate } from '#base/page/i18n.ts';
import { saveProfilePreferences } from '#vault/page/profile.ts';
import type { SettingsTabContext } from './panel.ts';
import { choice, settingRow, toggle } from './rows.ts';

const LANGUAGES = [
  ['fr', 'Français'],
  ['en', 'English'],
  ['es', 'Español'],
] as const;

export function renderGeneralTab({ pane, settings, save, saved }: SettingsTabContext): void {
  const { rememberWindowPosition } = settings.general;
  const language = choice(LANGUAGES, currentLanguage(), async (id) => {
    if (!(await save({ general: { uiLanguage: id } }))) return;
    saveProfilePreferences({ outputLanguage: id });
    saved(); // said again, in the new language
  });
  const position = toggle(
    rememberWindowPosition !== false,
    (isOn) => void save({ general: { rememberWindowPosition: isOn } }),
  );
  pane.replaceChildren(
    settingRow(translate('settings.general.language'), language),
    settingRow(translate('settings.general.rememberWindow'), position),
  );
}
