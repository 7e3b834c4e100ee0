// How notes show, while one reads them and while one writes them.

import { translate } from '#base/page/i18n.ts';
import {
  getNoteFooterVisible,
  getStrictLineBreaks,
  setNoteFooterVisible,
  setStrictLineBreaks,
} from '#features/rendering/page/display-prefs.ts';
import { intro, settingRow, toggle } from '../rows.ts';
import type { SettingsTab } from '../tab.ts';

export const readingTab: SettingsTab = {
  id: 'reading',
  labelKey: 'settings.tab.reading',
  words: 'lecture reading lectura rétroliens backlinks retroenlaces',
  render({ pane, saved }) {
    const preference = (name: string, isOn: boolean, set: (isOn: boolean) => void) => {
      const key = `settingsView.reading.${name}`;
      const control = toggle(isOn, (next) => {
        set(next);
        saved();
      });
      return settingRow(translate(key), control, `${key}Hint`);
    };
    pane.replaceChildren(
      intro('settingsView.reading.intro'),
      preference('strictBreaks', getStrictLineBreaks(), setStrictLineBreaks),
      preference('footer', getNoteFooterVisible(), setNoteFooterVisible),
    );
  },
};
