// A card whose figures nobody gives yet.

import { translate } from '#base/page/i18n.ts';
import { createWidget } from './kit/create-widget.ts';
import { emptyState } from './kit/markup.ts';

export function waitingCard(textKey: string) {
  return createWidget({ read: () => ({}), draw: () => emptyState(translate(textKey)) });
}
