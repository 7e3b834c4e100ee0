// The page's way to a language model whose answer streams in, and its words for one that failed.

import { messageOf } from '#base/common/message-of.ts';
import { currentLanguage, translateIn } from '#base/page/i18n.ts';
import { getOrvane } from '#base/page/orvane-bridge.ts';
import { stripIpcErrorPrefix } from '#contract/error-codes.ts';
import type { Language } from '#contract/texts/languages.ts';
import { LOCAL_PROVIDER } from '../common/profiles.ts';
import {
  formatDateTimeLong,
  KNOWN_LLM_FAILURE_CODES,
  LLM_EMPTY_RESPONSE,
  LLM_EMPTY_TEXT,
  LLM_FAILED_TEXT,
  LLM_NO_AI_CHOICE,
  LLM_NO_API_KEY,
  LLM_QUOTA_EXCEEDED,
  llmCodeOfMessage,
} from '../common/results.ts';
import type {
  LlmAnswer,
  LlmFailure,
  LlmModelName,
  LlmRequest,
  LlmStreamAnswer,
  LlmStreamEnd,
} from '../common/types.ts';
import { quotaMessage } from './quota-message.ts';
import { refusalText } from './refusals.ts';
import { recordLlmUsage } from './token-budget.ts';

/** Names the model, where one was asked. */
export type LlmFailureRecord = LlmFailure & { error?: string } & Partial<LlmModelName>;

/** A failed call, with all that the gateway says of it. */
export class LlmError extends Error {
  override readonly name = 'LlmError';
  declare readonly code?: string;
  declare readonly scope?: string;
  declare readonly hint?: string;
  declare readonly resetAt?: string;
  declare readonly provider?: string;
  declare readonly model?: string;

  constructor(failure: LlmFailureRecord) {
    super(failure.error || failure.code || 'LLM error');
    const { error: _message, ...facts } = failure;
    Object.assign(this, facts);
  }
}

export interface StreamHandlers {
  onStart?(start: { id: string } & LlmModelName): void;
  onChunk?(delta: string): void;
  /** Stops the model, whose words would cost the user all the same. */
  signal?: AbortSignal;
}

/** Resolves with the end of the stream; rejects with an `LlmError` when the model failed. */
export async function streamLlm(
  request: LlmRequest,
  { onStart, onChunk, signal }: StreamHandlers = {},
): Promise<LlmStreamAnswer> {
  const { llm } = getOrvane() ?? {};
  if (!llm?.streamStart || !llm.onStreamChunk || !llm.onStreamEnd) {
    throw new Error('IPC unavailable');
  }
  let id: string | undefined;
  const ended = Promise.withResolvers<LlmStreamEnd>();
  // Pushes may come before the answer that tells this stream's id.
  const early: (() => void)[] = [];
  const heard = (push: { id: string }, take: () => void) => {
    if (id === undefined) early.push(() => push.id === id && take());
    else if (push.id === id) take();
  };
  const unsubscribe = [
    llm.onStreamChunk((chunk) => heard(chunk, () => onChunk?.(chunk.delta))),
    llm.onStreamEnd((end) => heard(end, () => ended.resolve(end))),
  ];
  const cancel = () => void (id && llm.cancel?.(id));
  signal?.addEventListener('abort', cancel);
  try {
    const start = await llm.streamStart(request).catch(refuseCall);
    id = start.id;
    if (signal?.aborted) cancel();
    onStart?.(start);
    for (const take of early) take();
    const end = await ended.promise;
    if (!end.ok) throw new LlmError({ ...end, error: end.error || 'stream failed' });
    recordLlmUsage(end, request.tier);
    return end;
  } finally {
    signal?.removeEventListener('abort', cancel);
    for (const stop of unsubscribe) stop();
  }
}

/** A call may end well without a word: then the model has failed all the same. */
export function assertWritten(text: string, { code }: Pick<LlmAnswer, 'code'> = {}): void {
  if (text.trim() === '') throw new LlmError({ code: code ?? LLM_EMPTY_RESPONSE });
}

/** The main process refuses a call in words; pages want to know which case it is. */
export function refuseCall(error: unknown): never {
  const message = stripIpcErrorPrefix(messageOf(error));
  throw new LlmError({ error: message, code: llmCodeOfMessage(message) });
}

/** Their texts say all: no provider has said anything. */
const SAID_WHOLE = [LLM_NO_AI_CHOICE, 'network_error'];

/** A server of one's own wants other help: no connection and no key can be at fault. */
const LOCAL_CODES = ['network_error', 'model_unavailable'];

/** What to tell the user. */
export function llmFailureMessage(
  failure: LlmFailureRecord | Error | null | undefined,
  language: Language = currentLanguage(),
): string {
  const say = (key: string) => translateIn(language, key);
  if (!failure) return say('llmFail.llm_failed');
  const { code = '', scope, hint, resetAt, provider, model } = failure as LlmFailureRecord;
  const text = failure instanceof Error ? failure.message : failure.error;
  const raw = stripIpcErrorPrefix(text ?? '').trim();
  if (code === LLM_QUOTA_EXCEEDED) {
    const { title, sub } = quotaMessage(scope, language, resetAt);
    if (hint !== 'byok') return `${title} — ${sub}`;
    const date = formatDateTimeLong(resetAt, language);
    const reset = date && `${translateIn(language, 'quota.resetAt', { date })} `;
    return `${title} — ${reset}${say('llmFail.hint.byok')}`;
  }
  const refusal = refusalText(raw, language);
  if (refusal) return refusal;
  if (!KNOWN_LLM_FAILURE_CODES.includes(code)) {
    const [, status] = /^HTTP (\d)/.exec(raw) ?? [];
    if (!code || !status) return raw || say('llmFail.llm_failed');
    // A provider's own code, such as `overloaded`, in place of a sentence.
    return `${say(status === '4' ? 'llmFail.request_rejected' : 'llmFail.provider_error')} (${code})`;
  }
  const words = SAID_WHOLE.includes(code) ? '' : providerWords(raw);
  const isLocal = provider === LOCAL_PROVIDER && LOCAL_CODES.includes(code);
  const told = isLocal
    ? translateIn(language, `llmFail.local.${code}`, { model: model ?? '' })
    : say(`llmFail.${code}`);
  return told + (words && ` (${words.slice(0, 200)})`);
}

/** A JSON string; whatever follows it may be cut off. */
const MESSAGE = /"message"\s*:\s*("(?:[^"\\\p{Cc}]|\\["\\/bfnrt]|\\u[\da-f]{4})*")/iu;

/** What a provider says in a sentence: no code, no markup, none of our own empty phrases. */
function providerWords(raw: string): string {
  const text = raw.replace(/^HTTP \d{3}[^—]*— /, '');
  if (text === LLM_FAILED_TEXT || text === LLM_EMPTY_TEXT || /^(<|\w*$)/.test(text)) return '';
  if (llmCodeOfMessage(text) === LLM_NO_API_KEY) return ''; // the main process's own words for it
  if (!/^[[{]/.test(text)) return text;
  const message = MESSAGE.exec(text)?.[1];
  return message ? JSON.parse(message) : '';
}
