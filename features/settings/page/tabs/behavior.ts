// What Orvane does by itself.

import { translate } from '#base/page/i18n.ts';
import { defaultLayoutOf } from '#features/graph/common/default-layout.ts';
import { choice, intro, settingRow } from '../rows.ts';
import type { SettingsTab } from '../tab.ts';

export const behaviorTab: SettingsTab = {
  id: 'behavior',
  labelKey: 'settings.tab.behavior',
  render({ pane, getSettings, save }) {
    const layout = choice(
      [
        ['planet', translate('settings.behavior.layoutPlanet')],
        ['force', translate('settings.behavior.layoutForce')],
      ] as const,
      defaultLayoutOf(getSettings().behavior.defaultMode),
      (id) => save({ behavior: { defaultMode: `explore:${id}` } }),
    );
    pane.replaceChildren(
      intro('settings.behavior.intro'),
      settingRow(translate('settings.behavior.defaultLayout'), layout),
    );
  },
};
