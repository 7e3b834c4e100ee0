// Single settings read straight from the file: before the settings store runs, or without it.

import { readFileSync } from 'node:fs';
import { isRecord } from '../../../common/records.ts';
import { LANGUAGES, type Language } from '../../../common/texts/lookup.ts';
import { userDataPath } from '../user-data.ts';

/** One value as it stands in `settings.json`, defaults not applied; undefined when unreadable. */
export function peekSetting(group: string, key: string): unknown {
  try {
    const settings: unknown = JSON.parse(readFileSync(userDataPath('settings.json'), 'utf8'));
    const values = isRecord(settings) ? settings[group] : undefined;
    return isRecord(values) ? values[key] : undefined;
  } catch {
    return undefined;
  }
}

/** The language chosen for the interface, if any. */
export function peekUiLanguage(): Language | undefined {
  const chosen = peekSetting('general', 'uiLanguage');
  return LANGUAGES.find((language) => language === chosen);
}
