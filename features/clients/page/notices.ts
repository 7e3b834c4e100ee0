// Tells the user that something waits for them: once in a corner of the window, and in a count that stays.

import type { Toast } from '#base/page/bus-topics.ts';
import { eventBus } from '#base/page/event-bus.ts';
import { translate } from '#base/page/i18n.ts';

const KEYS_KEPT = 500;

const notified = new Set<string>();
const counts = new Map<string, number>();

/** False when `key` was told before. `onSee` leads there. */
export function notifyOnce(
  key: string,
  message: string,
  onSee?: () => void,
  more: Partial<Toast> = {},
): boolean {
  if (notified.has(key)) return false;
  if (notified.size >= KEYS_KEPT) notified.clear();
  notified.add(key);
  const action = onSee && { label: translate('assist.notify.see'), onClick: onSee };
  eventBus.emit('toast:info', { message, ...(action && { action }), ...more });
  return true;
}

/** The page shows the sum over all sources. */
export function setPendingBadge(source: 'assistants' | 'ai-captures', count: number): void {
  counts.set(source, Math.max(0, Math.floor(count)));
  const total = [...counts.values()].reduce((sum, each) => sum + each, 0);
  const { dataset, style } = document.body;
  if (total === 0) {
    delete dataset.assistPending;
    style.removeProperty('--assist-pending-label');
  } else {
    dataset.assistPending = String(total);
    style.setProperty('--assist-pending-label', `"${total > 9 ? '9+' : total}"`);
  }
}
