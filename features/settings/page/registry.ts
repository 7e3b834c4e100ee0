// The tabs of the settings, in their order.

import type { SettingsTab } from './tab.ts';
import { aboutTab } from './tabs/about.ts';
import { appearanceTab } from './tabs/appearance.ts';
import { behaviorTab } from './tabs/behavior.ts';
import { budgetTab } from './tabs/budget.ts';
import { connectorsTab } from './tabs/connectors/tab.ts';
import { controlsTab } from './tabs/controls.ts';
import { dataTab } from './tabs/data.ts';
import { digestTab } from './tabs/digest.ts';
import { generalTab } from './tabs/general.ts';
import { keysTab } from './tabs/keys.ts';
import { mcpTab } from './tabs/mcp.ts';
import { privacyTab } from './tabs/privacy.ts';
import { profilesTab } from './tabs/profiles.ts';
import { publishTab } from './tabs/publish.ts';
import { readingTab } from './tabs/reading.ts';
import { ritualTab } from './tabs/ritual.ts';
import { routingTab } from './tabs/routing.ts';
import { visualsTab } from './tabs/visuals.ts';

export interface SettingsGroup {
  key: string;
  tabs: readonly SettingsTab[];
}

export const SETTINGS_GROUPS: readonly SettingsGroup[] = [
  {
    key: 'settings.group.appearance',
    tabs: [appearanceTab, readingTab, generalTab, visualsTab, controlsTab, profilesTab],
  },
  {
    key: 'settings.group.data',
    tabs: [dataTab, publishTab, privacyTab, behaviorTab, ritualTab, digestTab],
  },
  { key: 'settings.group.ai', tabs: [keysTab, routingTab, budgetTab, connectorsTab, mcpTab] },
  { key: 'settings.group.help', tabs: [aboutTab] },
];

export const SETTINGS_TABS = SETTINGS_GROUPS.flatMap(({ tabs }) => tabs);
