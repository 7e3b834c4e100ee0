// Keeps a small window in the theme of the settings, whoever changes them.

import { getOrvane } from '#base/page/orvane-bridge.ts';
import { readStoredString } from '#base/page/storage/index.ts';
import { restoreTheme } from '#base/page/theme.ts';

/** Resolves when the window wears the theme of the settings. */
export async function followWindowTheme(): Promise<void> {
  restoreTheme(readStoredString('HUB_THEME', ''));
  const settings = getOrvane()?.settings;
  let isNewer = false;
  settings?.onChanged?.(({ settings: { appearance }, changed }) => {
    if (!changed.includes('appearance')) return;
    isNewer = true;
    restoreTheme(appearance.theme);
  });
  const saved = await settings?.read?.().catch(() => undefined); // unreadable: it stays as it is
  if (!isNewer && saved?.appearance.theme) restoreTheme(saved.appearance.theme);
}
