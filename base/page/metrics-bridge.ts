// Business figures that the main process took in refresh the cards that show them.

import { eventBus } from './event-bus.ts';
import { getOrvane } from './orvane-bridge.ts';

let unsubscribe: (() => void) | undefined;

export function initMetricsBridge(): void {
  unsubscribe?.();
  unsubscribe = getOrvane()?.metrics?.onChanged?.(({ applied }) => {
    if (applied > 0) eventBus.emit('metrics:updated', {});
  });
}
