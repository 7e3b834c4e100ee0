// What people read when a limit of the hosted AI is reached.

import { translateIn } from '#base/page/i18n.ts';
import type { Language } from '#contract/texts/languages.ts';
import { formatDateTimeLong, quotaScopeKey } from '../common/results.ts';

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
