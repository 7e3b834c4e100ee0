// How notes show, while one reads them and while one writes them.

import { translate } from '#base/page/i18n.ts';
import {
  getNoteFooterVisible,
  getStrictLineBreaks,
  setNoteFooterVisible,
  setStrictLineBreaks,
} from '#features/rendering/page/display-prefs.ts';
import type { SettingsTabContext } from './panel.ts';
import { settingRow, toggle } from './rows.ts';

export function renderReadingTab({ pane, saved }: SettingsTabContext): void {
  const preference = (name: string, isOn: boolean, set: (isOn: boolean) => void) => {
    const key = `settingsView.reading.${name}`;
    const control = toggle(isOn, (next) => {
      set(next);
      saved();
    });
    return settingRow(translate(key), control, `${key}Hint`);
  };
  pane.replaceChildren(
    preference('strictBreaks', getStrictLineBreaks(), setStrictLineBreaks),
    preference('footer', getNoteFooterVisible(), setNoteFooterVisible),
  );
}
