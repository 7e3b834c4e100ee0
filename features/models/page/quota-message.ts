// What people read when a limit of the hosted AI is reached.

import { eventBus } from '#base/page/event-bus.ts';
import { currentLanguage, translateIn } from '#base/page/i18n.ts';
import type { Language } from '#contract/texts/languages.ts';
import { formatDateTimeLong, quotaScopeKey } from '../common/results.ts';
import type { LlmFailure } from '../common/types.ts';

/** Which limit of the hosted AI is reached, until when, and what helps. */
export function quotaMessage(
  scope: string | null | undefined,
  language: Language = 'fr',
  resetAt?: string | number | Date | null,
): { title: string; sub: string } {
  const family = quotaScopeKey(scope);
  const date = formatDateTimeLong(resetAt, language);
  const reset = date ? `${translateIn(language, 'quota.resetAt', { date })} ` : '';
  return {
    title: translateIn(language, `quota.${family}.title`),
    sub: reset + translateIn(language, `quota.${family}.sub`),
  };
}

/** Many calls are refused at once. */
const QUOTA_TOAST_INTERVAL_MS = 10_000;
let lastToast = Number.NEGATIVE_INFINITY;

/** For work that would end without a word; where a message is shown already, it is one too many. */
export function toastQuotaExceeded(
  info?: string | Pick<LlmFailure, 'scope' | 'resetAt'> | null,
  language: Language = currentLanguage(),
): void {
  const now = performance.now();
  if (now - lastToast < QUOTA_TOAST_INTERVAL_MS) return;
  lastToast = now;
  const { scope, resetAt } = typeof info === 'string' ? { scope: info } : (info ?? {});
  const { title, sub } = quotaMessage(scope, language, resetAt);
  eventBus.emit('toast:error', { message: title, sub });
}
