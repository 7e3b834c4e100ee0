// Why a background could not be taken, kept or handed on, in words for people.

import { translate } from '#base/page/i18n.ts';

/** Reasons with a text of their own. */
const NAMED = ['file_too_big', 'media_too_big', 'media_type', 'media_empty', 'media_missing'];
const DAMAGED = ['json_invalid', 'json_missing', 'unexpected_entry'];

/** Its message is a reason that people can be told. */
export class ThemeRefusal extends Error {}

type Accepted<Answer> = Extract<Answer, { ok: true }>;

/** Goes on only with a yes. No answer at all: there is nobody to ask. */
export function accepted<Answer extends { ok: true } | { ok: false; reason: string }>(
  answer: Answer | undefined,
): Accepted<Answer> {
  if (answer?.ok) return answer as Accepted<Answer>;
  throw new ThemeRefusal(answer?.ok === false ? answer.reason : 'no_bridge');
}

/** Empty when there is nothing to say: the user closed the box in which they were asked. */
export function failureText(error: unknown): string {
  if (!(error instanceof ThemeRefusal)) return themeErrorMessage();
  if (error.message === 'no_bridge') return translate('kivoBg.creator.noBridge');
  return themeErrorMessage(error.message);
}

export function themeErrorMessage(reason?: string): string {
  return reason === 'canceled' ? '' : translate(`kivoBg.err.${kindOf(reason)}`);
}

function kindOf(reason: string | undefined): string {
  if (!reason) return 'generic';
  if (reason === 'not_found' || NAMED.includes(reason)) return reason;
  return reason.startsWith('zip_') || DAMAGED.includes(reason) ? 'damaged' : 'invalid';
}
