// How long ago something was.

import { translate } from '#base/page/i18n.ts';

const UNITS = [
  ['min', 60_000],
  ['hour', 3_600_000],
  ['day', 86_400_000],
] as const;

/** In whole minutes, hours or days that have passed. */
export function agoText(past: number, now = Date.now()): string {
  const unit = UNITS.findLast(([, length]) => now - past >= length);
  if (!unit) return translate('settings.common.ago.now');
  const [name, length] = unit;
  return translate(`settings.common.ago.${name}`, { n: Math.floor((now - past) / length) });
}
