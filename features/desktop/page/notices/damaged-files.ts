// Names what Orvane knew and can no longer read, all in one notice.

import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';

const MOST_NAMES = 5;

/** Once for the page's life. */
export function tellOfDamagedFiles(): void {
  const app = getOrvane()?.app;
  app?.onDamagedFound?.(tell);
  void app
    ?.damagedFiles?.()
    .then(tell)
    .catch((error) => console.warn('[damaged]', error));
}

function tell(files: readonly string[]): void {
  if (files.length === 0) return;
  const names = files.slice(0, MOST_NAMES).join(', ');
  eventBus.emit('toast:warn', {
    message: translate('damaged.title'),
    sub: translate('damaged.sub', { names: files.length > MOST_NAMES ? `${names}…` : names }),
    key: 'damaged-files',
    duration: 0,
  });
}
