// What people see of a window before its page paints, in the theme that they chose.

import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { APP_FOLDER } from '#base/main/application.ts';
import { peekSetting } from '#base/main/settings/peek.ts';
import { isOnboardingDone } from '#vault/main/universe/onboarding-state.ts';

const BACKGROUNDS = { dark: '#05070d', light: '#f2f2f0' };

/** Also what a window shows whose page has died. */
export function windowBackground(): string {
  return BACKGROUNDS[chosenTheme()];
}

/** The splash, for the browser's first window; none in the small window of the first run. */
export function readFirstPage(): { firstPage?: string } {
  if (!isOnboardingDone()) return {};
  const splash = join(APP_FOLDER, `dist/preload/splash-${chosenTheme()}.html`);
  return { firstPage: readFileSync(splash, 'utf8') };
}

function chosenTheme(): 'dark' | 'light' {
  return peekSetting('appearance', 'theme') === 'light' ? 'light' : 'dark';
}
