// Tells the user when another model than the chosen one gave the answer.

import { eventBus } from './event-bus.ts';
import { currentLanguage, translateIn } from './i18n.ts';
import { getOrvane } from './orvane-bridge.ts';

/** The first model wrote nothing; the second took over. */
export interface LlmRetryNotice {
  from: { provider: string; model: string };
  to: { provider: string; model: string };
}

const GAP_MS = 5000;

export function installLlmRetryToasts(): () => void {
  let last = Number.NEGATIVE_INFINITY;
  const unsubscribe = getOrvane()?.llm?.onRetry?.((payload) => {
    const now = performance.now();
    if (now - last < GAP_MS) return;
    last = now;
    const { from, to } = payload as LlmRetryNotice;
    const language = currentLanguage();
    eventBus.emit('toast:info', {
      message: translateIn(language, 'llmRetry.title', { model: to.model }),
      sub: translateIn(language, 'llmRetry.sub', { from: from.model }),
    });
  });
  return unsubscribe ?? (() => {});
}
