// What the answer of a model call means: a failure and its code, a limit and its reset.

import { stripIpcErrorPrefix } from '#contract/error-codes.ts';
import type { LlmCompleteResult, LlmFailedCall, LlmFailure } from './types.ts';

/** Beside the codes of the gateway, pages know these. */
export const LLM_EMPTY_RESPONSE = 'empty_response';
const LLM_FAILED = 'llm_failed';
const LLM_REASONING_EXHAUSTED = 'reasoning_exhausted';
export const LLM_BRIDGE_UNAVAILABLE = 'bridge_unavailable';
export const LLM_NO_API_KEY = 'no_api_key';
export const LLM_NO_AI_CHOICE = 'no_ai_choice';
export const LLM_QUOTA_EXCEEDED = 'quota_exceeded';

/** Those with a text of their own, `llmFail.<code>`. */
export const KNOWN_LLM_FAILURE_CODES: readonly string[] = [
  LLM_EMPTY_RESPONSE,
  LLM_REASONING_EXHAUSTED,
  LLM_FAILED,
  LLM_BRIDGE_UNAVAILABLE,
  LLM_NO_API_KEY,
  LLM_NO_AI_CHOICE,
  'auth_failed',
  'rate_limited',
  'no_credit',
  'timeout',
  'network_error',
  'provider_error',
  'request_rejected',
  'model_unavailable',
  'refused',
  'truncated',
  'not_an_answer',
  'cancelled',
];

export const LLM_FAILED_TEXT = 'llm failed';
export const LLM_EMPTY_TEXT = 'llm empty response';
/** With these words the main process says that nobody can be asked; advice may follow. */
export const NO_AI_CHOSEN_MESSAGE = 'No AI chosen yet';
export const NO_API_KEY_MESSAGE = 'No provider with API key configured';

export type NormalizedLlmFailure = LlmFailure & { error: string; code: string };

/** Undefined when the model wrote a whole answer. */
export function normalizeLlmFailure(
  result: LlmCompleteResult | null | undefined,
): NormalizedLlmFailure | undefined {
  if (!result) return { error: LLM_FAILED_TEXT, code: LLM_FAILED };
  if (result.ok) {
    if (result.text?.trim()) return result.code && { error: result.code, code: result.code };
    return { error: LLM_EMPTY_TEXT, code: result.code ?? LLM_EMPTY_RESPONSE };
  }
  const message = stripIpcErrorPrefix(result.error);
  const { scope, hint, resetAt } = result;
  return {
    error: message || LLM_FAILED_TEXT,
    code: result.code || llmCodeOfMessage(message),
    ...(scope !== undefined && { scope }),
    ...(hint !== undefined && { hint }),
    ...(resetAt !== undefined && { resetAt }),
  };
}

/** False when the model only wrote nothing: another try may help. */
export function isHardLlmFailure(failure: { code?: string } | null | undefined): boolean {
  const code = failure?.code;
  return Boolean(code) && code !== LLM_EMPTY_RESPONSE && code !== LLM_REASONING_EXHAUSTED;
}

export function isQuotaError(error: unknown): boolean {
  return error instanceof Error && error.name === 'LlmError' && hasQuotaCode(error);
}

export function isQuotaResult(
  result: LlmCompleteResult | null | undefined,
): result is LlmFailedCall {
  return result?.ok === false && hasQuotaCode(result);
}

export type QuotaFamily = 'network' | 'daily' | 'monthly' | 'global' | 'generic';

export function quotaScopeKey(scope: string | null | undefined): QuotaFamily {
  if (scope === 'network_daily' || scope === 'network_monthly') return 'network';
  if (scope === 'user_monthly') return 'monthly';
  return scope === 'daily' || scope === 'global' ? scope : 'generic';
}

/** Empty for a date that is none. */
export function formatDateTimeLong(
  value: string | number | Date | null | undefined,
  locale: string,
): string {
  const date = new Date(value ?? Number.NaN);
  if (Number.isNaN(date.getTime())) return '';
  try {
    return date.toLocaleString(locale, { dateStyle: 'long', timeStyle: 'short' });
  } catch {
    return date.toISOString();
  }
}

export function llmCodeOfMessage(message: string): string {
  if (message.includes(NO_AI_CHOSEN_MESSAGE)) return LLM_NO_AI_CHOICE;
  return message.includes(NO_API_KEY_MESSAGE) ? LLM_NO_API_KEY : LLM_FAILED;
}

function hasQuotaCode(failure: unknown): boolean {
  return (failure as { code?: unknown }).code === LLM_QUOTA_EXCEEDED;
}
