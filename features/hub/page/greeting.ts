// How the home page greets.

import { translate } from '#base/page/i18n.ts';

export function greetingOfHour(now = new Date()): string {
  const hour = now.getHours();
  if (hour < 5) return translate('hub.greet.lateNight');
  if (hour < 12) return translate('hub.greet.morning');
  return translate(hour < 18 ? 'hub.greet.afternoon' : 'hub.greet.evening');
}
