// The tabs of the settings, in their order.

import type { SettingsTab } from './tab.ts';
import { appearanceTab } from './tabs/appearance.ts';
import { controlsTab } from './tabs/controls.ts';
import { generalTab } from './tabs/general.ts';
import { keysTab } from './tabs/keys.ts';
import { privacyTab } from './tabs/privacy.ts';
import { readingTab } from './tabs/reading.ts';
import { routingTab } from './tabs/routing.ts';
import { visualsTab } from './tabs/visuals.ts';

export interface SettingsGroup {
  key: string;
  tabs: readonly SettingsTab[];
}

export const SETTINGS_GROUPS: readonly SettingsGroup[] = [
  {
    key: 'settings.group.appearance',
    tabs: [appearanceTab, readingTab, generalTab, visualsTab, controlsTab],
  },
  { key: 'settings.group.data', tabs: [privacyTab] },
  { key: 'settings.group.ai', tabs: [keysTab, routingTab] },
];

export const SETTINGS_TABS = SETTINGS_GROUPS.flatMap(({ tabs }) => tabs);
