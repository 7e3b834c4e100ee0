// What the browser of an application must not offer by itself. No switch says it, only its profile.

import { readFileSync, renameSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

// biome-ignore lint/suspicious/noExplicitAny: the browser's own, of which we know a few
type Preferences = Record<string, any>;

/** Whatever is typed into a page, such as a key, is the application's alone to keep. */
export function keepNothingTyped(preferences: Preferences): void {
  preferences.credentials_enable_service = false;
  const autofill = { profile_enabled: false, credit_card_enabled: false };
  preferences.autofill = { ...preferences.autofill, ...autofill };
}

interface Place {
  x?: number;
  y?: number;
  width: number;
  height: number;
}

/** The browser takes the screen for the place that a window had before it filled it. */
export function keepPlace({ x, y, width, height }: Place) {
  return ({ browser }: Preferences): void => {
    if (x === undefined || y === undefined) return;
    const edges = { left: x, top: y, right: x + width, bottom: y + height };
    for (const place of Object.values<Preferences>(browser.app_window_placement)) {
      if (place.maximized) Object.assign(place, edges);
    }
  };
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
    if (after === before) return;
    writeFileSync(`${path}.new`, after, { mode: 0o600 }); // a full disk keeps the old ones
    renameSync(`${path}.new`, path);
  } catch {
    // no start fails for want of a preference
  }
}
