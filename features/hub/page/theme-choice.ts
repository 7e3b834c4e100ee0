// Light or dark, chosen on the home page: shown at once, and kept in the settings.

import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { currentTheme, restoreTheme, type Theme } from '#base/page/theme.ts';

export async function chooseTheme(theme: Theme): Promise<void> {
  const value = theme === 'light' ? 'light' : '';
  restoreTheme(value);
  try {
    await getOrvane()?.settings?.write?.({ appearance: { theme: value } });
  } catch (error) {
    console.error('[theme] theme not saved:', error);
    eventBus.emit('toast:error', { message: translate('digest.settings.saveFailed') });
  }
}

export function cycleTheme(): Promise<void> {
  return chooseTheme(currentTheme() === 'light' ? 'dark' : 'light');
}
