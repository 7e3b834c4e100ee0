// Every setting by its name, and every tab of the settings by the words that people use for it.

import { iconHtml } from '#base/common/icons.ts';
import { currentLanguage, translate } from '#base/page/i18n.ts';
import { SETTINGS_TAB_ALIASES } from './actions/settings-tabs.ts';
import type { CommandProvider } from './providers.ts';
import type { CommandItem } from './rows.ts';

export interface FindableSetting {
  tab: string;
  label: string;
  /** Its name, its choices and what else it is looked for by. */
  words: string;
  /** What it does. */
  hint?: string;
}

export interface SettingsCommands {
  tabs: readonly { id: string; labelKey: string; words: string }[];
  /** In the interface language; none before they were drawn once. A new list when one changes. */
  list(): readonly FindableSetting[];
  open(tab: string, label?: string): void;
}

export function settingsProvider({ tabs, list, open }: SettingsCommands): CommandProvider {
  const about = { category: 'Réglages', icon: iconHtml('settings') };
  let listed: readonly FindableSetting[] | undefined;
  let language: string | undefined;
  let rows: readonly CommandItem[] = [];

  function rowsOf(settings: readonly FindableSetting[]): CommandItem[] {
    const place = translate('cmdk.settings.title');
    const names = new Map(tabs.map(({ id, labelKey }) => [id, translate(labelKey)]));
    return [
      ...settings.map(({ tab, label, words, hint }) => ({
        ...about,
        id: `set:${tab}:${label}`,
        title: label,
        keywords: words,
        place: `${place} / ${names.get(tab)}`,
        ...(hint && { subtitle: hint }),
        run: () => open(tab, label),
      })),
      ...tabs.map(({ id, words }) => ({
        ...about,
        id: `set:${id}`,
        title: names.get(id)!,
        place,
        keywords: `${words} ${SETTINGS_TAB_ALIASES[id] ?? ''}`,
        run: () => open(id),
      })),
    ];
  }

  return {
    id: 'settings',
    list(query) {
      if (query.trim() === '') return [];
      const settings = list();
      if (listed !== settings || language !== currentLanguage()) {
        rows = rowsOf(settings);
        [listed, language] = [settings, currentLanguage()];
      }
      return rows;
    },
  };
}
