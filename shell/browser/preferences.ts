// What the browser of an application must not offer by itself. No switch says it, only its profile.

import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

// biome-ignore lint/suspicious/noExplicitAny: the browser's own, of which we know a few
type Preferences = Record<string, any>;

/** Whatever is typed into a page, such as a key, is the application's alone to keep. */
export function keepNothingTyped(preferences: Preferences): void {
  preferences.credentials_enable_service = false;
  const autofill = { profile_enabled: false, credit_card_enabled: false };
  preferences.autofill = { ...preferences.autofill, ...autofill };
}

/** The browser must not be running: it writes its preferences when it ends. */
export function changePreferences(
  profile: string,
  change: (preferences: Preferences) => void,
): void {
  const path = join(profile, 'Default/Preferences');
  try {
    const preferences = JSON.parse(readFileSync(path, 'utf8'));
    const before = JSON.stringify(preferences);
    change(preferences);
    const after = JSON.stringify(preferences);
    if (after !== before) writeFileSync(path, after, { mode: 0o600 });
  } catch {
    // no start fails for want of a preference
  }
}
