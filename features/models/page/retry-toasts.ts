// Tells the user when another model than the chosen one gave the answer.

import { eventBus } from '#base/page/event-bus.ts';
import { currentLanguage, translateIn } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';

const GAP_MS = 5000;

export function installLlmRetryToasts(): () => void {
  let last = Number.NEGATIVE_INFINITY;
  const unsubscribe = getOrvane()?.llm?.onRetry?.(({ from, to }) => {
    const now = performance.now();
    if (now - last < GAP_MS) return;
    last = now;
    const language = currentLanguage();
    eventBus.emit('toast:info', {
      message: translateIn(language, 'llmRetry.title', { model: to.model }),
      sub: translateIn(language, 'llmRetry.sub', { from: from.model }),
    });
  });
  return unsubscribe ?? (() => {});
}
