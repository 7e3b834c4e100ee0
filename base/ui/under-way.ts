// Says that a change is under way once it takes longer than people should wait without a sign.

import { eventBus } from '../page/event-bus.ts';
import { translate } from '../page/i18n.ts';

const PATIENCE_MS = 1000;

/** The same change, which says so while it lasts. */
export function sayingUnderWay<Args extends unknown[], Result>(
  change: (...args: Args) => Promise<Result>,
) {
  return async (...args: Args): Promise<Result> => {
    const key = crypto.randomUUID();
    const patience = setTimeout(() => {
      eventBus.emit('toast:info', { message: translate('ui.underWay'), key, duration: 0 });
    }, PATIENCE_MS);
    try {
      return await change(...args);
    } finally {
      clearTimeout(patience);
      eventBus.emit('toast:close', { key });
    }
  };
}
