// When a universe was last open, as people say it.

import { translate } from '#base/page/i18n.ts';

const DAY_MS = 86_400_000;

/** `time` in milliseconds since the epoch; without one it was never opened. */
export function formatLastOpened(time: number | undefined, now = Date.now()): string {
  if (!time) return translate('vaultSwitcher.neverOpened');
  const n = Math.floor((now - time) / DAY_MS);
  if (n <= 0) return translate('vaultSwitcher.today');
  return n === 1 ? translate('vaultSwitcher.yesterday') : translate('vaultSwitcher.daysAgo', { n });
}
